/*
 * Turns the collections on the client into choices for select fields, and describes each list in
 * one common shape, so that a form can handle any of them by its key. A screen first calls
 * useEntries to subscribe, then reads choices or nameOf, which look into the collections anew at
 * each call and hold no copy. The value for "nothing chosen" is an empty string in some lists and
 * "none" in others, so it has to be taken from the prompt of the list at hand.
 */
import {
  Branches,
  Contact_Category,
  Countries,
  Currencies,
  CustomerType,
  Expense_Category,
  Fail_Reason,
  Income_Category,
  Industries,
  LegalEntity,
  LegalType,
  Manufacturers,
  ProductCategories,
  Reports,
  SizeTypes,
  Stores,
  StoreTypes,
  Suppliers,
  Taxes,
  TaxType,
  User_Groups_Data,
  Users_Companies_Categories,
  Users_Contact_Categories_Local,
  Users_Contact_Sources,
} from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { login } from 'client/platform/login'
import { language, type TextKey, t } from 'client/platform/texts'
import { type AddingProps, addingTo } from 'client/record/entries/addingTo'
import { categoryName, currencyName, failReasonName, personName, sourceName, taxName } from 'client/record/names'
import { everybody } from 'client/record/people'
import type { Choice } from 'client/ui/SelectField'
import { fullName } from 'model/accounts/userHelpers'
import { showDate } from 'model/platform/dates'
import type { ReportName } from 'model/record/dictionaryMethods'
import type { ReactNode } from 'react'

const byName = { sort: { name: 1 } } as const
const byValue = { sort: { value: 1 } } as const
/**
 * For lists whose order is set by an index on the entries and not by the alphabet.
 */
const byPlace = { sort: { index: 1 } } as const
/**
 * An entry that was just created comes to the top, where whoever added it finds it at once.
 */
const newestFirst = { sort: { createdAt: -1 } } as const

/** Everybody in the company, as choices: first the person who chooses, since most of what one adds is one's own. */
export function people(): Choice[] {
  // Read once and filtered twice, so that the others keep the order that everybody() gave them.
  // People who are not active stay in the list, with a note in brackets after the name.
  const all = everybody()
  // If nobody has the id of the login, the first part is empty and the list is simply everybody.
  const isMe = ({ _id }: { _id: string }) => _id === login.userId
  return [...all.filter(isMe), ...all.filter(user => !isMe(user))].map(user => ({
    value: user._id,
    label: user.profile.isActive ? fullName(user) : `${fullName(user)} (${t('users.deactive')})`,
  }))
}

/** Everybody, and each group. */
export const groups = (): Choice[] => [
  { value: 'none', label: t('company.herkes') },
  ...User_Groups_Data.find({}, byName).map(named),
]

/** Tells reports of one name apart: whose it is, and of which month. */
export const aboutReport = ({ responsibleUser, startDate }: Partial<ReportName>) =>
  [personName(responsibleUser), showDate(startDate, 'MMMM YYYY', language.ofDates)].filter(Boolean).join(', ')

export const currencies = (): Choice[] => Currencies.find({}, byName).map(named)

/**
 * The functions above may use this constant although it is defined below them, because they read
 * it only when called. Calling one of them while the module loads would fail.
 */
export const named = ({ _id, name }: { _id: string; name: string }) => ({ value: _id, label: name })
const valued = ({ _id, value }: { _id: string; value: string }) => ({ value: _id, label: value })

/** One of the lists that the company and the service keep, such as sources. */
export interface Dictionary {
  label: TextKey
  /** Stands for no choice. */
  prompt: { value: string; label: TextKey }
  /**
   * Gives undefined for an id that the client does not hold, be it deleted or not loaded yet, so a
   * caller needs something to show in that case.
   */
  nameOf(id: string): string | undefined
  /** Brings its entries, for as long as the screen stands that uses them. */
  useEntries(): { ready: boolean } | undefined
  /**
   * Holds only what has arrived so far: before the subscriptions are ready, the list may be empty
   * or partial. The prompt is not among the choices.
   */
  choices(): Choice[]
  /** For lists that can grow without leaving the form that needs an entry. */
  adding?(props: AddingProps): ReactNode
}

