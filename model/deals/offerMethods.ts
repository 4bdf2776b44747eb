import { done, method, publication } from 'model/platform/contract'
import { ChosenId, changesOf, Id, list, optionalText } from 'model/platform/schema'
import { z } from 'zod'
import { OfferItem, OfferRecord } from './offers'
import { OfferPaper } from './papers'

/** What the form for an offer holds. The back-end adds up its lines. */
export const OfferFields = OfferRecord.omit({
  responsibleUser: true,
  groupId: true,
  total: true,
  createdAt: true,
}).extend({ currency: ChosenId })

type Dates = Pick<OfferRecord, 'startDate' | 'validDate'>
export const endsInTime = ({ startDate, validDate }: Dates) => !(startDate && validDate && startDate > validDate)
/** For each form that holds an offer. */
export const offerEndingInTime = <Schema extends z.ZodType<Dates>>(schema: Schema) =>
  // Also where something else is wrong: a form marks all at once.
  schema.refine(endsInTime, { path: ['validDate'], when: ({ value }) => !!value })

export const NewOffer = offerEndingInTime(OfferFields)
export type NewOffer = z.infer<typeof NewOffer>

const OfferEdit = changesOf(OfferFields.omit({ lead: true }))

/** It also says what its places were called when the deal was closed. */
const OfferLineRow = OfferItem.extend({ storeName: optionalText(), branchName: optionalText() })

/** An offer on the card of its deal. Fields that the person may not see are missing. */
export const OfferRow = OfferRecord.partial().extend({
  _id: Id,
  name: z.string(),
  products: list(OfferLineRow).optional(),
  createdAt: z.date(),
  /** A closed deal keeps it; that of an open one says what is true today. */
  paper: OfferPaper.optional(),
})
export type OfferRow = z.infer<typeof OfferRow>

export const offerMethods = {
  'add.offer': method([NewOffer], done),
  /** Takes the lines as the person saw them when he began, too: what others have made of the others stays. */
  'edit.offer': method([Id, OfferEdit, list(OfferItem).optional()], done),
  'delete.offer': method([Id], done),
}

export const offerPublications = {
  /** The offers of the deal, the newest first. Tabs of earlier versions ask for one alone: 0 is the newest. */
  leadOffers: publication([Id, z.number().int().min(0).max(10_000).optional()], { offers: OfferRow }),
}
