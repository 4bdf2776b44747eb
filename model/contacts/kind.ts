/*
 * Describes contacts as data: the columns and `contactCriteria` flow into `contactKind`, and the
 * field keys and filter fields are exported beside it. The strings that identify the kind can't be
 * derived from one another: `module` and `table` are 'contacts', but `customFields` and
 * `filterType` are 'contact'. `rights.fields` is one text that wraps, so its names are parted by a
 * line break and indentation as well as by single spaces.
 */
import { type ColumnRow, hidden, newestFirst, selection } from 'model/record/columnRows'
import { exported, type FieldKey, imported, importedDate, importedList } from 'model/record/fieldKeys'
import { chosen, type FilterField, ofPeopleAndCompanies, typed } from 'model/record/filterField'
import type { KindFacts } from 'model/record/kindFacts'
import { contactCriteria } from './criteria'

/**
 * Two columns show a field that `ContactRecord` lacks and sort by the stored date instead:
 * `createdAtDate` by `createdAt`, `birthdayDate` by `birthday`. Entries that spread `hidden` stand
 * last and set no width of their own.
 */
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

/** What both sides know of a contact. */
export const contactKind = {
  module: 'contacts',
  rights: {
    type: 'contact',
    actions: 'show add edit delete export import',
    fields: `responsibleUser phones emails social contactCategory contactSource web_site tagIds gender birthday
      post groupId company leads followers createdAt author`,
  },
  nameField: 'contactname',
  path: '/contact/',
  listPath: '/contacts',
  addPath: '/contactadd',
  table: 'contacts',
  settings: 'contactsTable',
  columns: contactColumns,
  firstTable: newestFirst,
  criteria: contactCriteria,
  customFields: 'contact',
  ownerField: 'contact_id',
  filterType: 'contact',
} as const satisfies KindFacts

/**
 * `company` is a single value here, as a contact holds one company or null, whereas the field keys
 * of companies take `contacts` as a list. `birthday` and `createdAt` go through `importedDate`
 * because the record keeps them as dates, not text.
 */
export const contactFieldKeys: FieldKey[] = [
  // Address books have first name and surname apart.
  importedList('contactname', 'contact.elaqenin_adi_soyadi', 'importNameHint'),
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
 * A birthday can be searched in two ways. `birthdayString` holds day and month alone, so somebody
 * born on 7 March 1990 has "07.03" and is found by that day whatever the year; `birthday` holds
 * the full date and is matched with `within`, so there the year counts. Each first argument
 * written out here is a key of `contactCriteria`, which decides how the value is compared.
 */
export const contactFilterFields: FilterField[] = [
  typed('contactname', 'contact.elaqenin_adi_soyadi', 'contactNameField'),
  typed('post', 'contact.vezife', 'postField'),
  chosen('birthdayString', 'birthdayStringDay', 'birthdayStringField'),
  chosen('birthday', 'birthdayYear', 'birthdayYearField'),
  chosen('gender', 'contact.cinsi', 'genderField'),
  ...ofPeopleAndCompanies,
]
