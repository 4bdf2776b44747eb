import { getRandomNumber } from 'model/platform/ids'
import {
  Amount,
  anyText,
  CreatedAt,
  changesOf,
  Id,
  Ids,
  list,
  OptionalId,
  OwnId,
  optionalText,
  record,
  text,
  translations,
} from 'model/platform/schema'
import { CustomFields } from 'model/record/customFields'
import { z } from 'zod'

/** More are no product that anybody could look through. */
export const mostVariants = 1_000
/** Besides the main picture. */
export const maxGalleryImageLimit = 5

/** How much of a product lies in one store. */
export const StockRow = record({
  _id: OptionalId,
  store: Id,
  count: z.number().default(0),
  /** It is sold from there. */
  active: z.boolean().default(true),
})
export type StockRow = z.infer<typeof StockRow>

const Price = Amount.min(0).default(0)
const prices = {
  /** The tax is not in it. */
  price: Price,
  /** The tax of `tax_type` is in it. */
  sale_price: Price,
  buyPrice: Price,
  /** Nobody sells below it. */
  lowSalePrice: Price,
  tax_type: OptionalId,
  buyTaxType: OptionalId,
}

const Barcode = text({ max: 40 }).default(() => String(getRandomNumber(13)))

/** One of the ways to buy a product, such as "red/XL". */
export const ProductVariant = record({
  /** The ids of its option values, sorted and joined with "/". */
  _id: Id,
  name: text(),
  code: optionalText(),
  barcode: Barcode,
  ...prices,
  stores: list(StockRow).optional(),
  options: list(record({ _id: Id, value: Id })),
})
export type ProductVariant = z.infer<typeof ProductVariant>

export const ProductRecord = record({
  _id: OwnId,
  name: text({ max: 50 }),
  namei18n: translations({ max: 50 }).nullish(),
  code: optionalText(),
  description: optionalText({ max: 500 }),
  category: OptionalId,
  /** 0 is a service, 1 a product. */
  type: z.literal([0, 1]).default(1),
  barcode: Barcode,
  tagIds: Ids.default(() => []),
  ...prices,
  currency: OptionalId,
  buyCurrency: OptionalId,
  country: OptionalId,
  manufacturer: OptionalId,
  supplier: OptionalId,
  /** The main picture, one despite its name. */
  images: OptionalId,
  gallery: Ids.default(() => []),
  customFields: CustomFields,
  groupId: OptionalId,
  /** Its stock is counted, per store. */
  trackInventory: z.boolean().default(false),
  allowMinusInventory: z.boolean().default(true),
  /** Prices and stock stand in its variants. */
  multiVariant: z.boolean().default(false),
  stores: list(StockRow).optional(),
  /** What all stores have together. The back-end keeps it. */
  count: z.number().default(0),
  variants: list(ProductVariant, { max: mostVariants }).optional(),
  variantBarcodes: list(anyText(), { max: mostVariants }).optional(),
  /** The options that its variants differ in, with the values that occur. */
  variantOptions: list(record({ _id: Id, values: Ids })).optional(),
  userId: OptionalId,
  createdAt: CreatedAt,
})
export type ProductRecord = z.infer<typeof ProductRecord>

/** One change of the stock, with the prices of that moment. */
export const StockMovement = record({
  _id: OwnId,
  productId: Id,
  storeId: Id,
  variantId: OptionalId,
  /** What the variant was called then. */
  variantName: optionalText(),
  action: z.enum(['manual', 'sale', 'saleCancel', 'initial']),
  ...prices,
  count: record({ before: z.number(), after: z.number(), adjustment: z.number() }),
  userId: OptionalId,
  leadId: OptionalId,
  offerId: OptionalId,
  createdAt: CreatedAt,
})
export type StockMovement = z.infer<typeof StockMovement>

// What forms send

export const isEachOnce = (ids: readonly string[]) => new Set(ids).size === ids.length

/** What somebody changes about the goods in one store. */
export const StockEdit = record({
  store: Id,
  count: Amount.optional(),
  /** What stood there before he typed. Others sell meanwhile, so the difference is what he means. */
  seen: Amount.default(0),
  active: z.boolean().optional(),
})
export type StockEdit = z.infer<typeof StockEdit>

/** Left empty, the back-end makes one. */
const TypedBarcode = optionalText({ max: 40 })
/** Two that speak of one store would be booked as if neither knew of the other. */
const stockEdits = list(StockEdit)
  .refine(edits => isEachOnce(edits.map(({ store }) => store)))
  .optional()

/** A variant that is new, or what was changed of one. */
export const VariantEdit = changesOf(ProductVariant.omit({ name: true, stores: true })).extend({
  _id: Id,
  barcode: TypedBarcode,
  options: ProductVariant.shape.options.optional(),
  stores: stockEdits,
})
export type VariantEdit = z.infer<typeof VariantEdit>

const variantEdits = list(VariantEdit, { max: mostVariants })
  .refine(edits => isEachOnce(edits.map(({ _id }) => _id)))
  .optional()
/** The back-end writes these itself. */
const derived = { count: true, userId: true, variantBarcodes: true, variantOptions: true } as const

export const NewProductRecord = ProductRecord.omit(derived).extend({
  barcode: TypedBarcode,
  stores: stockEdits,
  variants: variantEdits,
})
export type NewProductRecord = z.infer<typeof NewProductRecord>

export const ProductEdit = changesOf(ProductRecord.omit({ ...derived, multiVariant: true })).extend({
  barcode: TypedBarcode,
  stores: stockEdits,
  variants: variantEdits,
  removedVariants: list(Id, { max: mostVariants }).optional(),
})
export type ProductEdit = z.infer<typeof ProductEdit>
