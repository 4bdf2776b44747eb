import { Offers } from 'backend/deals/kinds'
import { Stores } from 'backend/organisation/kinds'
import type { Me } from 'backend/platform/me'
import { Former } from 'backend/record/kinds'
import { CallError } from 'live/CallError'
import { isHidden } from 'model/accounts/rights'
import type { DealRecord } from 'model/deals/deals'
import { type OfferItem, offerInForce } from 'model/deals/offers'
import { type Shortage, TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean } from 'model/platform/schema'
import { offerablesOf } from 'model/products/offerable'
import { type ProductRecord, StockMovement, type StockRow } from 'model/products/products'
import { withStock, withTotals } from 'model/products/stock'
import { Products, StockMovements } from './kinds'

/** Where goods lie: the variant is empty for a product that has none. */
interface Place {
  productId: string
  variantId?: string
  storeId: string
}

interface StockChange extends Place {
  /** How many come in; goods that leave are less than 0. */
  by: number
}

/** What a deal still has to move at one place, of all that it sells there. */
interface Settlement extends StockChange {
  sold?: number
  name?: string
}

type Cause = Pick<StockMovement, 'action' | 'leadId' | 'offerId'>

/**
 * The only writer of counts: each change goes with a line of the stock history. It works on the tables themselves,
 * because whoever sells a product need not see it. What has no place any more to come back to is written off.
 */
export function changeStock(me: Me, changes: readonly StockChange[], cause: Cause) {
  const { database } = me.backend.store
  for (const productId of new Set(changes.map(change => change.productId))) {
    const product = me.table(Products).get(productId)
    if (!product) continue
    const variants = new Map(product.variants?.map(variant => [variant._id, variant]))
    // A product may have thousands of places, so it is written once for all of them.
    const counts = new Map<StockRow, number>()
    const tell = (place: Place, before: number, after: number, why: Cause) => {
      const variant = variants.get(place.variantId ?? '')
      const movement = clean(StockMovement, {
        ...(variant ?? product),
        ...why,
        ...place,
        _id: undefined,
        variantName: variant?.name,
        count: { before, after, adjustment: withoutNoise(after - before) },
        userId: me.id,
        createdAt: undefined,
      })
      database.put(me.entries(StockMovements), movement)
    }
    for (const { by, ...place } of changes) {
      if (place.productId !== productId || by === 0) continue
      const goods = product.multiVariant ? variants.get(place.variantId ?? '') : product
      const row = goods?.stores?.find(({ store }) => store === place.storeId)
      if (row) {
        const before = counts.get(row) ?? row.count
        const after = withoutNoise(before + by)
        counts.set(row, after)
        tell(place, before, after, cause)
      } else if (cause.action === 'saleCancel') {
        // The deal has to have given them back, else it could be won again without them.
        tell(place, 0, by, cause)
        tell(place, by, 0, { action: 'manual' })
      }
    }
    if (counts.size > 0) database.put(me.table(Products), withCounts(product, counts))
  }
}

/**
 * Brings the stock in line with a deal: while it is won, the goods of its offer are gone from their stores, otherwise they
 * are there. Only the difference to what the deal has moved already is booked, so it may be called at any time. Refuses
 * when a product is not to be had.
 */
export function settleSale(me: Me, deal: Pick<DealRecord, '_id' | 'status'>) {
  const offer = deal.status ? offerInForce(me.table(Offers).lookUp('lead', deal._id)) : undefined
  const wanted = new Map<string, Settlement>()
  const add = (change: Settlement) => {
    const key = JSON.stringify([change.productId, change.variantId, change.storeId])
    const { by = 0, sold = 0 } = wanted.get(key) ?? {}
    wanted.set(key, { ...change, by: withoutNoise(by + change.by), sold: sold + (change.sold ?? 0) })
  }
  // Forms choose the ids, and a product may have the same one.
  for (const { leadId, productId, variantId, storeId, count } of me.entries(StockMovements).lookUp(deal._id))
    if (leadId === deal._id) add({ productId, variantId, storeId, by: -count.adjustment })
  for (const line of offer?.products ?? []) if (isCounted(me, line)) add(soldWith(line))

  // All are looked at before the first one is booked: the order of the lines makes no difference.
  const changes = [...wanted.values()]
  for (const change of changes) if (change.by < 0) checkStock(me, change)
  const sold = changes.filter(({ by }) => by < 0)
  const returned = changes.filter(({ by }) => by > 0)
  changeStock(me, sold, { action: 'sale', leadId: deal._id, offerId: offer?._id })
  changeStock(me, returned, { action: 'saleCancel', leadId: deal._id, offerId: offer?._id })
}

