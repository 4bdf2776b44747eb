/*
 * Tests how a deal moves stock, by calling settleSale and changeStock on the tables of a demo
 * backend. Before each test the products are written afresh, and the offers and the movements of
 * the deal are removed. A test then proposes offers, settles the deal with a status (true is won)
 * and reads the counts or the movements. The order matters: settling looks at the offers that are
 * there at that moment.
 */
import { Offers } from 'backend/deals/kinds'
import { openDemo } from 'backend/testing'
import { CallError } from 'live/CallError'
import { OfferRecord } from 'model/deals/offers'
import type { TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean } from 'model/platform/schema'
import { ProductRecord, StockMovement } from 'model/products/products'
import { withTotals } from 'model/products/stock'
import { beforeEach, expect, test } from 'vitest'
import { Products, StockMovements } from './kinds'
import { changeStock, settleSale } from './stock'

const { personOf, refuse } = await openDemo()
const root = personOf('demo')
// Products of the managers are nothing that he sees; he sells them all the same.
const seller = personOf('seller')

const row = (store: string, count: number, active = true) => ({ store, count, active })
const price = { price: 3, sale_price: 3.54 }
/**
 * Tea must not run out, sacks may, advice is a service (type 0) and is not counted although it
 * says trackInventory, and the shirt has its stock in its variants.
 */
const products = [
  { _id: 'tea', name: 'Çay', ...price, trackInventory: true, allowMinusInventory: false, groupId: 'managers' },
  { _id: 'sack', name: 'Kisə', ...price, trackInventory: true, allowMinusInventory: true, groupId: 'managers' },
  { _id: 'advice', name: 'Məsləhət', type: 0, trackInventory: true },
  {
    _id: 'shirt',
    name: 'Köynək',
    multiVariant: true,
    trackInventory: true,
    allowMinusInventory: false,
    variants: ['S', 'M'].map(name => ({ _id: name, name, options: [], stores: [row('centralStore', 2)] })),
  },
]

/**
 * The line carries trackInventory because that is what counts once the product is gone: without
 * it, a line of a missing product would pass unchecked.
 */
const line = (_id: string, count: number, more = {}) => ({
  _id,
  count,
  store: 'centralStore',
  trackInventory: true,
  ...more,
})
const offer = (day: number, ...lines: object[]) =>
  clean(OfferRecord, {
    _id: `offer${day}`,
    name: 'x',
    lead: 'deal',
    products: lines,
    createdAt: new Date(2026, 0, day),
  })

beforeEach(() => {
  root.transaction(() => {
    const { database } = root.backend.store
    for (const { _id } of root.table(Offers).find()) database.remove(root.table(Offers), _id)
    // Finds what is booked under the deal. A manual change has no leadId and stays, but the tests
    // read movements by the deal as well.
    for (const { _id } of movements()) database.remove(root.entries(StockMovements), _id)
    for (const product of products) {
      // The total includes the store that does not sell: 5 + 9 = 14.
      const stores = product.multiVariant ? undefined : [row('centralStore', 5), row('ganjaStore', 9, false)]
      database.put(root.table(Products), withTotals(clean(ProductRecord, { stores, ...product })))
    }
  })
})

const propose = (...offers: OfferRecord[]) => root.transaction(() => void root.insertMissing(Offers, offers))
/**
 * The seller settles, not root, so these tests also show that a sale works on products he does not
 * see.
 */
const settle = (status: boolean | null) => root.transaction(() => settleSale(seller, { _id: 'deal', status }))
const stock = (id: string) => root.table(Products).get(id)?.count
const movements = () => root.entries(StockMovements).lookUp('deal')
const moved = () => movements().map(({ action, count }) => [action, count.before, count.after])

test('goods leave once, however often a deal is won, and come back when it is reopened', () => {
  propose(offer(1, line('tea', 3)))
  settle(true)
  // The 3 that have left cancel the 3 that the offer takes, so the difference is 0 and nothing is
  // booked: 14 - 3 stays 11.
  settle(true)
  expect(stock('tea')).toBe(11)
  settle(null)
  // Reopening has brought the 3 back already, so a lost deal has nothing more to return.
  settle(false)
  expect(stock('tea')).toBe(14)
  settle(true)
  expect(moved()).toEqual([
    ['sale', 5, 2],
    ['saleCancel', 2, 5],
    ['sale', 5, 2],
  ])
  expect(movements()[0]).toMatchObject({ ...price, userId: seller.id, offerId: 'offer1' })
})

test('a deal that has the id of a product takes nothing of it', () => {
  const change = { productId: 'tea', storeId: 'centralStore', by: 4 }
  root.transaction(() => changeStock(root, [change], { action: 'manual' }))
  // The lookup by "tea" also finds the manual movement of the product. If its leadId were not
  // compared, the 4 would be booked out again and 14 would be left, not 18.
  root.transaction(() => settleSale(seller, { _id: 'tea', status: true }))
  expect(stock('tea')).toBe(18)
})

