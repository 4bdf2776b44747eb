/*
 * Joins all that can be asked about contacts: the list, its export, adding, removing, the search
 * for duplicates, name suggestions, and the answers and feeds of the single card. What goes out in
 * the rows for duplicates and suggestions passes through `visiblePart` first, so the same contact
 * can look different to two people. `employerOf` applies that rule to the link between contact and
 * company, and is shared with the suggestions of company names. Companies are reached here through
 * their kind alone, which keeps the two modules from importing each other in a circle.
 */
import { ClientCompanies } from 'backend/companies/kinds'
import { answers, feeds } from 'backend/platform/answers'
import { forbidden, type Me } from 'backend/platform/me'
import { prepareReachable } from 'backend/platform/reachable'
import { exportOf } from 'backend/record/exports'
import { tellStored } from 'backend/record/happened'
import { OwnContactCategories } from 'backend/record/kinds'
import { countOf, pageOf, type RecordList } from 'backend/record/lists'
import { employ, madeBy, store } from 'backend/record/newRecords'
import { isNameOf, namesakes, suggestions } from 'backend/record/pickers'
import { removeRecord, removeRecords } from 'backend/record/removal'
import { commonCells } from 'backend/record/rows'
import { hinted, isOfHidden, ownersOfAddress, ownersOfNumber } from 'backend/record/similar'
import { isHidden, visiblePart } from 'model/accounts/rights'
import type { CompanyRecord } from 'model/companies/companies'
import {
  ContactNameRow,
  type ContactRow,
  contactMethods,
  contactPublications,
  SimilarContactRow,
} from 'model/contacts/contactMethods'
import { ContactRecord, type NewContactRecord } from 'model/contacts/contacts'
import { contactFieldKeys } from 'model/contacts/kind'
import { clean, partOf } from 'model/platform/schema'
import { contactCardAnswers, contactCardFeeds } from './card'
import { Contacts } from './kinds'

const contactList: RecordList<'contact', ContactRow> = {
  kind: 'contact',
  // The company's name and id are taken from one lookup; a contact without a company that can be
  // found has neither.
  row(contact, names) {
    const { contactname, phones, emails, social, web_site, gender, birthday, post } = contact
    const company = names.of(ClientCompanies, contact.company)
    return {
      ...commonCells(contact, names),
      contactname,
      phones,
      emails,
      social,
      web_site,
      gender,
      birthday,
      post,
      contactCategory: names.category(OwnContactCategories, contact.contactCategory),
      company: company?.companyname,
      companyId: company?._id,
    }
  },
}

/** Contacts that may be the one being typed, with what the person may see of them. */
const similar = (me: Me, contacts: ContactRecord[]) =>
  contacts.map(contact => partOf(SimilarContactRow, visiblePart(me.rights, 'contacts', contact)))

/** What a form has filled in, be it on a page of ours or of a stranger. */
export function addContact(me: Me, { company, ...typed }: NewContactRecord): true {
  // The right to add is asked before anything is built or stored.
  me.needs('contacts', 'add')
  // Only `customFields` is taken from the visible part; everything else stays as typed.
  const { customFields } = visiblePart(me.rights, 'contacts', typed)
  const contact = clean(ContactRecord, prepareReachable(madeBy(me, { ...typed, customFields })))
  // `company` is kept out of the record and passed beside it, because the link is made by `employ`
  // once the contact is stored.
  const taken = store(me, Contacts, contact, { company })
  // The right to see companies is needed only if a company was named; a contact without one can be
  // added by somebody who lacks it.
  if (taken.has('company')) employ(company ? me.needs('companies', 'show') : me, [typed._id], company)
  return tellStored(me, 'contact', contact, taken)
}

export const contactAnswers = answers(contactMethods, {
  ...contactCardAnswers,
  addContact,
  // Answers with rows for the form to show, while the check of the address below gives ids only.
  checkContactNumber: (me, typed) => similar(me, ownersOfNumber(me, 'contact', typed)),
  checkContactEmail: (me, typed) => ownersOfAddress(me, 'contact', typed).map(({ _id }) => _id),
  // Either right is enough, as the question comes up both for new contacts and for new companies.
  // Only somebody who has neither is turned away.
  isOfHiddenCustomer(me, typed) {
    if (!me.can('contacts', 'add') && !me.can('companies', 'add')) throw forbidden()
    return isOfHidden(me, typed)
  },
  getSearchContactCompaniesCount: (me, search) => countOf(me, 'contact', search),
  removeContact: (me, id) => removeRecord(me, 'contact', id),
  removeContacts: (me, ids) => removeRecords(me, 'contact', ids),
  prepareExportData: (me, request) => exportOf(me, contactList, contactFieldKeys, request),
  checkContactIdandName: (me, id, name) => isNameOf(me, 'contact', id, name),
})

export const contactFeeds = feeds(contactPublications, {
  ...contactCardFeeds,
  getContacts: (me, ...page) => ({ contacts: pageOf(me, contactList, ...page) }),
  existContactName: (me, typed) => ({ contact_dublicate: similar(me, namesakes(me, 'contact', typed)) }),
  subscribeExistContactName: (me, ids) => ({ contacts: similar(me, hinted(me, 'contact', ids)) }),
  // A given company narrows the suggestions to its staff. If the person may not see where contacts
  // work, the filter lets everybody pass, so the choice isn't narrowed by something hidden from
  // him.
  contactNamesOnly: (me, typed, companyId) => ({
    contact_names: suggestions(
      me,
      'contact',
      typed,
      contact => !companyId || isHidden(me.rights, 'contacts', 'company') || contact.company === companyId,
    ).map(contact => {
      // Undefined both for somebody without an employer and where the link is hidden; the row then
      // has no company name or number.
      const company = employerOf(me, contact)
      const { companyname, voen }: Partial<CompanyRecord> = company ? visiblePart(me.rights, 'companies', company) : {}
      // `companyname` and `companyvoen` come after the spread, so the values of the visible
      // company win over any of the same name in the contact. `connected` is read from the contact
      // itself and only says that there is an employer, not which.
      return partOf(ContactNameRow, {
        ...visiblePart(me.rights, 'contacts', contact),
        companyname,
        companyvoen: voen,
        connected: !!contact.company,
      })
    }),
  }),
})

/** Whom somebody works for, if the person may know it. */
export function employerOf(me: Me, contact: ContactRecord) {
  // The link is read from the visible part, so a hidden `company` field gives undefined just like
  // a missing one. Callers can't tell the two apart and needn't check the right themselves.
  const { company } = visiblePart(me.rights, 'contacts', contact)
  return company ? me.get(ClientCompanies, company) : undefined
}
