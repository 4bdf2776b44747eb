/*
 * Joins the methods and publications of connections and web forms into one map of each.
 */
import { connectionMethods, connectionPublications } from './connectionMethods'
import { webFormMethods, webFormPublications } from './webFormMethods'

export const channelMethods = {
  ...connectionMethods,
  ...webFormMethods,
}

export const channelPublications = {
  ...connectionPublications,
  ...webFormPublications,
}
