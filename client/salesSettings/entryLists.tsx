/*
 * Describes the settings lists as data: for each one a title, a hook that brings its rows, a form,
 * a removal and the names for its buttons. Documents come from a subscription and are mapped to
 * the common row shape, mostly by `named` or `valued`; the contact and company categories then get
 * the shared ones put above them, and merchants come page by page. `useRows` calls hooks, and not
 * the same number in each list, so it has to run on each render of a component, and one mounted
 * component must not switch between lists.
 */
import { useSubscription } from 'client/platform/connection'
import { numberText } from 'client/platform/numbers'
import { language } from 'client/platform/texts'
import type { EntryList, EntryRows } from 'client/record/entries/EntriesPage'
import { MerchantRemoval, removal, SourceRemoval } from 'client/record/entries/EntryRemoval'
import { entryForms } from 'client/record/entries/entryForms'
import { sharedCategories } from 'client/record/fields/choices'
import { optionText } from 'model/products/variants'
import { pageCount } from 'model/record/listTables'
import { ProductOptionForm } from './ProductOptionForm'

/**
 * The part of a subscription's result that the mappers need. `ready` is handed on beside the rows,
 * so that an empty list can be told from one that is still loading.
 */
interface Feed<Entry> {
  ready: boolean
  docs: Entry[]
}
/**
 * The whole document stays in `entry` and the texts to show stand beside it. Without a description
 * `about` is undefined.
 */
const named = ({ ready, docs }: Feed<{ _id: string; name: string; description?: string }>): EntryRows => ({
  ready,
  rows: docs.map(entry => ({ entry, name: entry.name, about: entry.description })),
})
/**
 * For documents that keep their caption in `value`; these rows have no `about`.
 */
const valued = ({ ready, docs }: Feed<{ _id: string; value: string }>): EntryRows => ({
  ready,
  rows: docs.map(entry => ({ entry, name: entry.value })),
})

/** The categories that everybody has stand above the company's own. */
function useWithShared({ ready, rows }: EntryRows): EntryRows {
  // Asked for by language, so another language means another subscription. Its documents are not
  // read here: the captions come from sharedCategories(), and this result counts for `ready`
  // alone.
  const shared = useSubscription('contactCategory', language.current)
  // The value stands in as `_id`, which gives these rows the shape of stored ones, and `isFixed`
  // tells them from the company's own.
  const fixed = sharedCategories().map(({ value, label }) => ({ entry: { _id: value }, name: label, isFixed: true }))
  // Both sources have to be there before the list counts as ready. Just `ready` and `rows` are
  // carried over, so a list with `paging` would lose it on the way through here.
  return { ready: ready && shared.ready, rows: [...fixed, ...rows] }
}

/**
 * Page count, limit and offset all use this one number; if they differed, pages would overlap or
 * leave merchants out.
 */
const merchantsPerPage = 20

/**
 * Takes the wanted page, counted from 1, and needs the total first in order to hold that number
 * within the pages there are. With 45 merchants, a wanted page 9 and 3 pages from pageCount, it
 * shows page 3 and skips 40.
 */
function useMerchants(wanted: number): EntryRows {
  const counted = useSubscription('merchantCount')
  // Until the count has arrived there is no first document, and the total is 0.
  const total = counted.docs[0]?.count ?? 0
  const pages = pageCount(total, merchantsPerPage)
  // The lower bound has to be applied last: with 0 pages the inner call gives 0, and without the
  // outer one the offset below would be -20. A page that is gone after a removal falls back to the
  // last one left.
  const page = Math.max(1, Math.min(wanted, pages))
  const found = useSubscription('merchants', merchantsPerPage, (page - 1) * merchantsPerPage)
  // `page` is the number after it was held within bounds, so that the paging agrees with the rows
  // beside it.
  return { ...named(found), paging: { page, pages, total } }
}

/**
 * Text key for the removals that write just `done`; the others give a key of their own there.
 */
const done = 'settings.melumat_silindi'

