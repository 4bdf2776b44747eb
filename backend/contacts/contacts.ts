import { answers, feeds } from 'backend/platform/answers'
import { ClientCompanies, Contacts, OwnContactCategories } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { prepareReachable } from 'backend/platform/reachable'
import { commonCells, countOf, pageOf, type RecordList } from 'backend/record/lists'
import { employ, madeBy, store } from 'backend/record/newRecords'
import { suggestions } from 'backend/record/pickers'
import { removeRecord, removeRecords } from 'backend/record/removal'
import { hinted, ownersOfAddress, ownersOfNumber } from 'backend/record/similar'
import { visiblePart } from 'model/accounts/rights'
import { type ContactRow, contactMethods, contactPublications, SimilarContactRow } from 'model/contacts/contactMethods'
import { ContactRecord } from 'model/contacts/contacts'
import { clean, partOf } from 'model/platform/schema'

export const contactList: RecordList<'contact', ContactRow> = {
  kind: 'contact',
  row(contact, names) {
    const { contactname, phones, emails, social, web_site, gender, birthday, post } = contact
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

/** Contacts that may be the one being typed, with what the person may see of them. */
const similar = (me: Me, contacts: ContactRecord[]) =>
  contacts.map(contact => partOf(SimilarContactRow, visiblePart(me.rights, 'contacts', contact)))

export const contactAnswers = answers(contactMethods, {
  addContact(me, { company, ...typed }) {
    me.needs('contacts', 'add')
    const { customFields } = visiblePart(me.rights, 'contacts', typed)
    store(me, Contacts, clean(ContactRecord, prepareReachable(madeBy(me, { ...typed, customFields }))))
    return employ(company ? me.needs('companies', 'show') : me, typed._id, company)
  },
  checkContactNumber: (me, typed) => similar(me, ownersOfNumber(me, 'contact', typed)),
  checkContactEmail: (me, typed) => ownersOfAddress(me, 'contact', typed).map(({ _id }) => _id),
  getSearchContactCompaniesCount: (me, search) => countOf(me, 'contact', search),
  removeContact: (me, id) => removeRecord(me, 'contact', id),
  removeContacts: (me, ids) => removeRecords(me, 'contact', ids),
})

export const contactFeeds = feeds(contactPublications, {
  getContacts: (me, ...page) => ({ contacts: pageOf(me, contactList, ...page) }),
  existContactName: (me, typed) => ({ contact_dublicate: similar(me, suggestions(me, 'contact', typed)) }),
  subscribeExistContactName: (me, ids) => ({ contacts: similar(me, hinted(me, 'contact', ids)) }),
})
