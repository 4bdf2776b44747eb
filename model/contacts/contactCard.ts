import { CompanyRecord } from 'model/companies/companies'
import { DealLine } from 'model/deals/dealMethods'
import { done, method, publication } from 'model/platform/contract'
import { Id } from 'model/platform/schema'
import { ProjectLine } from 'model/projects/projectMethods'
import { count, edit, hanging, info, ofRecord, reach, rename } from 'model/record/cardMethods'
import { z } from 'zod'
import { ContactRecord } from './contacts'

/** A contact whose card is open. Fields that the person may not see are missing. */
export const OpenContact = ContactRecord.partial().extend({ _id: Id, contactname: z.string() })
export type OpenContact = z.infer<typeof OpenContact>

export const LinkedCompany = CompanyRecord.pick({ _id: true, companyname: true, voen: true })
export type LinkedCompany = z.infer<typeof LinkedCompany>

/** Edits change only the fields that the person sees. */
export const contactCardMethods = {
  editContactName: rename,
  editContactPhones: edit(ContactRecord.pick(reach)),
  editContactProfileOther: edit(ContactRecord.pick({ ...info, gender: true, birthday: true, post: true })),
  /** The contact, the company that he works for from now on, and the one that the person saw there. */
  editContactCompanyName: method([Id, Id.nullable(), Id.nullish()], done),
  followThisContact: ofRecord,
  unFollowThisContact: ofRecord,
  getContactLeadCount: count,
}

export const contactCardPublications = {
  thisContact: publication([Id], {
    this_contact: OpenContact,
    this_contact_company: LinkedCompany,
    this_contact_leads: DealLine,
    this_project_contact: ProjectLine,
    ...hanging,
  }),
  /** The first so many deals: open ones, then those that were won, then the others. */
  connectedLeadsContact: publication([Id, z.number().int().min(1)], { connected_lead_contact: DealLine }),
}
