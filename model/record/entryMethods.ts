import { FinanceCategoryRecord, MerchantRecord } from 'model/finance/finance'
import { done, method } from 'model/platform/contract'
import { Id, text } from 'model/platform/schema'
import { z } from 'zod'
import {
  FailReasonRecord,
  NamedRecord,
  ProductCategoryRecord,
  ProductOptionRecord,
  TagRecord,
  TaxRate,
  TaxRecord,
} from './dictionaries'
import { isNameOf, Typed } from './pickers'

/** How long a name may be where nothing shorter is said. */
export const EntryName = text({ max: 100 })
const byName = method([Id, EntryName], done)
const byId = method([Id], done)

/** What a form says of an entry; its id comes along, so that one that is sent twice is stored once. */
export const NamedEntry = NamedRecord.pick({ _id: true, name: true })
export const TaxEntry = TaxRecord.pick({ _id: true, name: true, percent: true }).extend({
  percent: TaxRate,
})
export const ProductCategoryEntry = ProductCategoryRecord.pick({ _id: true, name: true, namei18n: true })
export const FinanceCategoryEntry = FinanceCategoryRecord.pick({ _id: true, name: true, description: true })
export const FailReasonEntry = FailReasonRecord.extend({ name: EntryName })
export const MerchantEntry = MerchantRecord.pick({ _id: true, name: true })

const withoutId = { _id: true } as const

const named = {
  add: method([NamedEntry], Id),
  edit: method([NamedEntry.omit(withoutId), Id], done),
}
const financeCategory = {
  add: method([FinanceCategoryEntry], Id),
  edit: method([Id, FinanceCategoryEntry.omit(withoutId)], done),
}

/** Changes to the lists that the company keeps. Adding gives back the id of the entry. */
export const entryMethods = {
  addNewContactCategories: method([EntryName, Id.optional()], Id),
  editUserCategories: byName,
  removeUserCategories: byId,

  addNewCompaniesCategories: method([EntryName, Id.optional()], Id),
  editUserCategoriesCompanies: byName,
  removeUserCategoriesCompanies: byId,

  addNewContactSources: method([EntryName, Id.optional()], Id),
  editContactSources: byName,
  /** Another source takes its place. */
  removeContactSources: method([Id, Id], done),

  addLeadFail: method([FailReasonEntry], Id),
  editLeadReason: byName,
  deleteLeadReason: byId,

  addTag: method([TagRecord], Id),
  editTag: method([Id, TagRecord.shape.name], done),
  deleteTag: byId,

  'add.manufacturer': named.add,
  'edit.manufacturer': named.edit,
  'delete.manufacturer': byId,

  'add.sizeType': named.add,
  'edit.sizeType': named.edit,
  'delete.sizeType': byId,

  'add.storeType': named.add,
  'edit.storeType': named.edit,
  'delete.storeType': byId,

  'tax.add': method([TaxEntry], Id),
  'tax.edit': method([TaxEntry.omit(withoutId), Id], done),
  'tax.delete': byId,

  'productCategory.add': method([ProductCategoryEntry], Id),
  'productCategory.edit': method([ProductCategoryEntry], done),
  'productCategory.delete': byId,

  'add.productOption': method([ProductOptionRecord], Id),
  'edit.productOption': method([Id, ProductOptionRecord], done),
  'remove.productOption': byId,

  addExpenseCategory: financeCategory.add,
  editExpenseCategory: financeCategory.edit,
  deleteExpenseCategory: byId,

  addIncomeCategory: financeCategory.add,
  editIncomeCategory: financeCategory.edit,
  deleteIncomeCategory: byId,

  addMerchant: method([MerchantEntry], Id),
  editMerchant: method([Id, MerchantEntry.omit(withoutId)], done),
  /** Another merchant takes its place, or none. */
  deleteMerchant: method([Id, Id.optional()], done),
  /** Whether a merchant has this id and this name. */
  merchantExists: isNameOf,
  /** Whether any merchant is called so. */
  checkExistMerchant: method([Typed], z.boolean()),
}
