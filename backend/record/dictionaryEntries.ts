/*
 * Answers the calls that add, edit and remove entries of the company's own lists, such as tags,
 * taxes and categories. `entriesOf` makes the same operations for each list, and `entryAnswers`
 * ties them to the methods that clients call. An operation checks rights and names first, then
 * writes, and then tells the journal if the list has an entry there. Removal is either refused
 * while records name the entry, or the records are given another one. Work that touches many
 * records is returned to `lasting` as `changes`, the steps on records, and `last`, the step on the
 * entry itself.
 */
import { Offers } from 'backend/deals/kinds'
import { ExpenseCategories, IncomeCategories, Merchants } from 'backend/finance/kinds'
import { WebForms } from 'backend/integrations/kinds'
import { answers } from 'backend/platform/answers'
import { ContactCategories, type Kind } from 'backend/platform/kinds'
import { countUses, replacements } from 'backend/platform/links'
import { forbidden, type Me } from 'backend/platform/me'
import { lasting } from 'backend/platform/portions'
import { Products } from 'backend/products/kinds'
import { Projects } from 'backend/projects/kinds'
import { CallError } from 'live/CallError'
import { isSame } from 'live/merge'
import type { Document } from 'live/selector'
import type { ModuleName } from 'model/accounts/rights'
import { FinanceCategoryRecord, MerchantRecord } from 'model/finance/finance'
import type { JournalAction } from 'model/platform/codes'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { newId } from 'model/platform/ids'
import { fold } from 'model/platform/letters'
import { languageCodes, nameIn, type TranslatedRecord } from 'model/platform/reference'
import { clean } from 'model/platform/schema'
import type { ProductRecord } from 'model/products/products'
import { withRate } from 'model/products/taxes'
import { withOption } from 'model/products/variants'
import { NamedRecord, ProductCategoryRecord, type ProductOptionRecord, TaxRecord } from 'model/record/dictionaries'
import { entryMethods } from 'model/record/entryMethods'
import { type Happening, happened } from './happened'
import {
  ContactSources,
  FailReasons,
  Manufacturers,
  OwnCompanyCategories,
  OwnContactCategories,
  ProductCategories,
  ProductOptions,
  SizeTypes,
  StoreTypes,
  Tags,
  Taxes,
} from './kinds'
import { store } from './newRecords'

/**
 * What sets one list apart from the next. With `tells` left out the journal hears nothing; without
 * `modules` only the right to see the settings lets somebody add; without `builtIn` names are
 * compared within the company's own list alone.
 */
interface EntryRules {
  /** What the journal calls such an entry; it says nothing of the others. */
  tells?: Pick<Happening, 'type' | 'object_type_content'>
  /** Whoever may write such records may add an entry for them. */
  modules?: ModuleName[]
  /** People choose from these together with the company's own. */
  builtIn?: Kind<TranslatedRecord>
}

