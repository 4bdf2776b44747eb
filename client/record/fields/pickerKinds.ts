/*
 * Holds, as plain data, what a name search needs for six kinds of record: the publication and the
 * method to ask, and the texts, ids and classes of its input and list. Two small functions turn a
 * picked record into its page address and its name, through a second table built on `recordKinds`.
 * Both tables are keyed by the same union, so a lookup needs no check for a missing kind.
 */
import type { TextKey } from 'client/platform/texts'
import type { Methods, Publications } from 'model/api'
import { recordKinds } from 'model/record/recordKinds'

export interface PickerFacts {
  /**
   * This and `isNameOf` take only keys that the API types declare and that fit the pattern, so a
   * misspelt name does not compile.
   */
  names: Extract<keyof Publications, `${string}NamesOnly` | 'merchantsByName'>
  isNameOf: Extract<keyof Methods, `check${string}IdandName` | 'merchantExists'>
  /** Its id and name on a page, unless the page gives others. */
  id: string
  /**
   * Equal to the id for company, contact and merchant; the others differ, as `lead` does from
   * `lead_name`.
   */
  name: string
  label: TextKey
  placeholder: TextKey
  /** Stands above the suggestions. */
  title: TextKey
  /** Nothing is called so; `noneButAdd` where the page can add one. */
  none: TextKey
  /**
   * Differs from `none` for company and contact only; the other kinds repeat the same key.
   */
  noneButAdd: TextKey
  /**
   * May hold several classes parted by a space, as for contact.
   */
  inputClass: string
  listClass: string
  /** One list is open at a time. */
  listId?: string
  /**
   * Company has `search_li2` and contact `search_li`; `buyerPickers` holds these two the other way
   * round.
   */
  itemClass: string
}

/**
 * A new kind needs an entry in `pickerKinds` and, unless `recordKinds` brings it, one in
 * `pickable`; the compiler asks for both.
 */
export type PickableKind = 'company' | 'contact' | 'deal' | 'merchant' | 'product' | 'project'

/** Where such a record keeps its name and has its page; a merchant has none. */
const pickable: Record<PickableKind, { nameField: string; path?: string }> = {
  ...recordKinds,
  merchant: { nameField: 'name' },
}
/**
 * The id is appended as it is, so a stored path must bring its own closing separator. A merchant
 * gives undefined, not a bare id.
 */
export const pathOfPicked = (kind: PickableKind, id: string) => pickable[kind].path && pickable[kind].path + id
/**
 * A missing or null name gives an empty text instead of the word "undefined".
 */
export const nameOfPicked = (kind: PickableKind, record: object) =>
  String((record as Record<string, unknown>)[pickable[kind].nameField] ?? '')

export const pickerKinds: Record<PickableKind, PickerFacts> = {
  company: {
    names: 'companiesNamesOnly',
    isNameOf: 'checkCompanyIdandName',
    id: 'company_name',
    name: 'company_name',
    label: 'lead.sirket_ad',
    placeholder: 'contact.sirketad',
    title: 'lead.oxsar_sirket',
    none: 'contact.oxsar_sirket_deyil',
    noneButAdd: 'contact.oxsar_sirket_movcud_deyil',
    inputClass: 'search_company_name',
    listClass: 'search_ul_li',
    listId: 'companyAddDisplay',
    itemClass: 'search_li2',
  },
  contact: {
    names: 'contactNamesOnly',
    isNameOf: 'checkContactIdandName',
    id: 'contact_name',
    name: 'contact_name',
    label: 'lead.elaqe_ad',
    placeholder: 'company.contactad',
    title: 'company.oxsar_elaqe',
    none: 'company.oxsar_companiya_movcud_yoxdur',
    noneButAdd: 'company.oxsar_companiya_movcud_deyil',
    inputClass: 'search_contact_name inputCheckEmpty',
    listClass: 'search_ul_li2',
    itemClass: 'search_li',
  },
  deal: {
    names: 'leadNamesOnly',
    isNameOf: 'checkLeadIdandName',
    id: 'lead_name',
    name: 'lead',
    label: 'menu.lead',
    placeholder: 'menu.lead',
    title: 'task.oxsar_razilasma',
    none: 'task.bu_adda_razilasma_yoxdur',
    noneButAdd: 'task.bu_adda_razilasma_yoxdur',
    inputClass: 'search_lead_name',
    listClass: 'search_ul_li3',
    itemClass: 'search_li_lead',
  },
  merchant: {
    names: 'merchantsByName',
    isNameOf: 'merchantExists',
    id: 'merchant',
    name: 'merchant',
    label: 'expense.merchant',
    placeholder: 'expense.merchant',
    title: 'expense.similar_merchants',
    none: 'expense.no_similar_merchants',
    noneButAdd: 'expense.no_similar_merchants',
    inputClass: 'search_merchant_name',
    listClass: 'expense_search_ul_li',
    itemClass: 'expense_search_li',
  },
  project: {
    names: 'projectNamesOnly',
    isNameOf: 'checkProjectIdandName',
    id: 'project_name',
    name: 'project',
    label: 'projectname',
    placeholder: 'projectname',
    title: 'oxsar_layihe',
    none: 'bu_adda_layihe_yoxdur',
    noneButAdd: 'bu_adda_layihe_yoxdur',
    inputClass: 'search_project_name',
    listClass: 'search_ul_li_project',
    itemClass: 'search_li_project',
  },
  product: {
    names: 'productNamesOnly',
    isNameOf: 'checkProductIdandName',
    id: 'product_or_barcode',
    name: 'product',
    label: 'product.name',
    placeholder: 'product.name',
    title: 'product.oxsar_product',
    none: 'product.bu_adda_oxsar_product_yoxdur',
    noneButAdd: 'product.bu_adda_oxsar_product_yoxdur',
    inputClass: 'search_product_name_barcode',
    listClass: 'search_ul_li_product_barcode',
    itemClass: 'search_li_product_barcode',
  },
}

/** On deals and projects the suggestions for those who buy are known by the other's name. */
export const buyerPickers = {
  company: { itemClass: 'search_li' },
  contact: { itemClass: 'search_li2' },
} as const
