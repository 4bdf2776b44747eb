export const telephonyMethods = {}

export const telephonyPublications = {}