test('what a deal gives back of a variant that is gone is written off, and cannot be sold again', () => {
  propose(offer(1, line('S', 2, { parentId: 'shirt' })))
  settle(true)
  const shirt = root.table(Products).get('shirt')!
  const has = (variants: typeof shirt.variants) =>
    root.transaction(() => root.backend.store.database.put(root.table(Products), withTotals({ ...shirt, variants })))
  has(shirt.variants!.filter(({ _id }) => _id !== 'S'))
  // The 2 shirts have no row to return to. They are booked in for the deal and out again as a
  // manual change, so the deal is even and no longer holds them.
  settle(null)
  expect(() => settle(true)).toThrow()
  has(shirt.variants!.map(variant => ({ ...variant, stores: [{ ...variant.stores![0]!, count: 10 }] })))
  settle(true)
  // The deal has to take its 2 anew: 10 - 2 = 8. Had it still counted as supplied, 10 would be
  // left.
  expect(root.table(Products).get('shirt')!.variants![0]!.stores![0]!.count).toBe(8)
})

test('a newer offer takes the place of the one that was sold', () => {
  propose(offer(1, line('tea', 5)))
  settle(true)
  propose(offer(2, line('tea', 2), line('sack', 7)))
  // For tea, 5 are out and 2 are wanted, so 3 come back: 9 + 3 = 12. The sacks go from 14 to 7,
  // with the selling store at 5 - 7 = -2, which they may.
  settle(true)
  expect([stock('tea'), stock('sack')]).toEqual([12, 7])
})

test('whoever may see the stock reads how many are left where, and how many are wanted', () => {
  const refusal = (...lines: object[]) => {
    propose(offer(1, ...lines))
    try {
      settle(true)
    } catch (error) {
      return ((error as CallError).error as ReturnType<typeof TolvanErrorReasons.productUnavailable>).product.shortage
    } finally {
      // The next call proposes an offer with the same id, so this one has to go first.
      root.transaction(() => root.remove(Offers, 'offer1'))
    }
  }
  const shirt = line('S', 2, { parentId: 'shirt' })
  // Two equal lines are added up before the check: 2 + 2 = 4 wanted, 2 there.
  expect(refusal(shirt, shirt)).toEqual({ store: 'Bakı mərkəzi anbarı', left: 2, wanted: 4 })
  // Tea belongs to the managers, so the seller is refused without learning the numbers.
  expect(refusal(line('tea', 6))).toBeUndefined()
  refuse('sellers', 'products', 'stores')
  expect(refusal(shirt, shirt)).toBeUndefined()
})

// The number is the reason: 1 when too few are left, 0 when the goods cannot be had from that
// place at all. The first case wants 3 + 3 = 6 of 5.
test.each([
  ['equal lines count together', [line('tea', 3), line('tea', 3)], 1, 'Çay'],
  ['a store that does not sell it', [line('tea', 1, { store: 'ganjaStore' })], 0, 'Çay'],
  ['no store', [line('tea', 1, { store: undefined })], 0, 'Çay'],
  ['a product that is gone', [line('gone', 1, { name: 'Fincan' })], 0, 'Fincan', true],
  ['a variant that is gone', [line('XL', 1, { parentId: 'shirt', name: 'Köynək/XL' })], 0, 'Köynək/XL', true],
  ['a variant of which there are too few', [line('sack', 1), line('S', 3, { parentId: 'shirt' })], 1, 'Köynək/S'],
])('refused: %s', (_, lines, reason, name, isGone = false) => {
  propose(offer(1, ...lines))
  let refusal: unknown
  try {
    settle(true)
  } catch (error) {
    refusal = error
  }
  expect(refusal).toBeInstanceOf(CallError)
  const { error } = refusal as CallError
  expect(error).toMatchObject({ code: 'ERR_UNAVAILABLE_PRODUCT', reason, product: { name, ...(isGone && { isGone }) } })
  // In the last case the sack alone could be sold. It must not be booked either, because all lines
  // are checked before the first one moves.
  expect(movements()).toEqual([])
})

test('what may run out, services and variants are sold as they are now', () => {
  propose(offer(1, line('sack', 6), line('advice', 99), line('M', 2, { parentId: 'shirt' })))
  settle(true)
  // Sacks: 14 - 6 = 8. Advice stays at 14, as a service is not counted. Shirts: 2 + 2 - 2 = 2.
  expect([stock('sack'), stock('advice'), stock('shirt')]).toEqual([8, 14, 2])
  expect(movements().filter(({ variantId }) => variantId === 'M')).toMatchObject([
    { productId: 'shirt', variantName: 'M' },
  ])
})

test('a movement has the shape that is stored', () => {
  propose(offer(1, line('tea', 1)))
  settle(true)
  expect(StockMovement.safeParse(movements()[0]).success).toBe(true)
})
