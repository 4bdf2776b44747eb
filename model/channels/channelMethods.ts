import { connectionMethods, connectionPublications } from './connectionMethods'

export const channelMethods = {
  ...connectionMethods,
}

export const channelPublications = {
  ...connectionPublications,
}