/** Every list that the company keeps in its settings. */
export const entryLists = {
  contactCategory: {
    title: 'cateqory.elaqe_kategoriyalari',
    // Takes no page number, unlike useMerchants, and returns no `paging`: the list comes as a
    // whole.
    useRows: () => useWithShared(valued(useSubscription('thisContactUserCategory'))),
    Form: entryForms.contactCategory,
    Removal: removal({
      dialog: 'myModalDelete',
      title: 'cateqory.user_categories_delete_title',
      question: 'cateqory.user_categories_delete',
      button: { className: 'delete_user_group_button' },
      method: 'removeUserCategories',
      done,
    }),
    buttons: { edit: 'edit_group', remove: 'delete_group' },
  },
  companyCategory: {
    title: 'cateqory.company_kategoriyalari',
    // The same shared categories as for contacts come on top, since useWithShared is not told
    // which list it serves.
    useRows: () => useWithShared(valued(useSubscription('thisCompaniesUserCategory'))),
    Form: entryForms.companyCategory,
    Removal: removal({
      dialog: 'myModalDelete2',
      title: 'cateqory.company_categories_delete_title',
      question: 'cateqory.company_categories_delete',
      button: { className: 'delete_user_group_button_companies' },
      method: 'removeUserCategoriesCompanies',
      done,
    }),
    buttons: { edit: 'edit_group_companies', remove: 'delete_group_companies' },
  },
  source: {
    title: 'sources.elaqeMenbeleri',
    // Captions are in `value` here too, but nothing shared is put above them.
    useRows: () => valued(useSubscription('thisContactSources')),
    Form: entryForms.source,
    Removal: SourceRemoval,
    buttons: { edit: 'edit_group', remove: 'delete_group' },
  },
  failReason: {
    title: 'settings.sozlesmenin_bitme_sebebi',
    useRows: () => named(useSubscription('thisLeadFailes')),
    Form: entryForms.failReason,
    Removal: removal({
      dialog: 'myModalDelete',
      title: 'settings.sebeb_sil_title',
      question: 'settings.sebeb_sil',
      button: { className: 'delete_lead_reason_button' },
      method: 'deleteLeadReason',
      done: 'settings.remove_lead_fail_text',
    }),
    buttons: { add: 'edit_delete', edit: 'edit_delete edit_reason', remove: 'edit_delete delete_reason' },
  },
  tag: {
    title: 'settings.tag',
    useRows: () => named(useSubscription('tags')),
    Form: entryForms.tag,
    Removal: removal({
      dialog: 'myModalDelete',
      title: 'settings.tag_delete_title',
      question: 'settings.tag_delete',
      button: { className: 'delTag' },
      method: 'deleteTag',
      done: 'settings.teq_silindi',
    }),
    buttons: { edit: 'editTeqId', remove: 'deleteTeqId' },
  },
  manufacturer: {
    title: 'manufacturers',
    heads: ['manufacturername'],
    useRows: () => named(useSubscription('all.manufacturer')),
    Form: entryForms.manufacturer,
    Removal: removal({
      dialog: 'manufacturerDeleteModal',
      title: 'manufacturer_delete_title',
      question: 'manufacturer_delete',
      button: { className: 'delete_user_group_button_manufacturer' },
      method: 'delete.manufacturer',
      done,
    }),
    buttons: { add: 'addmanufacturer', edit: 'editmanufacturer', remove: 'deletemanufacturer' },
  },
  sizeType: {
    title: 'menu.sizeTypeTypes',
    heads: ['product.sizeTypename'],
    useRows: () => named(useSubscription('all.sizeTypes')),
    Form: entryForms.sizeType,
    Removal: removal({
      dialog: 'sizeTypeDeleteModal',
      title: 'settings.sizeType_delete_title',
      question: 'settings.sizeType_delete',
      button: { className: 'delete_user_group_button_sizeType' },
      method: 'delete.sizeType',
      done,
    }),
    buttons: { add: 'addsizeType', edit: 'editsizeType', remove: 'deletesizeType' },
  },
  storeType: {
    title: 'storeTypes',
    heads: ['storeTypename'],
    useRows: () => named(useSubscription('all.storeTypes')),
    Form: entryForms.storeType,
    Removal: removal({
      dialog: 'storeTypeDeleteModal',
      title: 'storeType_delete_title',
      question: 'storeType_delete',
      button: { className: 'delete_user_group_button_storeType' },
      method: 'delete.storeType',
      done,
    }),
    buttons: { add: 'addstoreType', edit: 'editstoreType', remove: 'deletestoreType' },
  },
  tax: {
    title: 'menu.taxTypes',
    heads: ['product.taxname', 'product.taxpercent'],
    // Has its own mapping because the second column is the percentage, not a description. `entry`
    // remains the whole document, so the unformatted percent is still at hand.
    useRows() {
      const { ready, docs } = useSubscription('tax.all')
      return {
        ready,
        rows: docs.map(tax => ({ entry: tax, name: tax.name, about: `${numberText(tax.percent)} %` })),
      }
    },
    Form: entryForms.tax,
    Removal: removal({
      dialog: 'taxDeleteModal',
      title: 'settings.tax_delete_title',
      question: 'settings.tax_delete',
      button: { className: 'delete_user_group_button_tax' },
      method: 'tax.delete',
      done,
    }),
    buttons: { add: 'addTax', edit: 'editTax', remove: 'deleteTax' },
  },
  productCategory: {
    title: 'cateqory.product_categories',
    // Caption and description come straight from the document; shared categories are added to the
    // contact and company lists alone.
    useRows: () => named(useSubscription('productCategory.all')),
    Form: entryForms.productCategory,
    Removal: removal({
      dialog: 'productCategoryDeleteModal',
      title: 'cateqory.product_categories_delete_title',
      question: 'cateqory.product_categories_delete',
      button: { className: 'delete_user_group_button_products' },
      method: 'productCategory.delete',
      done,
    }),
    buttons: { edit: 'edit_group_products', remove: 'delete_group_products' },
  },
  productOption: {
    title: 'productOptions',
    heads: ['product.sizeTypename', 'productOptionValue'],
    // The texts depend on the language, so neither `named` nor `valued` fits. Values that read S,
    // M and L become "S, M, L" in `about`; an option without values gets an empty text.
    useRows() {
      const { ready, docs } = useSubscription('productOptions')
      const text = language.current
      return {
        ready,
        rows: docs.map(option => ({
          entry: option,
          name: optionText(option, option.name.i18n, text),
          about: option.values.map(({ i18n }) => optionText(option, i18n, text)).join(', '),
        })),
      }
    },
    Form: ProductOptionForm,
    Removal: removal({
      dialog: 'productOptionDeleteModal',
      title: 'productOptionDelete',
      question: 'deleteQuestion',
      button: { id: 'deleteProductOption' },
      method: 'remove.productOption',
      done: 'deletedSuccessfully',
    }),
    buttons: { add: 'addProductOption', edit: 'editProductOption', remove: 'deleteProductOption' },
  },
  expenseCategory: {
    title: 'expense_category',
    // Expense and income categories are two separate lists, each with its own subscription, form
    // and removal method.
    useRows: () => named(useSubscription('expenseCategories')),
    Form: entryForms.expenseCategory,
    Removal: removal({
      dialog: 'expenseCategoryDelete',
      title: 'expense.categoryDelete',
      question: 'expense.categoryDeleteMessage',
      button: { className: 'delete-expense-category' },
      method: 'deleteExpenseCategory',
      done,
    }),
    buttons: { edit: 'editExpenseCategory', remove: 'deleteExpenseCategory' },
  },
  incomeCategory: {
    title: 'income_category',
    useRows: () => named(useSubscription('incomeCategories')),
    Form: entryForms.incomeCategory,
    Removal: removal({
      dialog: 'incomeCategoryDelete',
      title: 'income.categoryDelete',
      question: 'income.categoryDeleteMessage',
      button: { className: 'delete-income-category' },
      method: 'deleteIncomeCategory',
      done,
    }),
    buttons: { edit: 'editIncomeCategory', remove: 'deleteIncomeCategory' },
  },
  merchant: {
    title: 'merchant.merchants',
    useRows: useMerchants,
    Form: entryForms.merchant,
    Removal: MerchantRemoval,
    buttons: { edit: 'editMerchant', remove: 'deleteMerchant' },
  },
} satisfies Record<string, EntryList>
/**
 * Follows the keys above by itself. `satisfies` checks each list and still keeps the exact keys;
 * with a type annotation in its place this would be any string.
 */
export type EntryListName = keyof typeof entryLists
