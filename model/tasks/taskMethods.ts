export const taskMethods = {}

export const taskPublications = {}
