import { PaymentRequest } from 'model/payments/paymentMethods'
import { done, method } from 'model/platform/contract'
import { Amount, ChosenId, Id } from 'model/platform/schema'
import { z } from 'zod'
import { DealRecord } from './deals'
import { NewOffer } from './offerMethods'

/** What the form for a new deal has to fill in. Its first stage says to which pipeline it belongs. */
export const NewDeal = DealRecord.pick({
  leadname: true,
  contacts: true,
  company: true,
  line: true,
  date: true,
  lead_perc: true,
  responsibleUser: true,
  groupId: true,
  tagIds: true,
  voen: true,
  customFields: true,
}).extend({
  _id: Id,
  contactSource: ChosenId,
  budget: Amount.min(0).default(0),
  currency: ChosenId,
  /** It may be won as soon as it is there. */
  status: z.literal(true).nullable().default(null),
  paymentLink: PaymentRequest.omit({ paymentId: true }).optional(),
  /** Only root dates a deal back. */
  createdAt: z.date().optional(),
})
export type NewDeal = z.infer<typeof NewDeal>

export const newDealMethods = {
  /** The deal and its first offer: both are stored, or neither. The same id is the same form sent again. */
  addLead: method([NewDeal, NewOffer.optional()], done),
}
