export const channelMethods = {}

export const channelPublications = {}
