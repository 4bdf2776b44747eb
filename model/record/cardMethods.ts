import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord } from 'model/contacts/contacts'
import { DealRecord } from 'model/deals/deals'
import { FileRecord } from 'model/files/fileRecords'
import { method, publication } from 'model/platform/contract'
import { changesOf, Id, Ids, record, text } from 'model/platform/schema'
import { ProjectRecord } from 'model/projects/projects'
import { z } from 'zod'

/** A contact whose card is open. Fields that the person may not see are missing. */
export const OpenContact = ContactRecord.partial().extend({ _id: Id, contactname: z.string() })
export type OpenContact = z.infer<typeof OpenContact>

export const OpenCompany = CompanyRecord.partial().extend({ _id: Id, companyname: z.string() })
export type OpenCompany = z.infer<typeof OpenCompany>

/** Where a deal or a project of the customer stands. */
const progress = { _id: true, budget: true, currency: true, pipe: true, line: true, status: true } as const
export const DealLine = DealRecord.pick(progress).partial().extend({ _id: Id, leadname: z.string() })
export type DealLine = z.infer<typeof DealLine>
export const ProjectLine = ProjectRecord.pick(progress).partial().extend({ _id: Id, projectname: z.string() })
export type ProjectLine = z.infer<typeof ProjectLine>

export const LinkedCompany = CompanyRecord.pick({ _id: true, companyname: true })
export type LinkedCompany = z.infer<typeof LinkedCompany>
export const LinkedContact = ContactRecord.pick({ post: true, phones: true, emails: true })
  .partial()
  .extend({ _id: Id, contactname: z.string() })
export type LinkedContact = z.infer<typeof LinkedContact>

/** Only counted. */
const Counted = record({ _id: Id })

export const RecordFile = FileRecord.pick({
  _id: true,
  collection: true,
  name: true,
  size: true,
  createdAt: true,
}).extend({ type: z.string().optional() })
export type RecordFile = z.infer<typeof RecordFile>

const done = z.literal(true)
const rename = method([Id, text()], done)
const ofRecord = method([Id], done)
const count = method([Id], z.number())

const reach = { phones: true, emails: true, social: true, web_site: true } as const
const info = {
  responsibleUser: true,
  contactCategory: true,
  contactSource: true,
  groupId: true,
  tagIds: true,
  customFields: true,
} as const

/** Edits send the touched fields only, and change only those that the person sees. */
export const cardMethods = {
  editContactName: rename,
  editCompanyName: rename,
  editContactPhones: method([Id, changesOf(ContactRecord.pick(reach))], done),
  editCompanyContact: method([Id, changesOf(CompanyRecord.pick(reach))], done),
  editContactProfileOther: method(
    [Id, changesOf(ContactRecord.pick({ ...info, gender: true, birthday: true, post: true }))],
    done,
  ),
  editCompanyProfileOther: method([Id, changesOf(CompanyRecord.pick({ ...info, voen: true }))], done),
  /** The contact, the company that he works for from now on, and the one that the person saw there. */
  editContactCompanyName: method([Id, Id.nullable(), Id.nullish()], done),
  /** The company, all contacts chosen for it in their order, and which of them the person took away and added. */
  editCompanyContactsArray: method([Id, Ids, Ids.nullable(), Ids], done),
  followThisContact: ofRecord,
  unFollowThisContact: ofRecord,
  followThisCompany: ofRecord,
  unFollowThisCompany: ofRecord,
  getContactLeadCount: count,
  getCompanyLeadCount: count,
}

export const cardPublications = {
  thisContact: publication([Id], {
    this_contact: OpenContact,
    this_contact_company: LinkedCompany,
    this_contact_leads: DealLine,
    this_project_contact: ProjectLine,
    note_count_profile: Counted,
    task_count_profile: Counted,
  }),
  thisCompany: publication([Id], {
    this_company: OpenCompany,
    this_company_contacts: LinkedContact,
    this_company_leads: DealLine,
    this_project_company: ProjectLine,
    note_count_profile: Counted,
    task_count_profile: Counted,
  }),
  /** The first so many deals: open ones, then those that were won, then the others. */
  connectedLeadsContact: publication([Id, z.number().int().min(1)], { connected_lead_contact: DealLine }),
  connectedLeadsCompany: publication([Id, z.number().int().min(1)], { connected_lead_company: DealLine }),
  /** What is attached to the notes and tasks of a record. */
  recordFiles: publication([z.enum(['contact', 'company', 'deal', 'project']), Id], { record_files: RecordFile }),
}
