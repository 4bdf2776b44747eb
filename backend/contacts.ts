/*
 * Lists, counts and removes contacts for the person in `me`. `contactList` ties the kind to its
 * row builder, and both the count and the paged feed are given it, so they speak of the same
 * records. Removal needs only the name `'contact'` and the ids.
 */
import { type ContactRow, contactMethods, contactPublications } from 'model/contactMethods'
import type { ContactRecord } from 'model/contacts'
import { answers, feeds } from './answers'
import { ClientCompanies, Contacts, OwnContactCategories } from './kinds'
import { commonCells, countOf, pageOf, type RecordList } from './lists'
import { removeRecord, removeRecords } from './removal'

const contactList: RecordList<ContactRecord, ContactRow> = {
  record: 'contact',
  kind: Contacts,
  row(contact, names) {
    const { contactname, phones, emails, social, web_site, gender, birthday, post } = contact
    // Name and id of the company come from the same lookup, so a row has both or, if the company
    // isn't found, neither.
    const company = names.of(ClientCompanies, contact.company)
    return {
      ...commonCells(contact, names),
      ...{ contactname, phones, emails, social, web_site, gender, birthday, post },
      contactCategory: names.category(OwnContactCategories, contact.contactCategory),
      company: company?.companyname,
      companyId: company?._id,
    }
  },
}

export const contactAnswers = answers(contactMethods, {
  getSearchContactCompaniesCount: (me, search) => countOf(me, contactList, search),
  removeContact: (me, id) => removeRecord(me, 'contact', id),
  removeContacts: (me, ids) => removeRecords(me, 'contact', ids),
})

export const contactFeeds = feeds(contactPublications, {
  getContacts: (me, ...page) => ({ contacts: pageOf(me, contactList, ...page) }),
})
