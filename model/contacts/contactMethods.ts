import { done, method, publication } from 'model/platform/contract'
import { Id, Ids } from 'model/platform/schema'
import { searchOf } from 'model/record/criteria'
import { exportOf } from 'model/record/exports'
import { pageArgs, rowNames, Selected } from 'model/record/lists'
import { isNameOf, Typed, withReach } from 'model/record/pickers'
import { z } from 'zod'
import { contactCardMethods, contactCardPublications } from './contactCard'
import { ContactRecord, NewContactRecord } from './contacts'

/** A contact as the list shows it. */
export const ContactRow = ContactRecord.pick({
  contactname: true,
  phones: true,
  emails: true,
  social: true,
  web_site: true,
  gender: true,
  birthday: true,
  post: true,
  createdAt: true,
})
  .partial()
  .extend({
    _id: Id,
    ...rowNames,
    contactCategory: z.string().optional(),
    /** The name of the company that he works for. */
    company: z.string().optional(),
    companyId: Id.optional(),
  })
export type ContactRow = z.infer<typeof ContactRow>

/** What a form shows of a contact that may be the one being typed. Fields that the person may not see are missing. */
export const SimilarContactRow = ContactRecord.pick({ contactname: true, phones: true, emails: true })
  .partial()
  .extend({ _id: Id })
export type SimilarContactRow = z.infer<typeof SimilarContactRow>

export const ContactNameRow = ContactRecord.pick({ ...withReach, company: true })
  .partial()
  .extend({
    _id: Id,
    contactname: z.string(),
    companyname: z.string().optional(),
    /** The company's tax number. */
    companyvoen: z.string().optional(),
    /** He works for a company already. */
    connected: z.boolean(),
  })
export type ContactNameRow = z.infer<typeof ContactNameRow>

export const contactMethods = {
  ...contactCardMethods,
  /** A contact with the same id is the same form sent again. */
  addContact: method([NewContactRecord], z.boolean()),
  /** Who may have the number or address that is being typed. */
  checkContactNumber: method([Typed], z.array(SimilarContactRow)),
  checkContactEmail: method([Typed], Ids),
  /** Whether it is that of a contact or a company that the person does not see. */
  isOfHiddenCustomer: method([Typed], z.boolean()),
  /** Counts contacts, despite its name. */
  getSearchContactCompaniesCount: method([searchOf('contact').optional()], z.number()),
  removeContact: method([Id], done),
  /** Gives back how many are gone. */
  removeContacts: method([Selected], z.number()),
  prepareExportData: exportOf('contact'),
  checkContactIdandName: isNameOf,
}

export const contactPublications = {
  ...contactCardPublications,
  getContacts: publication(pageArgs('contact'), { contacts: ContactRow }),
  existContactName: publication([Typed], { contact_dublicate: SimilarContactRow }),
  subscribeExistContactName: publication([Ids], { contacts: SimilarContactRow }),
  /** The contacts that a typed text may mean, the likeliest first. With a company, only the people who work there. */
  contactNamesOnly: publication([Typed, Id.nullish()], { contact_names: ContactNameRow }),
}