/** What can be done with one of the lists that the company keeps. No two of its entries may have the same name. */
function entriesOf<Entry extends Document>(
  kind: Kind<Entry>,
  nameOf: (entry: NoInfer<Entry>) => string,
  { tells, modules = [], builtIn }: EntryRules = {},
) {
  const tell = (me: Me, action: JournalAction, entry: Entry) =>
    tells && happened(me, { ...tells, action, name: nameOf(entry) })

  // Compares with the whole list but leaves out the entry itself by its id, so sending it twice or
  // changing only its letters passes. What counts as the name is up to `nameOf`.
  function checkName(me: Me, entry: Entry) {
    const others = me.find(kind).filter(({ _id }) => _id !== entry._id)
    // Colleagues read them in other languages.
    const shared = builtIn ? me.find(builtIn).flatMap(one => languageCodes.map(language => nameIn(one, language))) : []
    const name = fold(nameOf(entry))
    // Both sides are folded: the taxes `İdxal 7.5` and `idxal 7.5` clash, while `İdxal 5` is free.
    if ([...others.map(nameOf), ...shared].some(taken => fold(taken) === name))
      throw new CallError(TolvanErrorReasons.nameExists)
  }

  // Returns the id of the entry, also when the same entry was sent before. The rights come first,
  // so that somebody without them does not learn from the error which names are taken.
  function add(me: Me, entry: Entry): string {
    // For a list without modules `some` gives false, and the right to the settings decides alone.
    const mayAdd = modules.some(module => me.can(module, 'add') || me.can(module, 'edit'))
    if (!mayAdd && !me.can('settings', 'show')) throw forbidden()
    checkName(me, entry)
    // Has to be asked before `store`, after which the entry is there in any case. A call that is
    // repeated with the same id thus leaves no second line in the journal.
    const isNew = !me.get(kind, entry._id)
    store(me, kind, entry)
    if (isNew) tell(me, 'add', entry)
    return entry._id
  }

  // The checks that `edit` and `editWith` share. Writes nothing; it returns the entry as it is
  // stored and as it would be with the changes.
  function edited(me: Me, id: string, changes: Partial<NoInfer<Entry>>) {
    const before = me.needs('settings', 'show').wants(kind, id)
    const entry = { ...before, ...changes }
    // A name that stays as it is goes unchecked, so an entry that already shares its name with
    // another can still be changed in its other fields.
    if (nameOf(entry) !== nameOf(before)) checkName(me, entry)
    return { before, entry }
  }

  function edit(me: Me, id: string, changes: Partial<NoInfer<Entry>>): true {
    const { entry } = edited(me, id, changes)
    // Only the changes are written. The merged `entry` serves the journal, which is to give the
    // new name.
    me.change(kind, id, changes)
    tell(me, 'edit', entry)
    return true
  }

  function remove(me: Me, id: string): true {
    // Read before the removal, because the journal needs the name afterwards.
    const entry = me.needs('settings', 'show').wants(kind, id)
    me.remove(kind, id)
    tell(me, 'del', entry)
    return true
  }

  return {
    add,
    edit,
    /** For entries whose records follow them. */
    editWith(
      me: Me,
      id: string,
      changes: Partial<NoInfer<Entry>>,
      following: (before: Entry, entry: Entry) => (() => void)[],
    ) {
      // Checks at once, so a wrong name is refused before any record is touched. `last` goes
      // through `edit`, which checks again at the time it runs: a colleague may have taken the
      // name meanwhile. `following` gets both states, since records may have to be compared with
      // the old one.
      const { before, entry } = edited(me, id, changes)
      return { changes: () => following(before, entry), last: () => edit(me, id, changes) }
    },
    /** For entries that records cannot do without. With `other`, what is said where only records of another kind name it. */
    removeUnused(me: Me, id: string, refusal: (uses: number) => unknown, other?: [Kind<Document>, string]): true {
      // Counts over all kinds that can name the entry; a single use is enough to keep it.
      const uses = countUses(me.needs('settings', 'show'), kind, id)
      if (uses === 0) return remove(me, id)
      const [by, text] = other ?? []
      // The other text is right only if that kind accounts for all uses. A category in 1 form and
      // 3 contacts has 4 uses, and 1 is not 4, so `refusal` speaks; in 1 form alone, 1 equals 1
      // and the text about forms is given.
      throw new CallError(by && countUses(me, kind, id, by) === uses ? text : refusal(uses))
    },
    /** Whatever names the entry names the other one from then on, or none. */
    removeFor(me: Me, id: string, other?: string) {
      // Checks the right and that the entry exists before `changes` is handed out; `remove` does
      // both again at the end.
      me.needs('settings', 'show').wants(kind, id)
      // Records that were given the same entry again would name one that is removed right after.
      if (other === id) throw new CallError(TolvanErrorReasons.noObjectFound)
      // Without `other` the records are left with none; with it, the entry that takes over has to
      // exist.
      if (other) me.wants(kind, other)
      return { changes: () => replacements(me, kind, id, other), last: () => remove(me, id) }
    },
  }
}

const byName = ({ name }: { name: string }) => name
const byValue = ({ value }: { value: string }) => value

const contactCategories = entriesOf(OwnContactCategories, byValue, {
  tells: { type: 'user_category', object_type_content: 'contact' },
  builtIn: ContactCategories,
})
/**
 * Companies share the built-in categories of contacts, so the same names are taken in both lists.
 */
const companyCategories = entriesOf(OwnCompanyCategories, byValue, {
  tells: { type: 'user_category', object_type_content: 'company' },
  builtIn: ContactCategories,
})
const sources = entriesOf(ContactSources, byValue, { tells: { type: 'contact_source' } })
const failReasons = entriesOf(FailReasons, byName, { tells: { type: 'fail_reason' } })
const tags = entriesOf(Tags, byName)
const manufacturers = entriesOf(Manufacturers, byName)
const sizeTypes = entriesOf(SizeTypes, byName)
const storeTypes = entriesOf(StoreTypes, byName)
// One tax may have had several rates.
const taxes = entriesOf(Taxes, ({ name, percent }) => `${name} ${percent}`)
const productCategories = entriesOf(ProductCategories, byName)
/**
 * Only the name in the option's own default language is compared. Two options with different
 * default languages are therefore compared across those languages.
 */
