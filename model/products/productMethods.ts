import { ExpenseRecord } from 'model/finance/finance'
import { done, method, publication } from 'model/platform/contract'
import { Id, Ids, optionalText, record, text } from 'model/platform/schema'
import { searchOf } from 'model/record/criteria'
import { exportOf } from 'model/record/exports'
import { pageArgs, rowNames } from 'model/record/lists'
import { isNameOf, nameOnly, Typed } from 'model/record/pickers'
import { z } from 'zod'
import { NewProductRecord, ProductEdit, ProductRecord, StockMovement } from './products'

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
  /** What all stores have; `stores` has each of them, variants taken together. */
  count: z.number().optional(),
  /** It is sold from a store, or needs none. */
  active: z.boolean(),
})
export type OfferedProduct = z.infer<typeof OfferedProduct>

/** A product as the list shows it, with names in place of ids. Prices are the lowest of its variants. */
export const ProductRow = ProductRecord.pick({
  name: true,
  description: true,
  type: true,
  code: true,
  barcode: true,
  price: true,
  sale_price: true,
  lowSalePrice: true,
  multiVariant: true,
  images: true,
  count: true,
  createdAt: true,
})
  .partial()
  .extend({
    _id: Id,
    ...rowNames,
    category: z.string().optional(),
    currency: z.string().optional(),
    buyCurrency: z.string().optional(),
    country: z.string().optional(),
    manufacturer: z.string().optional(),
    supplier: z.string().optional(),
    tax_type: z.string().optional(),
    variantsCount: z.number(),
    /** A store each, with what lies there; services have no count. */
    stores: z.array(record({ name: z.string(), count: z.number().optional() })).optional(),
  })
export type ProductRow = z.infer<typeof ProductRow>

/** A product whose card is open. Fields that the person may not see are missing. */
export const OpenProduct = ProductRecord.partial().extend({ _id: Id, name: z.string() })
export type OpenProduct = z.infer<typeof OpenProduct>

/** A line of the stock history, with names that the person may see. */
export const MovementRow = StockMovement.pick({
  _id: true,
  action: true,
  count: true,
  createdAt: true,
  variantName: true,
}).extend({
  productName: z.string(),
  storeId: Id,
  storeName: optionalText(),
  /** The deal that sold it, for who may see that. */
  deal: record({ _id: Id, name: z.string() }).optional(),
})
export type MovementRow = z.infer<typeof MovementRow>

/** What somebody says of a purchase. Name, amount and currency follow from the product. */
export const NewPurchase = ExpenseRecord.pick({
  _id: true,
  category: true,
  date: true,
  description: true,
  image: true,
  merchant: true,
  report: true,
  responsibleUser: true,
})
export type NewPurchase = z.infer<typeof NewPurchase>

export const productMethods = {
  checkProductIdandName: isNameOf,
  /** A product with the same id is the same form sent again. With it goes what its first stock has cost. */
  addProduct: method([NewProductRecord, NewPurchase.optional()], done),
  /** Of lists that others may change meanwhile goes what the person saw of them. */
  editProduct: method(
    [record({ product_id: Id, data: ProductEdit, seen: ProductRecord.pick({ tagIds: true }).partial().optional() })],
    done,
  ),
  /** Whether another product has the barcode, despite its name. */
  checkBarcodeUnique: method([Id.nullish(), text({ max: 40 })], z.boolean()),
  'product.delete': method([Id], done),
  /** Pictures that a form gave up. Those that a product took meanwhile stay. */
  'product.remove.gallery': method([Ids], z.void()),
  /** The picture and the product that shows it. */
  'product.remove.profileImage': method([Id, Id], done),
  'product.remove.galleryImage': method([Id, Id], done),
  getSearchProductCount: method([searchOf('product').optional()], z.number()),
  prepareExportDataProduct: exportOf('product'),
}

export const productPublications = {
  getProducts: publication(pageArgs('product'), { products: ProductRow }),
  thisProduct: publication([Id], { this_product: OpenProduct }),
  /** A page, counted from 1, of so many movements; one more tells that there is another page. */
  productHistory: publication([z.number().int().min(1), z.number().int().min(1).max(100), Id], {
    productHistory: MovementRow,
  }),
  /** The products that a typed text may mean, by name or barcode. */
  productNamesOnly: publication([Typed], { product_names: ProductNameRow }),
  /** What is there now of products that stand in an offer. */
  offeredStock: publication([Ids], { offered_stock: ProductNameRow }),
  /** Brings as many as asked for: a full batch means that there may be more. */
  ModalTableProducts: publication([searchOf('product'), z.number().int().min(1).max(5000)], {
    modal_table_products: OfferedProduct,
  }),
}
