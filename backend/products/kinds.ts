/*
 * Names where products and their stock movements are kept.
 */
import type { EntryKind } from 'backend/platform/entries'
import { kind } from 'backend/platform/kinds'
import type { ProductRecord, StockMovement } from 'model/products/products'

export const Products = kind<ProductRecord>('products', { guarded: true })
/** Every change of a product's stock. */
export const StockMovements: EntryKind<StockMovement> = {
  name: 'productHistory',
  // One movement is found by its product as well as by its lead.
  keysOf: ({ productId, leadId }) => [productId, leadId],
}
