import { accountMethods, accountPublications } from './accounts'
import { framePublications } from './frame'

/** The whole contract, each subsystem's part from its own file. */
export const methods = { ...accountMethods }
export const publications = { ...accountPublications, ...framePublications }

export type Methods = typeof methods
export type Publications = typeof publications