/** What a record can be given from the lists of the company and of the service. */
export const dictionaries = {
  contactCategory: {
    label: 'contact.kateqoria',
    prompt: { value: '', label: 'contact.kateqoria_sec' },
    nameOf: categoryName,
    // Two subscriptions feed this list, and neither state is returned, so a caller gets undefined
    // here and cannot tell from it when the entries are complete. As these are hooks, useEntries
    // must be called in every render, and one mounted component should not switch between lists
    // that subscribe a different number of times.
    useEntries() {
      useSubscription('contactCategory', language.current)
      useSubscription('thisContactUserCategory')
    },
    // The shared categories come first, in their own order, then the company's by value. The
    // latter keep their text in "value" and not in "name", hence the other mapping.
    choices: () => [...sharedCategories(), ...Users_Contact_Categories_Local.find({}, byValue).map(valued)],
    adding: addingTo('contactCategory'),
  },
  companyCategory: {
    label: 'contact.kateqoria',
    prompt: { value: '', label: 'contact.kateqoria_sec' },
    nameOf: categoryName,
    useEntries() {
      useSubscription('contactCategory', language.current)
      useSubscription('thisCompaniesUserCategory')
    },
    // The same shared categories as for contacts, followed by a separate collection: an entry
    // added for contacts does not appear here.
    choices: () => [...sharedCategories(), ...Users_Companies_Categories.find({}, byValue).map(valued)],
    adding: addingTo('companyCategory'),
  },
  source: {
    label: 'contact.menbeyi',
    prompt: { value: 'none', label: 'contact.menbeyi_sec' },
    nameOf: sourceName,
    useEntries: () => useSubscription('thisContactSources'),
    choices: () => Users_Contact_Sources.find({}, byValue).map(valued),
    adding: addingTo('source'),
  },
  failReason: {
    label: 'lead.ugursuzluq_sebebi',
    prompt: { value: 'none', label: 'profile.sebeb_sec' },
    nameOf: failReasonName,
    useEntries: () => useSubscription('thisLeadFailes'),
    choices: () => Fail_Reason.find({}, byName).map(named),
    adding: addingTo('failReason'),
  },
  productCategory: {
    label: 'product.category',
    prompt: { value: '', label: 'product.chooseCategory' },
    nameOf: id => ProductCategories.get(id)?.name,
    useEntries: () => useSubscription('productCategory.all'),
    choices: () => ProductCategories.find({}, newestFirst).map(named),
    adding: addingTo('productCategory'),
  },
  tax: {
    label: 'product.vergi_novu',
    prompt: { value: '', label: 'chooseTaxType' },
    nameOf: id => Taxes.get(id)?.name,
    useEntries: () => useSubscription('tax.all'),
    // The label comes from taxName and not from the plain name that nameOf gives, so the text in
    // the list may differ from the one shown for a chosen tax.
    choices: () => Taxes.find({}, newestFirst).map(({ _id }) => ({ value: _id, label: taxName(_id) })),
    adding: addingTo('tax'),
  },
  manufacturer: {
    label: 'product_manufacturer',
    prompt: { value: '', label: 'choose_manufacturer' },
    nameOf: id => Manufacturers.get(id)?.name,
    useEntries: () => useSubscription('all.manufacturer'),
    choices: () => Manufacturers.find({}, newestFirst).map(named),
    adding: addingTo('manufacturer'),
  },
  sizeType: {
    label: 'product.sizeTypename',
    prompt: { value: '', label: 'chooseOne' },
    nameOf: id => SizeTypes.get(id)?.name,
    useEntries: () => useSubscription('all.sizeTypes'),
    choices: () => SizeTypes.find({}, newestFirst).map(named),
    adding: addingTo('sizeType'),
  },
  storeType: {
    label: 'storeTypename',
    prompt: { value: '', label: 'fields.selectType' },
    nameOf: id => StoreTypes.get(id)?.name,
    useEntries: () => useSubscription('all.storeTypes'),
    choices: () => StoreTypes.find({}, newestFirst).map(named),
    adding: addingTo('storeType'),
  },
  expenseCategory: {
    label: 'expense.category',
    prompt: { value: '', label: 'expense.chooseCategory' },
    nameOf: id => Expense_Category.get(id)?.name,
    useEntries: () => useSubscription('expenseCategories'),
    choices: () => Expense_Category.find({}, newestFirst).map(named),
    adding: addingTo('expenseCategory'),
  },
  incomeCategory: {
    label: 'income.category',
    prompt: { value: '', label: 'income.chooseCategory' },
    nameOf: id => Income_Category.get(id)?.name,
    useEntries: () => useSubscription('incomeCategories'),
    choices: () => Income_Category.find({}, newestFirst).map(named),
    adding: addingTo('incomeCategory'),
  },
  currency: {
    label: 'expense.currency',
    prompt: { value: '', label: 'search.allCurrencies' },
    nameOf: currencyName,
    // The frame keeps them.
    useEntries() {},
    choices: () => currencies(),
  },
  report: {
    label: 'expense.report',
    prompt: { value: '', label: 'chooseOne' },
    nameOf: id => Reports.get(id)?.title,
    // The second subscription goes with the label of a choice, which names the person responsible
    // for the report.
    useEntries() {
      useSubscription('all.reports.for.select')
      useSubscription('thisComaniesResponsibleUsers')
    },
    // Titles may repeat, so the label carries more: "Travel · Ann Lee, March 2030". The filter
    // leaves the bare title, without a dangling dot, when nothing else is known of the report.
    choices: () =>
      Reports.find({}, newestFirst).map(report => ({
        value: report._id,
        label: [report.title, aboutReport(report)].filter(Boolean).join(' · '),
      })),
  },
  supplier: {
    label: 'supplier',
    prompt: { value: '', label: 'choose_supplier' },
    nameOf: id => Suppliers.get(id)?.name,
    useEntries: () => useSubscription('all.suppliers.for.select'),
    choices: () => Suppliers.find({}, byName).map(named),
  },
  legalEntity: {
    label: 'legalEntity',
    prompt: { value: '', label: 'legalEntity' },
    // These entries are called by companyName, so neither byName nor named fits them, and the
    // sorting and mapping are written out.
    nameOf: id => LegalEntity.get(id)?.companyName,
    useEntries: () => useSubscription('getLegalEntityForSelect'),
    choices: () =>
      LegalEntity.find({}, { sort: { companyName: 1 } }).map(({ _id, companyName }) => ({
        value: _id,
        label: companyName,
      })),
  },
  legalType: {
    label: 'entityType',
    prompt: { value: 'none', label: 'entityType' },
    nameOf: id => LegalType.get(id)?.name,
    // The language is part of the subscription, so the names depend on the one in use, while the
    // order by index does not.
    useEntries: () => useSubscription('legalTypes', language.current),
    choices: () => LegalType.find({}, byPlace).map(named),
  },
  taxRegime: {
    label: 'taxType',
    prompt: { value: 'none', label: 'taxType' },
    nameOf: id => TaxType.get(id)?.name,
    useEntries: () => useSubscription('taxTypes', language.current),
    choices: () => TaxType.find({}, byPlace).map(named),
  },
  customerType: {
    label: 'legalType',
    prompt: { value: 'none', label: 'legalTypeChoose' },
    nameOf: id => CustomerType.get(id)?.name,
    useEntries: () => useSubscription('customerTypes', language.current),
    choices: () => CustomerType.find({}, byPlace).map(named),
  },
  industry: {
    label: 'profile.companyType',
    prompt: { value: '', label: 'profile.companyType' },
    nameOf: id => Industries.get(id)?.name,
    useEntries: () => useSubscription('industries', language.current),
    choices: () => Industries.find({}, byPlace).map(named),
  },
  country: {
    label: 'product_country',
    prompt: { value: '', label: 'choose_country' },
    nameOf: id => Countries.get(id)?.name,
    useEntries: () => useSubscription('countries'),
    choices: () => Countries.find({}, byName).map(named),
  },
  /** They stand under the branches that they belong to, if any. */
  store: {
    label: 'branch_and_store',
    prompt: { value: '', label: 'choose_branch_and_store' },
    nameOf: id => Stores.get(id)?.name,
    useEntries() {
      useSubscription('getBranchesForSelect')
      useSubscription('getStoresForSelect')
    },
    choices: () => storesOfBranches(),
  },
} satisfies Record<string, Dictionary>
/**
 * Because the object is checked with "satisfies" and not annotated, its keys stay literal. A new
 * list therefore joins this type by itself, and a misspelt key fails to compile.
 */
export type DictionaryName = keyof typeof dictionaries

/**
 * Builds the list in two passes: the stores that branches refer to, grouped by branch, then the
 * rest without a group. Say branch North lists s1 and s2, and the client holds the stores s1 and
 * s3. Then s1 stands under North, s2 is left out, and s3 follows at the end.
 */
export function storesOfBranches(): Choice[] {
  // Branches go by name, but the stores within one keep the order of its settings. A branch
  // without settings or stores adds nothing, not even an empty group.
  const placed = Branches.find({}, byName).flatMap(({ name, settings }) =>
    (settings?.stores ?? []).flatMap(id => {
      const store = Stores.get(id)
      // An id whose store is not on the client yields an empty array, which flatMap removes, so no
      // choice is left without a label.
      return store ? { value: id, label: store.name, group: `${t('branch')} – ${name}` } : []
    }),
  )
  // Compared with what was really placed, not with the settings of the branches.
  const others = Stores.find({}, byName).filter(({ _id }) => !placed.some(({ value }) => value === _id))
  return [...placed, ...others.map(named)]
}

/** Those that the service gives to everybody. */
export const sharedCategories = (): Choice[] => Contact_Category.find({}, byPlace).map(named)
