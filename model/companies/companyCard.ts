import { ContactRecord } from 'model/contacts/contacts'
import { DealLine } from 'model/deals/dealMethods'
import { done, method, publication } from 'model/platform/contract'
import { Id, ManyIds } from 'model/platform/schema'
import { ProjectLine } from 'model/projects/projectMethods'
import { count, edit, hanging, info, ofRecord, reach, rename } from 'model/record/cardMethods'
import { z } from 'zod'
import { CompanyRecord } from './companies'

/** A company whose card is open. Fields that the person may not see are missing. */
export const OpenCompany = CompanyRecord.partial().extend({ _id: Id, companyname: z.string() })
export type OpenCompany = z.infer<typeof OpenCompany>

/** Somebody who works there. */
export const LinkedContact = ContactRecord.pick({ post: true, phones: true, emails: true })
  .partial()
  .extend({ _id: Id, contactname: z.string() })
export type LinkedContact = z.infer<typeof LinkedContact>

/** Edits change only the fields that the person sees. */
export const companyCardMethods = {
  editCompanyName: rename,
  editCompanyContact: edit(CompanyRecord.pick(reach)),
  editCompanyProfileOther: edit(CompanyRecord.pick({ ...info, voen: true })),
  /** The company, all contacts chosen for it in their order, and which of them the person took away and added. */
  editCompanyContactsArray: method([Id, ManyIds, ManyIds.nullable(), ManyIds], done),
  followThisCompany: ofRecord,
  unFollowThisCompany: ofRecord,
  getCompanyLeadCount: count,
}

export const companyCardPublications = {
  thisCompany: publication([Id], {
    this_company: OpenCompany,
    this_company_contacts: LinkedContact,
    this_company_leads: DealLine,
    this_project_company: ProjectLine,
    ...hanging,
  }),
  /** The first so many deals: open ones, then those that were won, then the others. */
  connectedLeadsCompany: publication([Id, z.number().int().min(1)], { connected_lead_company: DealLine }),
}
