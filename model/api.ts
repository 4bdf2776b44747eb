import { accountMethods, accountPublications } from './accounts'
import { companyMethods, companyPublications } from './companyMethods'
import { contactMethods, contactPublications } from './contactMethods'
import { dictionaryMethods, dictionaryPublications } from './dictionaryMethods'
import { fileMethods, filePublications } from './fileMethods'
import { filterMethods, filterPublications } from './filterMethods'
import { framePublications } from './frame'
import { notificationMethods, notificationPublications } from './notifications'
import { pickerMethods, pickerPublications } from './pickerMethods'
import { searchMethods, searchPublications } from './searchMethods'
import { tableMethods, tablePublications } from './tableMethods'

/** The whole contract, each subsystem's part from its own file. */
export const methods = {
  ...accountMethods,
  ...dictionaryMethods,
  ...pickerMethods,
  ...fileMethods,
  ...notificationMethods,
  ...tableMethods,
  ...contactMethods,
  ...companyMethods,
  ...searchMethods,
  ...filterMethods,
}
export const publications = {
  ...accountPublications,
  ...dictionaryPublications,
  ...pickerPublications,
  ...filePublications,
  ...framePublications,
  ...notificationPublications,
  ...tablePublications,
  ...contactPublications,
  ...companyPublications,
  ...searchPublications,
  ...filterPublications,
}

export type Methods = typeof methods
export type Publications = typeof publications
