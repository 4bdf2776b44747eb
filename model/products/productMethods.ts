import { publication } from 'model/platform/contract'
import { searchOf } from 'model/record/criteria'
import { ProductNameRow } from 'model/record/pickerMethods'
import { z } from 'zod'

/** A product as one chooses it for an offer: all that a line takes over, and whether there is any. */
export const OfferedProduct = ProductNameRow.extend({
  /** In all stores; `stores` has each of them, variants taken together. */
  count: z.number().optional(),
  /** It is sold from a store, or needs none. */
  active: z.boolean(),
})
export type OfferedProduct = z.infer<typeof OfferedProduct>

export const productPublications = {
  /** As many as asked for: a full batch means that there may be more. */
  ModalTableProducts: publication([searchOf('product'), z.number().int().min(1).max(5000)], {
    modal_table_products: OfferedProduct,
  }),
}
