import { Taxes } from 'client/platform/collections'
import { readAmount, typedAmount, typedCents } from 'client/platform/numbers'
import type { TextKey } from 'client/platform/texts'
import { mergedLines } from 'model/deals/mergedLines'
import { lineTotal, type OfferItem } from 'model/deals/offers'
import type { Shortage } from 'model/platform/errorReasons'
import { branchOf, type Offerable, placesOf } from 'model/products/offerable'
import type { StockRow } from 'model/products/products'
import type { BranchName } from 'model/record/dictionaryMethods'

/** Who may not see the stock gets rows without counts. */
type Stock = Partial<StockRow> & Pick<StockRow, 'store'>

/** A line of an offer while it is edited. */
export interface OfferLine extends Omit<OfferItem, 'count' | 'price' | 'total'> {
  count: string
  price: string
  total: string
  lowSalePrice?: number
  /** Where it may come from, as it was when it was picked. A stored line keeps its place and has none. */
  stores?: Stock[]
  /** What a colleague has made of it while it was edited here; null: he has taken it out. */
  theirs?: OfferItem | null
}

export const typedLine = ({ count = 1, price, total, ...item }: OfferItem): OfferLine => ({
  ...item,
  count: typedAmount(count),
  price: typedCents(price),
  total: typedCents(total),
})

/** The line as it is stored. What cannot be read stops the save, so it never comes here. */
export const itemOf = ({ count, price, total, lowSalePrice, stores, theirs, ...item }: OfferLine): OfferItem => ({
  ...item,
  count: Math.max(1, readAmount(count) ?? 1),
  price: readAmount(price) ?? 0,
  total: readAmount(total) ?? 0,
})

/** The lines that somebody edits, with what colleagues have `stored` since he has `seen` them. */
export function rebased(lines: readonly OfferLine[], stored: readonly OfferItem[], seen: readonly OfferItem[]) {
  const typed = new Map(lines.map(line => [itemOf(line), line]))
  return mergedLines(stored, seen, [...typed.keys()]).map(({ line, theirs }): OfferLine => {
    const own = typed.get(line)
    return { ...(own ?? typedLine(line)), theirs: theirs === undefined ? own?.theirs : theirs }
  })
}

type Change = Partial<Pick<OfferLine, 'count' | 'price' | 'tax_type'>>

/** Another count, price or tax makes another total; whatever else happens, the one that somebody typed stays. */
export function withTotal(line: OfferLine, change: Change): OfferLine {
  const changed = { ...line, ...change }
  // It stays as high as it was until somebody chooses it anew.
  if (change.tax_type !== undefined) changed.percent = Taxes.get(change.tax_type)?.percent
  const meaning = ({ count, price, tax_type = '', percent = 0 }: OfferLine) => [
    readAmount(count),
    readAmount(price),
    tax_type,
    percent,
  ]
  const [count, price] = [readAmount(changed.count || '1'), readAmount(changed.price || '0')]
  const isSame = String(meaning(line)) === String(meaning(changed))
  if (isSame || count === undefined || price === undefined) return changed
  return { ...changed, total: typedCents(lineTotal(Math.max(1, count), Math.max(0, price), changed.percent)) }
}

export const stockIn = ({ stores }: OfferLine, store: string | undefined) => stores?.find(row => row.store === store)

/** The same line with what its stores have now. */
export const withStock = (line: OfferLine, now?: Offerable): OfferLine => ({
  ...line,
  stores: line.stores?.map(row => ({
    ...row,
    count: now?.stores?.find(({ store }) => store === row.store)?.count ?? row.count,
  })),
})

/** What a line of an open deal lacks to be sold, as far as the person may see the stock. */
export function missingOf(
  { store, count = 1 }: Pick<OfferItem, 'store' | 'count'>,
  now: Offerable | undefined,
): Omit<Shortage, 'store'> | undefined {
  const left = (now?.stores as Stock[] | undefined)?.find(row => row.store === store)?.count
  const isCounted = now?.type !== 0 && now?.trackInventory && !now.allowMinusInventory
  return isCounted && left !== undefined && left < count ? { left, wanted: count } : undefined
}

/** The store has fewer, and sells nothing that it has not. */
export const isShort = (line: OfferLine, count: number, store = line.store) =>
  !line.allowMinusInventory && (stockIn(line, store)?.count ?? count) < count

/** One piece, from the store that was looked at or the first that has it; else why it cannot be offered. */
export function newLine(item: Offerable, branches: readonly BranchName[], wanted?: string): OfferLine | TextKey {
  const places = placesOf(item)
  const { stores = [], lowSalePrice, ...product } = item
  if (product.trackInventory && places.length === 0)
    return stores.some(({ active }) => active) ? 'notEnoughProductInAnyStore' : 'productIsNotActiveInAnyStore'
  const store = (places.find(row => row.store === wanted) ?? places[0])?.store
  const line = { ...typedLine({ ...product, store, branch: branchOf(branches, store) }), lowSalePrice, stores: places }
  return withTotal({ ...line, count: '' }, { count: '1', tax_type: product.tax_type })
}
