/*
 * Describes the list of contacts for the shared list page: the source of rows and count, removal,
 * export, import and the phone's short line. Three columns have cells of their own, because their
 * stored values are not what people should read.
 */
import { CustomerRemains } from 'client/deals/CustomerRemains'
import { bulkMessages } from 'client/messaging/bulkMessages'
import { useSubscription } from 'client/platform/connection'
import { language } from 'client/platform/texts'
import { plainLink, textCell } from 'client/record/list/cells'
import type { ListSpec } from 'client/record/list/listSpec'
import { genderName } from 'client/record/names'
import type { ContactRow } from 'model/contacts/contactMethods'
import { contactFieldKeys } from 'model/contacts/kind'
import { importTypes } from 'model/platform/codes'
import { displayBirthday } from 'model/platform/dates'
import { recordKinds } from 'model/record/recordKinds'
import { contactSearch } from './search'

/** The list of contacts. */
export const contactList: ListSpec<ContactRow> = {
  kind: 'contact',
  search: contactSearch,
  title: 'contact.contact',
  noneYet: 'contact.noneYet',
  // The page's arguments go to the feed unchanged.
  useRows: (...page) => useSubscription('getContacts', ...page),
  countMethod: 'getSearchContactCompaniesCount',
  removeMethod: 'removeContacts',
  removed: 'deletedContacts',
  Remains: CustomerRemains,
  cells: {
    // The link joins the company path with the id kept in the row. Without a company name no link
    // is made.
    company: ({ company, companyId }) => company && plainLink(recordKinds.company.path + companyId, company),
    gender: ({ gender }) => textCell(genderName(gender)),
    // The language is read while the cell is drawn, not when this object is made.
    birthdayDate: ({ birthday }) => textCell(displayBirthday(birthday, language.current)),
  },
  fields: contactFieldKeys,
  exportMethod: 'prepareExportData',
  importType: importTypes.Contact,
  ...bulkMessages,
  // A company and a phone number give "company · number"; without a number the first email takes
  // its place, and phone stays undefined. With none of them, about is an empty string.
  phoneItem: ({ company, phones: [phone] = [], emails: [email] = [] }) => ({
    about: [company, phone?.number ?? email?.value].filter(Boolean).join(' · '),
    phone: phone?.number,
  }),
}
