import type { ProductRecord, StockRow } from './products'

type Stocked = Partial<Pick<ProductRecord, 'multiVariant' | 'variants' | 'stores'>>

/** All rows of a product's stock, in whatever store and variant. */
export const stockOf = ({ multiVariant, variants = [], stores = [] }: Stocked): StockRow[] =>
  multiVariant ? variants.flatMap(variant => variant.stores ?? []) : stores

/** How much these rows hold together. */
export const totalOf = (rows: StockRow[]) => rows.reduce((sum, { count }) => sum + count, 0)

/** One row for each store, with all variants of the product together. */
export function stockByStore(product: Stocked): StockRow[] {
  const byStore = new Map<string, StockRow>()
  for (const row of stockOf(product)) {
    const { count = 0, active = false } = byStore.get(row.store) ?? {}
    // One variant that is owed takes nothing from the others.
    const here = product.multiVariant ? Math.max(0, row.count) : row.count
    byStore.set(row.store, { ...row, count: here + count, active: row.active || active })
  }
  return [...byStore.values()]
}

/** The product with other rows of stock, in whatever variant they stand. */
export const withStock = (product: ProductRecord, change: (rows: StockRow[]) => StockRow[]): ProductRecord => ({
  ...product,
  stores: product.stores && change(product.stores),
  variants: product.variants?.map(variant => ({ ...variant, stores: variant.stores && change(variant.stores) })),
})

const pricesOfVariants = ['price', 'sale_price', 'buyPrice', 'lowSalePrice'] as const

/** The product with what lists sort and search by: its stock in all, and the lowest prices of its variants. */
export function withTotals(product: ProductRecord): ProductRecord {
  const { multiVariant, variants = [] } = product
  const lowest = (name: (typeof pricesOfVariants)[number]) => [name, Math.min(...variants.map(each => each[name]))]
  const prices = multiVariant && variants.length > 0 ? Object.fromEntries(pricesOfVariants.map(lowest)) : {}
  return { ...product, ...prices, count: totalOf(stockOf(product)) }
}
