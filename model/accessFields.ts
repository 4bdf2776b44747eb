/*
 * Holds two kinds of tables: what a user group may be granted for each type of record or page, and
 * which columns each kind of record has for export and import. Grants are written as words in a
 * string and become objects with a 1 for each word; columns are built by small helpers that add
 * flags to one another's result. The order of the lists is kept as written, except where the
 * grants are put into the order of `modules`.
 */
import type { GroupAccessEntry } from './groupAccess'
import { modules } from './rights'

/**
 * Splits at any run of white space, so a long list may go over several lines. 'show add' becomes {
 * show: 1, add: 1 }, and a word given twice counts once. An empty string would yield one grant
 * with an empty name, so callers must not pass one.
 */
const granted = (keys: string) => Object.fromEntries(keys.split(/\s+/).map(key => [key, 1 as const]))

/**
 * Without a list of fields the entry still gets an empty `fields` object, and `granted` isn't
 * called for it. The type has to equal a value of `modules`, or inStoredOrder leaves the entry
 * out.
 */
const record = (_id: number, type: string, actions: string, fields?: string): GroupAccessEntry => ({
  _id,
  type,
  actions: granted(actions),
  fields: fields ? granted(fields) : {},
})

/**
 * Unlike `record`, this leaves `fields` out altogether, so whoever reads the entries must expect
 * it to be missing.
 */
const page = (_id: number, type: string, actions: string): GroupAccessEntry => ({
  _id,
  type,
  actions: granted(actions),
})

/**
 * Shared by the entries 'leads' and 'projects', so a name added here can be granted in both. Each
 * puts its own names behind it, and the space between is needed: without it the last name here and
 * the first one there would run into one word.
 */
const ofDeals = `contacts company voen budget currency pipe line date tagIds responsibleUser groupId lineDates
      createdAt status author followers`

/** All that a user group can be granted, as a new group starts and as the group editor shows it. */
export const access_fields: readonly GroupAccessEntry[] = [
  record(
    1,
    'contact',
    'show add edit delete export import',
    `responsibleUser phones emails social contactCategory contactSource web_site tagIds gender birthday
      post groupId company leads followers createdAt author`,
  ),
  record(
    2,
    'companies',
    'show add edit delete export import',
    `voen responsibleUser phones emails social contactCategory contactSource web_site tagIds contacts
      groupId leads followers createdAt author company`,
  ),
  record(
    3,
    'leads',
    'show board add edit delete export',
    `${ofDeals} lead_perc fail_reason fail_desc endDay contactSource`,
  ),
  record(
    4,
    'product',
    'show add edit delete export',
    `description category type barcode tagIds currency price sale_price gallery createdAt groupId author
      count tax_type stores lowSalePrice country manufacturer supplier typeOfSize`,
  ),
  record(
    5,
    'offer',
    'show add edit delete',
    'lead currency startDate validDate branch store products total note groupId',
  ),
  record(6, 'task', 'show add edit delete'),
  record(7, 'search', 'show'),
  record(8, 'statistics', 'show'),
  page(9, 'dashboard', 'showCompanyDashboard showUserDashboard'),
  page(10, 'journal', 'show'),
  page(11, 'users', 'list profile'),
  page(12, 'settings', 'show'),
  { _id: 13, type: 'call', actions: { showAll: 0, showOwn: 1 }, fields: { recordingUrl: 1 } },
  record(
    14,
    'report',
    'show add edit delete',
    'number expense income startDate endDate advance responsibleUser description tags groupId',
  ),
  record(
    15,
    'expense',
    'show add edit delete',
    `report merchant category currency amount date image project responsibleUser description tags groupId`,
  ),
  record(
    16,
    'income',
    'show add edit delete',
    'report category currency amount date image project responsibleUser description tags groupId',
  ),
  record(17, 'store', 'show add edit delete'),
  record(18, 'callback', 'show'),
  record(19, 'projects', 'show board add edit delete export', `${ofDeals} fail_reason fail_desc endDay`),
]

/** The entries as a group stores them: there the users stand before the journal. */
export const inStoredOrder = (entries: readonly GroupAccessEntry[]): GroupAccessEntry[] =>
  Object.values(modules).flatMap(type => entries.find(entry => entry.type === type) ?? [])

/** A record field that can be exported, and for some records imported. */
export interface FieldKey {
  /** The record's key: the column to export, or what a column of an imported file becomes. */
  field: string
  /** The text key of its label. */
  name: string
  /**
   * Missing, not false, on columns that are for export alone.
   */
  importable?: boolean
  /** A list: several columns of the file may go into it. */
  multi?: boolean
  /**
   * Set by importedDate alone, and so never together with `multi`.
   */
  isDate?: boolean
  /** The text key of what becomes of names that nobody has entered yet. */
  message?: string
}

/**
 * The base of all the helpers: it sets no flag, and that alone makes a column one for export only.
 */
const exported = (field: string, name: string): FieldKey => ({ field, name })
/**
 * `message` is there as a key even when none is given, with undefined as its value; test the
 * value, not whether the key exists.
 */
