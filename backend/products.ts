/*
 * Answers the dialog that offers products to pick, with a page of those matching the search,
 * sorted by name. Stock is first summed by store over all variants, then cut to what the person's
 * rights show.
 */
import { OfferedProduct, productPublications } from 'model/productMethods'
import type { ProductRecord, StockRow } from 'model/products'
import { isHidden, visiblePart } from 'model/rights'
import { partOf } from 'model/schema'
import { feeds } from './answers'
import { Products } from './kinds'
import { searchTest } from './search'

export const productFeeds = feeds(productPublications, {
  ModalTableProducts(me, search, limit) {
    const query = { sort: { name: 1 }, only: searchTest(me.needs('products', 'show'), 'product', search) } as const
    const { rights } = me
    return {
      modal_table_products: me.page(Products, query, 0, limit).map(product => {
        const stores = stockByStore(product)
        // The total is worked out here and not taken from the record, so cutting the record does
        // not hide it and its own right is asked separately. A product without any store counts as
        // active.
        return partOf(OfferedProduct, {
          ...visiblePart(rights, 'products', { ...product, stores }),
          count: isHidden(rights, 'products', 'count') ? undefined : stores.reduce((sum, { count }) => sum + count, 0),
          active: stores.length === 0 || stores.some(({ active }) => active),
        })
      }),
    }
  },
})

/** What lies in each store, all variants of the product together. */
export function stockByStore({ multiVariant, variants = [], stores = [] }: ProductRecord): StockRow[] {
  if (!multiVariant) return stores
  const byStore = new Map<string, StockRow>()
  for (const row of variants.flatMap(variant => variant.stores ?? [])) {
    const sum = byStore.get(row.store)
    // Setting a key again keeps its place in the map, so stores come in the order they are first
    // met. Red with 2 in the centre and 3 in Ganja, then blue with 5 in the centre, give 7 and 3.
    // Other fields are those of the last row.
    byStore.set(row.store, {
      ...row,
      count: row.count + (sum?.count ?? 0),
      active: row.active || (sum?.active ?? false),
    })
  }
  return [...byStore.values()]
}
