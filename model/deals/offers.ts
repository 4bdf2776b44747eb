import { roundToTwo, sumOf } from 'model/platform/prices'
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
import { TaxRate } from 'model/record/dictionaries'
import { z } from 'zod'

export const largestCount = 1e9

/** A line of an offer: a product as it was when it was chosen. */
export const OfferItem = record({
  /** The product, or one of its variants. */
  _id: OptionalId,
  /** The product, when `_id` is a variant. */
  parentId: OptionalId,
  name: optionalText(),
  /** 0 is a service, 1 a product. */
  type: z.literal([0, 1]).optional(),
  count: z.number().min(1).max(largestCount).optional(),
  price: Amount.min(0).optional(),
  /** It has the tax in it; people may overwrite it. */
  total: Amount.min(0).optional(),
  tax_type: OptionalId,
  /** The rate of this tax as it was when it was chosen: rates change. */
  percent: TaxRate.optional(),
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

/** What so many pieces cost with their tax. */
export const lineTotal = (count: number, price: number, percent = 0) => roundToTwo(count * price * (1 + percent / 100))

/** Its price says nothing in this offer: there are no exchange rates. */
export const isForeign = (line: Pick<OfferItem, 'currency'>, offer: Pick<OfferRecord, 'currency'>) =>
  !!line.currency && line.currency !== offer.currency

/** The sum of its lines, as far as they are in the currency of the offer. */
export const offerTotal = (offer: { currency?: string; products: readonly Pick<OfferItem, 'currency' | 'total'>[] }) =>
  sumOf(offer.products.map(line => (isForeign(line, offer) ? 0 : (line.total ?? 0))))
