export const financeMethods = {}

export const financePublications = {}
