import { z } from 'zod'
import { ContactRecord } from './contacts'
import { method, publication } from './contract'
import { searchOf } from './criteria'
import { pageOf, rowNames, Selected } from './lists'
import { Id } from './schema'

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

export const contactMethods = {
  /** Counts contacts, despite its name. */
  getSearchContactCompaniesCount: method([searchOf('contact').optional()], z.number()),
  removeContact: method([Id], z.literal(true)),
  /** Gives back how many are gone. */
  removeContacts: method([Selected], z.number()),
}

export const contactPublications = { getContacts: publication(pageOf('contact'), { contacts: ContactRow }) }
