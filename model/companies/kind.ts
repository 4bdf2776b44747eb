/*
 * Describes client companies as data: table columns, field keys, filter fields, and one object
 * that joins the columns to rights, paths and search criteria. `companyKind` takes in the columns
 * and `companyCriteria`, while the field keys and filter fields are exported beside it, so a
 * change to one field may touch several lists. `as const satisfies KindFacts` checks the object's
 * shape yet keeps literals such as 'company' as exact types.
 */
import { type ColumnRow, hidden, newestFirst, selection } from 'model/record/columnRows'
import { exported, type FieldKey, imported, importedDate, importedList } from 'model/record/fieldKeys'
import { type FilterField, ofPeopleAndCompanies, typed, voen } from 'model/record/filterField'
import type { KindFacts } from 'model/record/kindFacts'
import { companyCriteria } from './criteria'

/**
 * `sortBy` names the stored field, which can differ from the one shown: `createdAtDate` is no
 * field of `CompanyRecord`, so that column sorts by `createdAt`. Columns of lists, such as
 * `phones`, have no `sortBy`. `companyKind` reads this array while the module loads, so it has to
 * stand above it.
 */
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

/** What both sides know of a company that ours sells to. */
export const companyKind = {
  module: 'companies',
  rights: {
    actions: 'show add edit delete export import',
    fields: `voen responsibleUser phones emails social contactCategory contactSource web_site tagIds contacts
      groupId leads followers createdAt author company`,
  },
  nameField: 'companyname',
  path: '/company/',
  listPath: '/companies',
  addPath: '/companyadd',
  table: 'companies',
  settings: 'companyTable',
  columns: companyColumns,
  firstTable: newestFirst,
  criteria: companyCriteria,
  customFields: 'companies',
  ownerField: 'company_id',
  filterType: 'company',
} as const satisfies KindFacts

/**
 * The third argument is given just where a value points to something kept elsewhere: a category, a
 * source, tags or contacts. Plain values such as `web_site` do without it.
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
 * The first argument of `typed` is also a key of `companyCriteria`, where `companyname` is
 * searched with `contains`; renaming one means renaming the other.
 */
export const companyFilterFields: FilterField[] = [
  typed('companyname', 'company.sirketin_adi', 'companyNameField'),
  voen,
  ...ofPeopleAndCompanies,
]
