import { answers, feeds } from 'backend/platform/answers'
import { Products } from 'backend/platform/kinds'
import { isNameOf, suggestions } from 'backend/record/pickers'
import { searchTest } from 'backend/record/search'
import { isHidden, visiblePart } from 'model/accounts/rights'
import { partOf } from 'model/platform/schema'
import { OfferedProduct, ProductNameRow, productMethods, productPublications } from 'model/products/productMethods'
import { stockByStore, totalOf } from 'model/products/stock'

export const productAnswers = answers(productMethods, {
  checkProductIdandName: (me, id, name) => isNameOf(me, 'product', id, name),
})

export const productFeeds = feeds(productPublications, {
  productNamesOnly: (me, typed) => ({
    product_names: suggestions(me, 'product', typed, {
      codes: ({ barcode, variants = [] }) =>
        isHidden(me.rights, 'products', 'barcode') ? [] : [barcode, ...variants.map(variant => variant.barcode)],
    }).map(product => partOf(ProductNameRow, visiblePart(me.rights, 'products', product))),
  }),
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