/** Whether goods are gone from their stores because of this deal. */
export const hasTaken = (me: Me, dealId: string) =>
  me
    .entries(StockMovements)
    .lookUp(dealId)
    .filter(({ leadId }) => leadId === dealId)
    .reduce((sum, { count }) => withoutNoise(sum + count.adjustment), 0) < 0

/** Leaves no line of the stock history of a product that is gone. */
export function forgetStock(me: Me, id: string) {
  const movements = me.entries(StockMovements)
  for (const { _id, productId } of movements.lookUp(id))
    if (productId === id) me.backend.store.database.remove(movements, _id)
}

/** A variant is told by its product too: "S" of two products is one id. */
export const productOf = ({ _id = '', parentId }: OfferItem) => parentId || _id

const soldWith = (line: OfferItem) => ({
  productId: productOf(line),
  variantId: line.parentId ? line._id : undefined,
  storeId: line.store ?? '',
  by: -(line.count ?? 1),
  sold: line.count ?? 1,
  name: line.name,
})

/** What holds is how the product is now; a line knows only how it was when it was offered. */
function isCounted(me: Me, line: OfferItem) {
  const { type, trackInventory } = me.table(Products).get(productOf(line)) ?? line
  return type !== 0 && trackInventory === true
}

function checkStock(me: Me, { name = '', by, sold = 0, ...place }: Settlement) {
  const product = me.table(Products).get(place.productId)
  const row = product && rowAt(product, place)
  const store = me.table(Stores).get(place.storeId)
  const item = product && offerablesOf(product).find(({ _id }) => _id === (place.variantId ?? product._id))
  const what = item?.name ?? name
  const refuse = (why: 0 | 1, more?: { name?: string; isGone?: true; shortage?: Shortage }) =>
    new CallError(TolvanErrorReasons.productUnavailable(why, { name: what, ...more }))
  if (!item) throw refuse(0, { isGone: true })
  // Not the product is off, but the place that the offer takes it from; that may be deleted since.
  if (!store || store.settings.active === false) {
    const seen = me.get(Stores, place.storeId) ?? me.get(Former, place.storeId)
    throw refuse(0, seen && { name: `${what} (${seen.name})` })
  }
  if (!row?.active) throw refuse(0)
  if (product?.allowMinusInventory || row.count + by >= 0) return
  const seesStock =
    me.can('products', 'show') &&
    me.get(Products, place.productId) &&
    !['stores', 'count'].some(field => isHidden(me.rights, 'products', field))
  // What the deal has already taken is there for it.
  const left = withoutNoise(row.count + sold + by)
  throw refuse(1, { shortage: seesStock ? { store: store.name, left, wanted: withoutNoise(sold) } : undefined })
}

const rowsOf = ({ multiVariant, variants = [], stores = [] }: ProductRecord, variantId?: string): StockRow[] =>
  multiVariant ? (variants.find(({ _id }) => _id === variantId)?.stores ?? []) : stores

const rowAt = (product: ProductRecord, { variantId, storeId }: Place) =>
  rowsOf(product, variantId).find(({ store }) => store === storeId)

const withCounts = (product: ProductRecord, counts: ReadonlyMap<StockRow, number>): ProductRecord =>
  withTotals(withStock(product, rows => rows.map(row => ({ ...row, count: counts.get(row) ?? row.count }))))

/** As it can be offered: nothing is sold from a store that is switched off. */
export function onSale(me: Me, product: ProductRecord): ProductRecord {
  const off = new Set(
    me
      .table(Stores)
      .lookUp('settings.active', false)
      .map(({ _id }) => _id),
  )
  if (off.size === 0) return product
  return withStock(product, rows => rows.map(row => (off.has(row.store) ? { ...row, active: false } : row)))
}

/** Goods are sold by weight too, and 0.3 - 0.1 is not quite 0.2. */
const withoutNoise = (count: number) => Number(count.toPrecision(12))