const productOptions = entriesOf(ProductOptions, ({ name, defaultLanguage }) => name.i18n?.[defaultLanguage] ?? '')
/**
 * Whoever may add or edit expenses may add a category on the way, without the right to the
 * settings. To edit or remove one still takes that right.
 */
const expenseCategories = entriesOf(ExpenseCategories, byName, { modules: ['expenses'] })
const incomeCategories = entriesOf(IncomeCategories, byName, { modules: ['incomes'] })
const merchants = entriesOf(Merchants, byName, { modules: ['expenses'] })

/** What is left to change in the products that name an entry at one of these paths. */
function changesOfProducts(
  me: Me,
  paths: readonly string[],
  id: string,
  change: (product: ProductRecord) => ProductRecord,
): (() => void)[] {
  const table = me.table(Products)
  // A product can name the tax itself and in its variants, and is then found at both paths; the
  // set keeps it to one change.
  const products = new Set(paths.flatMap(path => table.lookUp(path, id)))
  return [...products].flatMap(product => {
    // A product that would come out the same gives no step at all, so if the work is begun anew,
    // what is already done is not written again.
    if (isSame(change(product), product)) return []
    return () => {
      // Steps may run long after they were listed. The product is read again so that edits made
      // since are not overwritten, and one that was deleted meanwhile is not brought back.
      const now = table.get(product._id)
      if (now) me.backend.store.database.put(table, change(now))
    }
  })
}

/**
 * Goes to `removeUnused` as `other`: the kind to look at and what is said if only web forms name
 * the category.
 */
const ofForms: [Kind<Document>, string] = [WebForms, 'settings.formHasCategory']

const {
  categoryInUse,
  productExistsWithCategory,
  productExistsWithManufacturer,
  productExistsWithOption,
  productExistsWithSizeType,
  productExistsWithStoreType,
  productExistsWithTax,
} = TolvanErrorReasons

