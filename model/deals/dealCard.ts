import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord } from 'model/contacts/contacts'
import { done, method, publication } from 'model/platform/contract'
import { Amount, changesOf, Id, OptionalId, text } from 'model/platform/schema'
import { hanging, ofRecord } from 'model/record/cardMethods'
import { z } from 'zod'
import { DealRecord } from './deals'

/** A deal whose card is open. Fields that the person may not see are missing. */
export const OpenDeal = DealRecord.partial().extend({
  _id: Id,
  leadname: z.string(),
  /** Amount and currency are those of the offer, whoever may see it. */
  hasOffer: z.boolean(),
  /** Also where the project itself is hidden: a deal becomes one only. */
  hasProject: z.boolean(),
  /** So many of them the person sees. */
  offerCount: z.number(),
})
export type OpenDeal = z.infer<typeof OpenDeal>

const reach = { phones: true, emails: true } as const
/** Who buys, and how to reach him. */
export const DealContact = ContactRecord.pick(reach).partial().extend({ _id: Id, contactname: z.string() })
export type DealContact = z.infer<typeof DealContact>
export const DealCompany = CompanyRecord.pick(reach).partial().extend({ _id: Id, companyname: z.string() })
export type DealCompany = z.infer<typeof DealCompany>

const Info = changesOf(
  DealRecord.pick({
    voen: true,
    contactSource: true,
    responsibleUser: true,
    groupId: true,
    tagIds: true,
    customFields: true,
  }),
)

export const dealCardMethods = {
  /** Amount and currency only where they were changed. */
  editLeadName: method([text(), Id, Amount.min(0).optional(), OptionalId], done),
  /** The deal, the next customer or none, and the one that the person saw. */
  editLeadCompany: method([Id, Id.nullable(), Id.nullish()], done),
  editLeadContact: method([Id, Id.nullable(), Id.nullish()], done),
  /** Only root dates a deal back. */
  editLeadProfileOther: method([Id, Info.extend({ createdAt: z.exactOptional(z.date()) }), Info.optional()], done),
  editLeadDate: method([Id, z.date().nullable()], done),
  editLeadPerc: method([Id, z.number().int().min(0).max(100).nullable()], done),
  removeLead: ofRecord,
  followThisLead: ofRecord,
  unFollowThisLead: ofRecord,
}

export const dealCardPublications = {
  thisLead: publication([Id], {
    this_lead: OpenDeal,
    this_lead_contact: DealContact,
    this_lead_company: DealCompany,
    ...hanging,
  }),
}
