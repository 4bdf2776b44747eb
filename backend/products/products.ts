import { feeds } from 'backend/platform/answers'
import { Products } from 'backend/platform/kinds'
import { searchTest } from 'backend/record/search'
import { isHidden, visiblePart } from 'model/accounts/rights'
import { partOf } from 'model/platform/schema'
import { OfferedProduct, productPublications } from 'model/products/productMethods'
import { stockByStore, totalOf } from './stock'

export const productFeeds = feeds(productPublications, {
  ModalTableProducts(me, search, limit) {
    const query = { sort: { name: 1 }, only: searchTest(me.needs('products', 'show'), 'product', search) } as const
    const { rights } = me
    return {
      modal_table_products: me.page(Products, query, 0, limit).map(product => {
        const stores = stockByStore(product)
        return partOf(OfferedProduct, {
          ...visiblePart(rights, 'products', { ...product, stores }),
          count: isHidden(rights, 'products', 'count') ? undefined : totalOf(stores),
          active: stores.length === 0 || stores.some(({ active }) => active),
        })
      }),
    }
  },
})
