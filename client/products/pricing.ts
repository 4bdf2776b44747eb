import { Taxes } from 'client/platform/collections'
import { readAmount, typedCents } from 'client/platform/numbers'
import { when } from 'mobx'
import { findPriceBasedOnTaxRate } from 'model/platform/prices'
import type { ProductVariant } from 'model/products/products'

/** What a product or a variant costs, as it is typed. */
export interface Prices {
  price: string
  sale_price: string
  buyPrice: string
  lowSalePrice: string
  tax_type: string
  buyTaxType: string
}

/** Nothing stands for 0: the field says so itself. */
const typedPrice = (price?: number) => (price ? typedCents(price) : '')

export const pricesOf = (stored: Partial<ProductVariant> = {}): Prices => ({
  price: typedPrice(stored.price),
  sale_price: typedPrice(stored.sale_price),
  buyPrice: typedPrice(stored.buyPrice),
  lowSalePrice: typedPrice(stored.lowSalePrice),
  tax_type: stored.tax_type ?? '',
  buyTaxType: stored.buyTaxType ?? '',
})

const percentOf = (taxId = '') => Taxes.get(taxId)?.percent

/** Another price or tax makes another price with tax. Whatever else happens, the one that somebody typed stays. */
function withSalePrice(before: Prices, changes: Partial<Prices>): Partial<Prices> {
  const after = { ...before, ...changes }
  const price = readAmount(after.price)
  const isSame = price === readAmount(before.price) && after.tax_type === before.tax_type
  if (price === undefined || isSame) return changes
  return { ...changes, sale_price: typedCents(Number(findPriceBasedOnTaxRate(price, percentOf(after.tax_type) ?? 0))) }
}

/** Changes prices, as they stood `before`. A tax that was added a moment ago is still on its way. */
export function changePrices(put: (prices: Partial<Prices>) => void, before: Prices, changes: Partial<Prices>) {
  const { tax_type } = changes
  if (!tax_type || Taxes.get(tax_type)) return put(withSalePrice(before, changes))
  put(changes)
  void when(() => Taxes.get(tax_type) !== undefined).then(() => put(withSalePrice(before, changes)))
}

const amounts = ['price', 'sale_price', 'buyPrice', 'lowSalePrice'] as const

/** The amounts among typed fields; an emptied one is nothing. */
export const amountsOf = (fields: Partial<Prices> = {}): Partial<Record<(typeof amounts)[number], number>> =>
  Object.fromEntries(
    amounts.flatMap(name => (fields[name] === undefined ? [] : [[name, readAmount(fields[name]) ?? 0]])),
  )
