import { accountMethods, accountPublications } from './accounts'
import { cardMethods, cardPublications } from './cardMethods'
import { companyMethods, companyPublications } from './companyMethods'
import { contactMethods, contactPublications } from './contactMethods'
import type { AnswerOf, ArgsOf } from './contract'
import { dictionaryMethods, dictionaryPublications } from './dictionaryMethods'
import { exportMethods } from './exportMethods'
import { fileMethods, filePublications } from './fileMethods'
import { filterMethods, filterPublications } from './filterMethods'
import { framePublications } from './frame'
import { importMethods, importPublications } from './importMethods'
import { noteMethods, notePublications } from './noteMethods'
import { notificationMethods, notificationPublications } from './notifications'
import { pickerMethods, pickerPublications } from './pickerMethods'
import { productPublications } from './productMethods'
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
