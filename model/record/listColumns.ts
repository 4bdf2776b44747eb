import type { TableColumn, TableSettingsKey } from 'model/accounts/users'

/** A column of a list as everybody gets it at first. */
export interface ColumnRow extends TableColumn {
  field: string
  /** Text key of the header, which is also the label in the column chooser. */
  title: string
}

const selection: ColumnRow = { field: 'action', title: 'choose', width: 82, disable_drag: true }

/** There from the start, but shown only to those who want to see it. */
const hidden = { hide: true }

const contactColumns: ColumnRow[] = [
  selection,
  { field: 'contactname', title: 'contact.elaqenin_adi_soyadi', sortBy: 'contactname', width: 184 },
  { field: 'phones', title: 'contact.phones', width: 168 },
  { field: 'emails', title: 'contact.emails', width: 166 },
  { field: 'company', title: 'contact.sirketad', width: 144 },
  { field: 'contactCategory', title: 'contact.contactCategory', width: 96 },
  { field: 'responsibleUser', title: 'contact.responsibleUser', width: 160 },
  { field: 'createdAtDate', title: 'contact.createdAt', sortBy: 'createdAt', width: 130 },
  { field: 'tagIds', title: 'contact.tagIds', width: 112 },
  { field: 'contactSource', title: 'contact.contactSource', ...hidden },
  { field: 'post', title: 'contact.post', sortBy: 'post', ...hidden },
  { field: 'gender', title: 'contact.gender', sortBy: 'gender', ...hidden },
  { field: 'birthdayDate', title: 'contact.birthday', sortBy: 'birthday', ...hidden },
  { field: 'social', title: 'contact.social', ...hidden },
  { field: 'web_site', title: 'contact.web_site', sortBy: 'web_site', ...hidden },
  { field: 'groupId', title: 'contact.groupId', ...hidden },
  { field: 'author', title: 'contact.author', ...hidden },
]

const companyColumns: ColumnRow[] = [
  selection,
  { field: 'companyname', title: 'lead.sirket_ad', sortBy: 'companyname', width: 160 },
  { field: 'phones', title: 'contact.phones', width: 168 },
  { field: 'emails', title: 'contact.emails', width: 190 },
  { field: 'contacts', title: 'company.baglielaqeler', width: 144 },
  { field: 'contactCategory', title: 'contact.contactCategory', width: 96 },
  { field: 'responsibleUser', title: 'contact.responsibleUser', width: 160 },
  { field: 'createdAtDate', title: 'contact.createdAt', sortBy: 'createdAt', width: 130 },
  { field: 'tagIds', title: 'contact.tagIds', width: 112 },
  { field: 'voen', title: 'sms.company_voen', sortBy: 'voen', ...hidden },
  { field: 'contactSource', title: 'contact.contactSource', ...hidden },
  { field: 'social', title: 'contact.social', ...hidden },
  { field: 'web_site', title: 'contact.web_site', sortBy: 'web_site', ...hidden },
  { field: 'groupId', title: 'contact.groupId', ...hidden },
  { field: 'author', title: 'contact.author', ...hidden },
]

/** Deals and projects differ in their name and in the key of their date. */
const pipelineColumns = (name: ColumnRow, date: string): ColumnRow[] => [
  selection,
  { field: 'contacts', title: 'contact.contact' },
  { field: 'contactPhone', title: 'contact.contactPhone' },
  { field: 'company', title: 'contact.company' },
  { field: 'voen', title: 'sms.company_voen', sortBy: 'voen' },
  { field: 'companyPhone', title: 'contact.companyPhone' },
  { field: 'budget', title: 'contact.budget', sortBy: 'budget' },
  { field: 'line', title: 'contact.pipeline' },
  { ...name, sortBy: name.field, width: 187 },
  { field: 'responsibleUser', title: 'contact.responsibleUser' },
  { field: 'tagIds', title: 'contact.tagIds' },
  { field: date, title: 'contact.tarix', sortBy: 'date' },
  { field: 'status', title: 'lead.status', sortBy: 'status' },
  { field: 'groupId', title: 'contact.groupId' },
  { field: 'fail_reason', title: 'lead.ugursuzluq_sebebi' },
  { field: 'createdAtDate', title: 'contact.createdAt', sortBy: 'createdAt' },
  { field: 'endDay', title: 'lead.endDay', sortBy: 'endDay' },
  { field: 'fail_desc', title: '_fail_desc' },
  { field: 'contactSource', title: 'contact.contactSource' },
  { field: 'debt', title: 'debt' },
  { field: 'paid', title: 'paidAmount' },
]

