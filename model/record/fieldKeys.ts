/** A record field that can be exported, and for some records imported. */
export interface FieldKey {
  /** The record's key: the column to export, or what a column of an imported file becomes. */
  field: string
  /** The text key of its label. */
  name: string
  importable?: boolean
  /** A list: several columns of the file may go into it. */
  multi?: boolean
  isDate?: boolean
  /** The text key of what becomes of names that nobody has entered yet. */
  message?: string
}

const exported = (field: string, name: string): FieldKey => ({ field, name })
const imported = (field: string, name: string, message?: string): FieldKey => ({
  ...exported(field, name),
  importable: true,
  message,
})
const importedList = (field: string, name: string, message?: string): FieldKey => ({
  ...imported(field, name, message),
  multi: true,
})
const importedDate = (field: string, name: string): FieldKey => ({ ...imported(field, name), isDate: true })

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
export const leadFieldKeys = stagedFieldKeys(exported('leadname', 'lead.sozlesme_ad'))
export const projectFieldKeys = stagedFieldKeys(exported('projectname', 'projectname'))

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
