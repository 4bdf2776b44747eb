import { publication } from 'model/platform/contract'
import { Id } from 'model/platform/schema'
import { searchOf } from 'model/record/criteria'
import { isNameOf, nameOnly, Typed } from 'model/record/pickers'
import { z } from 'zod'
import { ProductRecord } from './products'

/** All that a line of an offer takes over from the product. */
export const ProductNameRow = ProductRecord.pick({
  ...nameOnly,
  name: true,
  barcode: true,
  type: true,
  price: true,
  sale_price: true,
  lowSalePrice: true,
  currency: true,
  tax_type: true,
  trackInventory: true,
  allowMinusInventory: true,
  multiVariant: true,
  stores: true,
  variants: true,
})
  .partial()
  .extend({ _id: Id, name: z.string() })
export type ProductNameRow = z.infer<typeof ProductNameRow>

/** A product as one chooses it for an offer: all that a line takes over, and whether there is any. */
export const OfferedProduct = ProductNameRow.extend({
  /** In all stores; `stores` has each of them, variants taken together. */
  count: z.number().optional(),
  /** It is sold from a store, or needs none. */
  active: z.boolean(),
})
export type OfferedProduct = z.infer<typeof OfferedProduct>

export const productMethods = { checkProductIdandName: isNameOf }

export const productPublications = {
  /** The products that a typed text may mean, by name or barcode. */
  productNamesOnly: publication([Typed], { product_names: ProductNameRow }),
  /** As many as asked for: a full batch means that there may be more. */
  ModalTableProducts: publication([searchOf('product'), z.number().int().min(1).max(5000)], {
    modal_table_products: OfferedProduct,
  }),
}
