import { wordTest } from 'model/platform/words'
import type { ProductNameRow } from './productMethods'
import type { StockRow } from './products'

/** What can be offered of a product: the product itself, or one of its variants, which has prices and stock of its own. */
export type Offerable = Omit<ProductNameRow, 'variants' | 'barcode' | 'groupId' | 'sale_price'> & {
  /** The product of a variant. */
  parentId?: string
}

export function offerablesOf({ variants = [], ...product }: ProductNameRow): Offerable[] {
  if (!product.multiVariant) return [product]
  return variants.map(({ _id, name, price, lowSalePrice, tax_type, stores }) => ({
    ...product,
    _id,
    price,
    lowSalePrice,
    tax_type,
    stores,
    parentId: product._id,
    name: variantOf(product.name, name),
  }))
}

/** What lists and offers call it, such as "Thermos/Blue". */
export const variantOf = (product: string, variant: string) => `${product}/${variant}`

/** What somebody means by what he types: the variant with this barcode, else those that have all words, else any. */
export function meantOf({ variants = [], ...product }: ProductNameRow, typed: string): Offerable[] {
  const hasTyped = wordTest(typed)
  const found = [
    variants.filter(({ barcode }) => barcode === typed.trim()),
    variants.filter(({ name, barcode, code }) =>
      hasTyped([variantOf(product.name, name), barcode, code].filter(Boolean).join(' ')),
    ),
    variants,
  ]
  return offerablesOf({ ...product, variants: found.find(({ length }) => length > 0) })
}

/** Where it can be sold from, in the order of its stores. Who may not see the stock gets rows without counts. */
export const placesOf = ({ trackInventory, allowMinusInventory, stores = [] }: Offerable) =>
  trackInventory
    ? stores.filter(({ active, count = 1 }: Partial<StockRow>) => active && (allowMinusInventory || count >= 1))
    : []

/** The first branch that the store belongs to. */
export const branchOf = (branches: readonly { _id: string; settings?: { stores?: string[] } }[], store = '') =>
  branches.find(({ settings }) => settings?.stores?.includes(store))?._id

/** A variant is told by its product too: "S" of two products is one id. */
export const lineKey = ({ parentId, _id }: { parentId?: string; _id?: string }) =>
  [parentId, _id].filter(Boolean).join('-')
