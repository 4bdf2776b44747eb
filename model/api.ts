import { accountMethods, accountPublications } from './accounts'
import { framePublications } from './frame'
import { notificationMethods, notificationPublications } from './notifications'

/** The whole contract, each subsystem's part from its own file. */
export const methods = { ...accountMethods, ...notificationMethods }
export const publications = { ...accountPublications, ...framePublications, ...notificationPublications }

export type Methods = typeof methods
export type Publications = typeof publications