const imported = (field: string, name: string, message?: string): FieldKey => ({
  ...exported(field, name),
  importable: true,
  message,
})
/**
 * Adds to what `imported` returns: 'tagIds' with 'importTagWarn' ends up with importable and multi
 * both true and that message.
 */
const importedList = (field: string, name: string, message?: string): FieldKey => ({
  ...imported(field, name, message),
  multi: true,
})
/**
 * Takes no message, since a date names nothing that would have to be entered first.
 */
const importedDate = (field: string, name: string): FieldKey => ({ ...imported(field, name), isDate: true })

/**
 * The responsible user and the author can be exported but not imported. The four columns with a
 * message refer to things by name: category, company, source and tags.
 */
export const contactFieldKeys: FieldKey[] = [
  imported('contactname', 'contact.elaqenin_adi_soyadi'),
  exported('responsibleUser', 'contact.responsibleUser'),
  imported('contactCategory', 'contact.contactCategory', 'importCategoryWarn'),
  imported('company', 'contact.sirketad', 'importCompanyWarn'),
  imported('contactSource', 'contact.contactSource', 'importContactSourceWarn'),
  importedList('phones', 'contact.phones'),
  importedList('emails', 'contact.emails'),
  importedList('social', 'contact.social'),
  imported('web_site', 'contact.web_site'),
  imported('gender', 'contact.gender'),
  importedDate('birthday', 'contact.birthday'),
  imported('post', 'contact.post'),
  importedList('tagIds', 'contact.tagIds', 'importTagWarn'),
  importedDate('createdAt', 'contact.createdAt'),
  exported('author', 'contact.author'),
]

/**
 * Here the link to the other kind of record is a list: a company takes several contacts from a
 * file, while a contact takes one company.
 */
export const companyFieldKeys: FieldKey[] = [
  imported('companyname', 'lead.sirket_ad'),
  exported('responsibleUser', 'contact.responsibleUser'),
  imported('contactCategory', 'contact.contactCategory', 'importCategoryWarn'),
  imported('contactSource', 'contact.contactSource', 'importContactSourceWarn'),
  importedList('phones', 'contact.phones'),
  importedList('emails', 'contact.emails'),
  importedList('social', 'contact.social'),
  imported('web_site', 'contact.web_site'),
  importedList('tagIds', 'contact.tagIds', 'importTagWarn'),
  importedDate('createdAt', 'contact.createdAt'),
  exported('author', 'contact.author'),
  importedList('contacts', 'company.baglielaqeler', 'importContactWarn'),
]

/**
 * Deals and projects share all columns but the one with their name, which comes in whole as the
 * fifth. None of the others is importable, so neither kind can be imported unless the caller
 * passes such a column.
 */
const stagedFieldKeys = (name: FieldKey): FieldKey[] => [
  exported('company', 'contact.company'),
  exported('budget', 'contact.budget'),
  exported('currency', 'product.currency'),
  exported('line', 'contact.pipeline'),
  name,
  exported('groupId', 'contact.groupId'),
  exported('date', 'contact.tarix'),
  exported('status', 'lead.status'),
  exported('fail_reason', 'lead.ugursuzluq_sebebi'),
  exported('responsibleUser', 'contact.responsibleUser'),
  exported('tagIds', 'contact.tagIds'),
  exported('createdAt', 'contact.createdAt'),
  exported('author', 'contact.author'),
  exported('contacts', 'contact.contact'),
  exported('voen', '_voen'),
  exported('paid', 'paidAmount'),
  exported('debt', 'debt'),
]
/**
 * Each call builds its own array and objects, so a change to this list doesn't reach that of the
 * projects.
 */
export const leadFieldKeys = stagedFieldKeys(exported('leadname', 'lead.sozlesme_ad'))
export const projectFieldKeys = stagedFieldKeys(exported('projectname', 'projectname'))

/**
 * All for export only. The label often differs from the key: 'type' is labelled as a group,
 * 'is_active' as a status, and 'userId' has the label that 'author' has in the other lists. Go by
 * the key when looking for the value in a record.
 */
export const productFieldKeys: FieldKey[] = [
  exported('name', 'product.mehsulunAdi'),
  exported('description', 'product.tesvir'),
  exported('is_active', 'product.status'),
  exported('type', 'product.group'),
  exported('count', 'product.count'),
  exported('category', 'product.category'),
  exported('groupId', 'contact.groupId'),
  exported('barcode', 'product.barcode'),
  exported('price', 'product.qiymet'),
  exported('sale_price', 'product.satis_qiymeti'),
  exported('lowSalePrice', 'lowSalePrice'),
  exported('currency', 'product.currency'),
  exported('tax_type', 'product.vergi_novu'),
  exported('tagIds', 'contact.tagIds'),
  exported('createdAt', 'contact.createdAt'),
  exported('userId', 'contact.author'),
  exported('code', 'productCode'),
  exported('country', 'product_country'),
  exported('manufacturer', 'product_manufacturer'),
  exported('supplier', 'supplier'),
  exported('stores', 'store'),
]
