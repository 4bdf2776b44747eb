/*
 * Draws up offers for a third of the deals and writes the latest total back into each of those
 * deals. An offer's lines come from randomly chosen products: the quantity is fitted to the stock,
 * the price is converted to the offer's currency, and tax and total are worked out last. Special
 * cases, such as an older offer, dollars or too large a quantity, hang on a deal's position among
 * the open ones. The deals are changed in place, so anything that reads their budget or currency
 * should run afterwards.
 */
import type { DealRecord } from 'model/deals/deals'
import { lineTotal, type OfferItem, OfferRecord, offerTotal } from 'model/deals/offers'
import { defaultCurrencyId } from 'model/platform/codes'
import { roundToTwo } from 'model/platform/prices'
import { branchOf, type Offerable, offerablesOf, placesOf } from 'model/products/offerable'
import type { ProductRecord } from 'model/products/products'
import { type Chance, chanceOf, saved } from './chance'
import { branches } from './organisation'
import { taxes } from './settings'

const notes = [
  'Çatdırılma iki hissədə, ödəniş köçürmə ilə.',
  'Qiymətlərə Bakı daxilində çatdırılma daxildir.',
  '500 AZN-dən yuxarı sifarişdə qablaşdırma bizdəndir.',
]

/** What a manat is worth in the other currency that some customers pay in. */
const dollar = { currency: 'usDollar', rate: 1.7 }

/**
 * Offers for every third deal, whose value is what was offered last. Some open deals have an older one too, some are in
 * dollars, and two cannot be won: the goods are not there.
 */
export function foundOffers(deals: DealRecord[], products: ProductRecord[]): OfferRecord[] {
  const chance = chanceOf('offers')
  const offered = deals.filter((_, index) => index % 3 === 0)
  const open = offered.filter(({ status }) => status === null)
  let number = 100
  return offered.flatMap(deal => {
    // A closed deal gets -1, which matches none of the positions tested below: it has no older
    // offer, stays in the default currency and orders no more than there is.
    const index = open.indexOf(deal)
    // Products with multiVariant set go to open deals alone.
    const range = products.filter(({ multiVariant }) => index >= 0 || !multiVariant)
    const isDearer = index === 1 || index === 4
    // Among the open deals, positions 6, 14, 22 and so on are in dollars.
    const { currency, rate } = index % 8 === 6 ? dollar : { currency: defaultCurrencyId, rate: 1 }
    // The single draw makes sure there is at least one product, and the set removes one that was
    // drawn twice.
    const chosen = new Set([chance.oneOf(range), ...chance.some(range, 4)])
    const items = [...chosen].map(product => chance.oneOf(offerablesOf(product)))
    const lines = items.flatMap(item => lineOf(chance, item, { currency, rate, isTooMuch: index === 2 || index === 5 }))

    const offer = (createdAt: Date, products: OfferItem[]) => {
      // Counts on across all deals: the first offer is demoOffer1 with the name Təklif 101.
      number += 1
      const form = { _id: `demoOffer${number - 100}`, name: `Təklif ${number}`, lead: deal._id, currency, products }
      return saved(OfferRecord, {
        ...form,
        responsibleUser: deal.responsibleUser,
        startDate: createdAt,
        validDate: new Date(createdAt.getTime() + 30 * 86_400_000),
        groupId: deal.groupId,
        total: offerTotal(form),
        note: chance.happens(40) ? chance.oneOf(notes) : undefined,
        createdAt,
      })
    }
    // Made before the latest offer so that it gets the lower number. Its prices are a tenth
    // higher, 20 becoming 22, and are already in the offer's currency, so the rate is not applied
    // again.
    const before = isDearer
      ? [
          offer(
            deal.createdAt,
            lines.map(line => priced(line, (line.price ?? 0) * 1.1)),
          ),
        ]
      : []
    // With an older offer, this one is dated halfway between the deal's creation and now;
    // otherwise on the day of creation.
    const latest = offer(
      new Date((deal.createdAt.getTime() + (isDearer ? Date.now() : deal.createdAt.getTime())) / 2),
      lines,
    )
    Object.assign(deal, { budget: latest.total, currency })
    return [...before, latest]
  })
}

interface Terms {
  currency: string
  rate: number
  /** It takes more than there is. */
  isTooMuch: boolean
}

/** As many as somebody would order and the store has; none when it is sold out. */
function lineOf(chance: Chance, item: Offerable, { currency, rate, isTooMuch }: Terms): OfferItem[] {
  const { _id, parentId, name, type, price = 0, tax_type, trackInventory, allowMinusInventory, multiVariant } = item
  // Judged by the price in manats, before conversion: one to four pieces above 100, otherwise a
  // multiple of five from 20 to 300.
  const wanted = price > 100 ? chance.between(1, 4) : chance.between(4, 60) * 5
  // The store with the largest stock supplies the whole line.
  const [place] = placesOf(item).sort((a, b) => b.count - a.count)
  if (trackInventory && !place) return []
  // With 12 in the store and 40 wanted, the line has 12, or 52 when it is to be too much. An item
  // without a place, whose stock is not tracked, gets the wanted 40.
  const count = place ? (isTooMuch ? place.count + wanted : Math.min(wanted, place.count)) : wanted
  const line = {
    _id,
    parentId,
    name,
    type,
    tax_type,
    trackInventory,
    allowMinusInventory,
    multiVariant,
    currency,
    count,
    ...(place && { store: place.store, branch: branchOf(branches, place.store) }),
  }
  // A price of 34 manats becomes 20 dollars at the rate of 1.7.
  return [priced(line, price / rate)]
}

/**
 * Rounds first and takes the total from the rounded price, so that the line adds up as it is
 * shown. It replaces price, percent and total in a copy, which lets the older offer reprice the
 * same lines without changing the latest one.
 */
function priced(line: OfferItem, exact: number): OfferItem {
  const price = roundToTwo(exact)
  const percent = taxes.find(({ _id }) => _id === line.tax_type)?.percent
  return { ...line, price, percent, total: lineTotal(line.count ?? 1, price, percent) }
}