const taskColumns: ColumnRow[] = [
  { field: 'action', title: 'task.actions', width: 130, disable_drag: true },
  { field: 'mission', title: 'lead.mission', sortBy: 'mission', width: 252 },
  { field: 'tasktype', title: 'lead.tasktype', sortBy: 'tasktype' },
  { field: 'deadline', title: 'contact.tarix_task', sortBy: 'deadline' },
  { field: 'done', title: 'task.done_status', sortBy: 'done' },
  { field: 'responsibleUser', title: 'contact.responsibleUser' },
  { field: 'teyinati', title: 'task.teinat', width: 252 },
  { field: 'description', title: 'contact.metn', width: 252 },
  { field: 'createdAtDate', title: 'contact.createdAt', sortBy: 'createdAt' },
  { field: 'finishedAtDate', title: 'task.finishedAt', sortBy: 'finishedAt' },
]

const productColumns: ColumnRow[] = [
  { order: 1, field: 'name', title: 'product.mehsulunAdi', sortBy: 'name' },
  { order: 2, field: 'description', title: 'product.tesvir', sortBy: 'description' },
  { order: 4, field: 'type', title: 'product.group', sortBy: 'type' },
  { order: 5, field: 'category', title: 'product.category', sortBy: 'category' },
  { order: 6, field: 'barcode', title: 'product.barcode', sortBy: 'barcode' },
  { order: 7, field: 'variantsCount', title: 'variants' },
  { order: 8, field: 'tagIds', title: 'contact.tagIds', sortBy: 'tagIds' },
  { order: 9, field: 'price', title: 'product.qiymet', sortBy: 'price' },
  { order: 11, field: 'sale_price', title: 'product.satis_qiymeti', sortBy: 'sale_price' },
  { order: 12, field: 'lowSalePrice', title: 'lowSalePrice', sortBy: 'lowSalePrice' },
  { order: 13, field: 'currency', title: 'product.currency', sortBy: 'currency' },
  { order: 14, field: 'groupId', title: 'contact.groupId', width: 252 },
  { order: 15, field: 'createdAt', title: 'contact.createdAt', sortBy: 'createdAt' },
  { order: 16, field: 'stores', title: '_store', sortBy: 'stores' },
  { order: 17, field: 'country', title: 'product_country', sortBy: 'country' },
  { order: 18, field: 'manufacturer', title: 'manufacturer', sortBy: 'manufacturer' },
  { order: 19, field: 'supplier', title: 'supplier', sortBy: 'supplier' },
  { order: 20, field: 'images', title: 'product.mehsulun_seklin', sortBy: 'images' },
]

const moneyColumns = (kind: 'expense' | 'income'): ColumnRow[] => [
  selection,
  { field: 'name', title: `${kind}.name` },
  { field: 'amount', title: `${kind}.amount` },
  { field: 'currency', title: `${kind}.currency`, width: 110 },
  { field: 'category', title: `${kind}.category` },
  ...(kind === 'expense' ? [{ field: 'merchant', title: 'expense.merchant' }] : []),
  { field: 'report', title: `${kind}.report` },
  { field: 'date', title: `${kind}.date` },
  { field: 'project', title: '_project' },
  { field: 'tags', title: 'contact.tagIds' },
  { field: 'responsibleUser', title: 'contact.responsibleUser' },
  { field: 'groupId', title: 'contact.groupId' },
]

const reportColumns: ColumnRow[] = [
  selection,
  { field: 'number', title: 'report.number' },
  { field: 'title', title: 'report.title' },
  { field: 'startDate', title: 'report.startDate' },
  { field: 'endDate', title: 'report.endDate' },
  { field: 'tags', title: 'contact.tagIds' },
  { field: 'responsibleUser', title: 'contact.responsibleUser' },
  { field: 'groupId', title: 'contact.groupId' },
]

export const listColumns: Record<TableSettingsKey, ColumnRow[]> = {
  contactsTable: contactColumns,
  companyTable: companyColumns,
  leadsTable: pipelineColumns({ field: 'leadname', title: 'contact.sozlesme_ad' }, 'leadDate'),
  projectsTable: pipelineColumns({ field: 'projectname', title: 'projectname' }, 'projectDate'),
  taskTable: taskColumns,
  productTable: productColumns,
  expenseTable: moneyColumns('expense'),
  incomeTable: moneyColumns('income'),
  reportTable: reportColumns,
}

/** The header of a column, by table and column key; a custom field has its own name instead. */
export const columnTitle = (table: TableSettingsKey, key: string): string | undefined =>
  listColumns[table].find(({ field }) => field === key)?.title
