import { accountMethods, accountPublications } from './accounts/accounts'
import { framePublications } from './accounts/frame'
import { noteMethods, notePublications } from './activity/noteMethods'
import { notificationMethods, notificationPublications } from './activity/notifications'
import { companyMethods, companyPublications } from './companies/companyMethods'
import { contactMethods, contactPublications } from './contacts/contactMethods'
import { fileMethods, filePublications } from './files/fileMethods'
import type { AnswerOf, ArgsOf } from './platform/contract'
import { productPublications } from './products/productMethods'
import { cardMethods, cardPublications } from './record/cardMethods'
import { dictionaryMethods, dictionaryPublications } from './record/dictionaryMethods'
import { exportMethods } from './record/exportMethods'
import { filterMethods, filterPublications } from './record/filterMethods'
import { importMethods, importPublications } from './record/importMethods'
import { pickerMethods, pickerPublications } from './record/pickerMethods'
import { searchMethods, searchPublications } from './record/searchMethods'
import { tableMethods, tablePublications } from './record/tableMethods'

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
  ...cardMethods,
  ...noteMethods,
  ...exportMethods,
  ...importMethods,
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
  ...productPublications,
  ...cardPublications,
  ...notePublications,
  ...importPublications,
  ...searchPublications,
  ...filterPublications,
}

export type Methods = typeof methods
export type Publications = typeof publications

/** The names of all methods that take such arguments and give such an answer. */
export type MethodTaking<Args extends unknown[], Answer = unknown> = {
  [Name in keyof Methods]: Args extends ArgsOf<Methods[Name]>
    ? AnswerOf<Methods[Name]> extends Answer
      ? Name
      : never
    : never
}[keyof Methods]
