export const whatsappMethods = {}

export const whatsappPublications = {}
