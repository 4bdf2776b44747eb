import { accountMethods, accountPublications } from './accounts'
import { fileMethods, filePublications } from './fileMethods'
import { framePublications } from './frame'
import { notificationMethods, notificationPublications } from './notifications'

/** The whole contract, each subsystem's part from its own file. */
export const methods = { ...accountMethods, ...fileMethods, ...notificationMethods }
export const publications = {
  ...accountPublications,
  ...filePublications,
  ...framePublications,
  ...notificationPublications,
}

export type Methods = typeof methods
export type Publications = typeof publications
