export const organisationMethods = {}

export const organisationPublications = {}
