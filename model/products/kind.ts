/*
 * Gathers the facts about products in one constant: rights, paths, table columns and search
 * criteria. `satisfies` checks it against `KindFacts` while `as const` keeps the literal types.
 * The `right` names in the criteria, such as `author` and `count`, are spelled as in
 * `rights.fields`, so a renamed right has to change in both. The field keys at the end are a list
 * of their own, which `productKind` does not refer to.
 */
import type { ColumnRow } from 'model/record/columnRows'
import { exported, type FieldKey } from 'model/record/fieldKeys'
import type { KindFacts } from 'model/record/kindFacts'
import { productCriteria } from './criteria'

/**
 * `order` is not the index: 3 and 10 are left out, so `price` has order 9 but stands at index 7.
 * `sortBy` mostly repeats the field, yet `stores` is sorted by `count`, while `variantsCount` and
 * `groupId` have none.
 */
const productColumns: ColumnRow[] = [
  { order: 1, field: 'name', title: 'product.mehsulunAdi', sortBy: 'name' },
  { order: 2, field: 'description', title: 'product.tesvir', sortBy: 'description' },
  { order: 4, field: 'type', title: 'product.group', sortBy: 'type' },
  { order: 5, field: 'category', title: 'product.category', sortBy: 'category' },
  { order: 6, field: 'barcode', title: 'product.barcode', sortBy: 'barcode' },
  { order: 7, field: 'variantsCount', title: 'variants' },
  { order: 8, field: 'tagIds', title: 'contact.tagIds', sortBy: 'tagIds' },
  { order: 9, field: 'price', title: 'product.qiymet', sortBy: 'price' },
  { order: 11, field: 'sale_price', title: 'product.satis_qiymeti', sortBy: 'sale_price' },
  { order: 12, field: 'lowSalePrice', title: 'lowSalePrice', sortBy: 'lowSalePrice' },
  { order: 13, field: 'currency', title: 'product.currency', sortBy: 'currency' },
  { order: 14, field: 'groupId', title: 'contact.groupId', width: 252 },
  { order: 15, field: 'createdAt', title: 'contact.createdAt', sortBy: 'createdAt' },
  { order: 16, field: 'stores', title: '_store', sortBy: 'count' },
  { order: 17, field: 'country', title: 'product_country', sortBy: 'country' },
  { order: 18, field: 'manufacturer', title: 'manufacturer', sortBy: 'manufacturer' },
  { order: 19, field: 'supplier', title: 'supplier', sortBy: 'supplier' },
  { order: 20, field: 'images', title: 'product.mehsulun_seklin', sortBy: 'images' },
]

/** What both sides know of a product or a service. */
export const productKind = {
  module: 'products',
  rights: {
    type: 'product',
    actions: 'show add edit delete export',
    fields: `description category type barcode tagIds currency price sale_price gallery createdAt groupId author
      count tax_type stores lowSalePrice country manufacturer supplier typeOfSize`,
  },
  nameField: 'name',
  path: '/product/',
  listPath: '/products',
  addPath: '/productadd',
  table: 'product',
  settings: 'productTable',
  columns: productColumns,
  criteria: productCriteria,
  customFields: 'product',
  filterType: undefined,
} as const satisfies KindFacts

/**
 * Not derived from the columns, so a new field has to be added to each list by hand. `is_active`,
 * `count`, `tax_type`, `userId` and `code` stand here without a column; `variantsCount` and
 * `images` are columns without an entry here. Text keys can differ too: `manufacturer` is
 * "product_manufacturer" here and "manufacturer" above.
 */
export const productFieldKeys: FieldKey[] = [
  exported('name', 'product.mehsulunAdi'),
  exported('description', 'product.tesvir'),
  exported('is_active', 'product.status'),
  exported('type', 'product.group'),
  exported('count', 'product.count'),
  exported('category', 'product.category'),
  exported('groupId', 'contact.groupId'),
  exported('barcode', 'product.barcode'),
  exported('price', 'product.qiymet'),
  exported('sale_price', 'product.satis_qiymeti'),
  exported('lowSalePrice', 'lowSalePrice'),
  exported('currency', 'product.currency'),
  exported('tax_type', 'product.vergi_novu'),
  exported('tagIds', 'contact.tagIds'),
  exported('createdAt', 'contact.createdAt'),
  exported('userId', 'contact.author'),
  exported('code', 'productCode'),
  exported('country', 'product_country'),
  exported('manufacturer', 'product_manufacturer'),
  exported('supplier', 'supplier'),
  exported('stores', 'store'),
]
