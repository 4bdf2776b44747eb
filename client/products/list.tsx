/*
 * Tells the shared list how to load, show, search and export products. `productList` is plain data
 * with small functions that turn one row into cells, or into a single line of text on a phone.
 */
import { useSubscription } from 'client/platform/connection'
import { centsText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { fileLink } from 'client/platform/uploads'
import { textCell } from 'client/record/list/cells'
import type { ListSpec } from 'client/record/list/listSpec'
import { displayTableDateTime } from 'model/platform/dates'
import { productFieldKeys } from 'model/products/kind'
import type { ProductRow } from 'model/products/productMethods'
import styles from './list.module.css'
import { productSearch } from './search'

/** What a product costs, or its cheapest variant. */
function priceOf({ multiVariant }: ProductRow, price: number | undefined) {
  // Only a missing price is left empty; a price of 0 is still written out.
  if (price === undefined) return ''
  const amount = centsText(price)
  return multiVariant ? t('fromPrice', { price: amount }) : amount
}

/**
 * Gives one text such as "Central (count: 3), North", where North came without a count.
 */
const stockText = ({ stores = [] }: ProductRow) =>
  stores.map(({ name, count }) => (count === undefined ? name : `${name} (${t('_count')}: ${count})`)).join(', ')

/** The list of products and services. */
export const productList: ListSpec<ProductRow> = {
  kind: 'product',
  search: productSearch,
  title: 'product.product_and_service',
  noneYet: 'product.noneYet',
  // The list decides on the page, and its arguments go on to the subscription unchanged.
  useRows: (...page) => useSubscription('getProducts', ...page),
  countMethod: 'getSearchProductCount',
  opensRows: true,
  cells: {
    // Compared with undefined because 0 is a real type, the service.
    type: ({ type }) => type !== undefined && textCell(t(type === 0 ? 'product.service' : 'product.item')),
    price: row => textCell(priceOf(row, row.price)),
    sale_price: row => textCell(priceOf(row, row.sale_price)),
    lowSalePrice: row => textCell(priceOf(row, row.lowSalePrice)),
    createdAt: ({ createdAt }) => textCell(displayTableDateTime(createdAt)),
    stores: row => textCell(stockText(row)),
    images: ({ images, name }) =>
      images && (
        <img
          className={`product-list-page-image ${styles.picture}`}
          src={fileLink({ _id: images, collection: 'product_images' }, 'thumbnail100')}
          alt={name}
          loading="lazy"
        />
      ),
  },
  amounts: ['price', 'sale_price', 'lowSalePrice'],
  fields: productFieldKeys,
  exportMethod: 'prepareExportDataProduct',
  // Price and currency come first, then the category after a dot. Without a price the currency
  // goes too, and empty parts leave no dot behind.
  phoneItem(row) {
    const price = priceOf(row, row.sale_price)
    return {
      about: [price && [price, row.currency].filter(Boolean).join(' '), row.category].filter(Boolean).join(' · '),
    }
  },
}
