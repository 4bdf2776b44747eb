import {
  Amount,
  CreatedAt,
  GroupId,
  Id,
  list,
  longest,
  OptionalId,
  OwnId,
  optionalText,
  record,
  text,
} from 'model/platform/schema'
import { z } from 'zod'

/** A line of an offer: a product as it was when it was chosen. */
export const OfferItem = record({
  /** The product, or one of its variants. */
  _id: OptionalId,
  /** The product, when `_id` is a variant. */
  parentId: OptionalId,
  name: optionalText(),
  /** 0 is a service, 1 a product. */
  type: z.literal([0, 1]).optional(),
  count: z.number().min(1).optional(),
  price: Amount.optional(),
  /** With tax; people may overwrite it. */
  total: Amount.optional(),
  tax_type: OptionalId,
  currency: OptionalId,
  store: OptionalId,
  branch: OptionalId,
  trackInventory: z.boolean().optional(),
  multiVariant: z.boolean().optional(),
  allowMinusInventory: z.boolean().optional(),
})
export type OfferItem = z.infer<typeof OfferItem>

export const OfferRecord = record({
  _id: OwnId,
  name: text(),
  /** The deal. */
  lead: Id,
  currency: OptionalId,
  responsibleUser: OptionalId,
  startDate: z.date().optional(),
  validDate: z.date().optional(),
  products: list(OfferItem).default(() => []),
  groupId: GroupId,
  total: Amount.default(0),
  note: optionalText({ max: longest.note }),
  createdAt: CreatedAt,
})
export type OfferRecord = z.infer<typeof OfferRecord>

/** Of several offers of a deal the newest one holds: it gives budget, currency and stock. */
export const offerInForce = <Offer extends Pick<OfferRecord, 'createdAt'>>(offers: readonly Offer[]) =>
  offers.reduce<Offer | undefined>(
    (newest, offer) => (newest && newest.createdAt > offer.createdAt ? newest : offer),
    undefined,
  )