export const entryAnswers = answers(entryMethods, {
  // A client that sends an id of its own can repeat the call without making a second entry. With a
  // new id each time, the repetition would be refused because the name is taken.
  addNewContactCategories: (me, value, _id = newId()) => contactCategories.add(me, { _id, value }),
  editUserCategories: (me, id, value) => contactCategories.edit(me, id, { value }),
  removeUserCategories: (me, id) =>
    contactCategories.removeUnused(
      me,
      id,
      () => 'settings.kategoriya_siline_bilmez_bu_kategoriyada_melumat_contact',
      ofForms,
    ),

  addNewCompaniesCategories: (me, value, _id = newId()) => companyCategories.add(me, { _id, value }),
  editUserCategoriesCompanies: (me, id, value) => companyCategories.edit(me, id, { value }),
  removeUserCategoriesCompanies: (me, id) =>
    companyCategories.removeUnused(
      me,
      id,
      () => 'settings.kategoriya_siline_bilmez_bu_kategoriyada_melumat_company',
      ofForms,
    ),

  addNewContactSources: (me, value, _id = newId()) => sources.add(me, { _id, value }),
  editContactSources: (me, id, value) => sources.edit(me, id, { value }),
  removeContactSources: lasting('removeContactSources', sources.removeFor),

  addLeadFail: (me, reason) => failReasons.add(me, reason),
  editLeadReason: (me, id, name) => failReasons.edit(me, id, { name }),
  // Reasons can be named by projects too; if only projects do so, the text speaks of them.
  deleteLeadReason: (me, id) =>
    failReasons.removeUnused(me, id, () => 'settings.ugursuzluq_sebebi_siline_bilmez', [
      Projects,
      'settings.projectHasReason',
    ]),

  addTag: (me, tag) => tags.add(me, tag),
  editTag: (me, id, name) => tags.edit(me, id, { name }),
  deleteTag: lasting('deleteTag', tags.removeFor),

  'add.manufacturer': (me, entry) => manufacturers.add(me, clean(NamedRecord, entry)),
  'edit.manufacturer': (me, changes, id) => manufacturers.edit(me, id, changes),
  'delete.manufacturer': (me, id) => manufacturers.removeUnused(me, id, () => productExistsWithManufacturer),

  'add.sizeType': (me, entry) => sizeTypes.add(me, clean(NamedRecord, entry)),
  'edit.sizeType': (me, changes, id) => sizeTypes.edit(me, id, changes),
  'delete.sizeType': (me, id) => sizeTypes.removeUnused(me, id, () => productExistsWithSizeType),

  'add.storeType': (me, entry) => storeTypes.add(me, clean(NamedRecord, entry)),
  'edit.storeType': (me, changes, id) => storeTypes.edit(me, id, changes),
  'delete.storeType': (me, id) => storeTypes.removeUnused(me, id, () => productExistsWithStoreType),

  'tax.add': (me, tax) => taxes.add(me, clean(TaxRecord, { ...tax, userId: me.id })),
  'tax.edit': lasting('tax.edit', (me, changes: Pick<TaxRecord, 'name' | 'percent'>, id: string) =>
    taxes.editWith(me, id, changes, (before, { percent }) =>
      changesOfProducts(me, ['tax_type', 'variants.tax_type'], id, product => withRate(product, before, percent)),
    ),
  ),
  'tax.delete': (me, id) => taxes.removeUnused(me, id, () => productExistsWithTax, [Offers, 'settings.offerHasTax']),

  'productCategory.add': (me, category) =>
    productCategories.add(me, clean(ProductCategoryRecord, { ...category, userId: me.id })),
  'productCategory.edit': (me, { _id, name, namei18n }) => productCategories.edit(me, _id, { name, namei18n }),
  'productCategory.delete': (me, id) => productCategories.removeUnused(me, id, () => productExistsWithCategory),

  'add.productOption': (me, option) => productOptions.add(me, { ...withValues(option), userId: me.id }),
  'edit.productOption': lasting('edit.productOption', (me, id: string, option: ProductOptionRecord) => {
    // Only these three fields are taken from what was sent, so an edit cannot change who made the
    // option.
    const { name, values, defaultLanguage } = option
    // Products may have taken a value that a colleague added since the form was opened.
    const sent = new Set(values.map(({ _id }) => _id))
    // Values are told apart by id, not by text. With S, M and L stored and only S sent, renamed to
    // XS, the option ends up with XS, M and L. A value that is left out is therefore kept, not
    // removed, and comes after those that were sent.
    const others = me.wants(ProductOptions, id).values.filter(({ _id }) => !sent.has(_id))
    // A variant can be made of several options, so its name cannot be put together from the
    // changed one alone. The list is read once for all products.
    const known = me.find(ProductOptions)
    return productOptions.editWith(
      me,
      id,
      { name, values: [...values, ...others], defaultLanguage },
      (_before, changed) =>
        changesOfProducts(me, ['variants.options._id'], id, product => withOption(product, known, changed)),
    )
  }),
  'remove.productOption': (me, id) => productOptions.removeUnused(me, id, () => productExistsWithOption),

  addExpenseCategory: (me, category) => expenseCategories.add(me, clean(FinanceCategoryRecord, category)),
  editExpenseCategory: (me, id, changes) => expenseCategories.edit(me, id, changes),
  // `categoryInUse` is handed over as it is, because it is a function and gets the number of uses.
  // The reasons about products are plain values and have to be wrapped.
  deleteExpenseCategory: (me, id) => expenseCategories.removeUnused(me, id, categoryInUse),

  addIncomeCategory: (me, category) => incomeCategories.add(me, clean(FinanceCategoryRecord, category)),
  editIncomeCategory: (me, id, changes) => incomeCategories.edit(me, id, changes),
  deleteIncomeCategory: (me, id) => incomeCategories.removeUnused(me, id, categoryInUse),

  addMerchant: (me, merchant) => merchants.add(me, clean(MerchantRecord, merchant)),
  editMerchant: (me, id, changes) => merchants.edit(me, id, changes),
  deleteMerchant: lasting('deleteMerchant', merchants.removeFor),
  // Tells whether this very merchant still has that name; false if it is gone. Spaces around the
  // typed name and differences that `fold` evens out do not count.
  merchantExists(me, id, name) {
    const merchant = me.get(Merchants, id)
    return !!merchant && fold(merchant.name) === fold(name.trim())
  },
  // Asks the same of the whole list: whether any merchant has the name.
  checkExistMerchant: (me, name) => me.find(Merchants).some(merchant => fold(merchant.name) === fold(name.trim())),
})

/** No variant can be made of an option without any. */
function withValues(option: ProductOptionRecord): ProductOptionRecord {
  // Only adding needs this check. An edit keeps stored values that were not sent, so it cannot
  // leave an option empty.
  if (option.values.length === 0) throw new CallError(TolvanErrorReasons.invalidObject)
  return option
}
