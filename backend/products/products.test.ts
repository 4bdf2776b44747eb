/*
 * Checks the feeds that list and search products, as the owner and as a seller of the demo
 * company. They share one product with two variants in two stores. The tests run in order on the
 * same data: the second gives a variant a barcode, and the last takes rights from sellers for
 * good.
 */
import type { Me } from 'backend/platform/me'
import { openDemo } from 'backend/testing'
import { clean } from 'model/platform/schema'
import { ProductRecord } from 'model/products/products'
import { expect, test } from 'vitest'
import { Products } from './kinds'
import { productFeeds } from './products'

const { personOf, refuse } = await openDemo()
const root = personOf('demo')
const seller = personOf('seller')

/**
 * Only rows of the central store are active, so a sum over stores can show both states.
 */
const variant = (id: string, stock: Record<string, number>) => ({
  _id: id,
  name: id,
  options: [],
  stores: Object.entries(stock).map(([store, count]) => ({ store, count, active: store === 'centralStore' })),
})
const cup = clean(ProductRecord, {
  _id: 'cup',
  name: 'Zz fincan',
  multiVariant: true,
  variants: [variant('red', { centralStore: 2, ganjaStore: 3 }), variant('blue', { centralStore: 5 })],
})
root.transaction(() => root.insertMissing(Products, [cup]))

const offered = (me: Me, search: object, limit = 20) =>
  productFeeds.ModalTableProducts(me, search, limit).modal_table_products

test('as many products are offered as were asked for', () => {
  expect(offered(root, {}, 20)).toHaveLength(20)
  // Letter case does not matter, and the beginning of a word is enough.
  expect(offered(root, { name: 'zz F' }).map(({ _id }) => _id)).toEqual(['cup'])
})

test('a variant is found as it is written, and a barcode before a longer one', () => {
  const named = (typed: string) => productFeeds.productNamesOnly(root, typed).product_names.map(({ _id }) => _id)
  // A variant is typed as the product's name, a slash and its own name; what is found is the
  // product.
  expect(named('zz fincan/Blue')).toEqual(['cup'])
  const longer = clean(ProductRecord, { _id: 'longer', name: 'Aa', barcode: '77001' })
  const [red, ...others] = cup.variants!
  root.transaction(() => {
    root.insert(Products, longer)
    // By name "Aa" would come before "Zz fincan". The cup has to come first because its variant
    // has exactly the barcode that was typed, while the other one only begins with it.
    root.change(Products, 'cup', { variants: [{ ...red!, barcode: '7700' }, ...others] })
  })
  expect(named('7700')).toEqual(['cup', 'longer'])
})

test('the stock of a product is that of all its variants, store by store', () => {
  // The centre holds 2 of red and 5 of blue, Ganja 3 of red alone, 10 together. One active store
  // is enough for the product to be active.
  expect(offered(root, { name: 'zz fincan' })).toMatchObject([
    {
      count: 10,
      active: true,
      stores: [
        { store: 'centralStore', count: 7, active: true },
        { store: 'ganjaStore', count: 3, active: false },
      ],
    },
  ])
})

test('countries are named and sorted in the language of whoever reads', () => {
  const spoons = ['DE', 'AT', 'IT'].map(country =>
    clean(ProductRecord, { _id: country, name: `Yy qaşıq ${country}`, country }),
  )
  root.transaction(() => root.insertMissing(Products, spoons))
  const countriesOf = (me: Me) =>
    productFeeds.getProducts(me, 10, 0, { country: 1 }, { name: 'yy qaşıq' }).products.map(({ country }) => country)
  // By code Austria would come first for both readers. In Azerbaijani Germany begins with "Al" and
  // Austria with "Av", so the order turns round, which shows that the translated names are sorted.
  expect(countriesOf(root)).toEqual(['Austria', 'Germany', 'Italy'])
  expect(countriesOf(seller)).toEqual(['Almaniya', 'Avstriya', 'İtaliya'])
})

test('whoever may not see the stock finds none, and searches by none', () => {
  refuse('sellers', 'products', 'count', 'stores')
  // An error and not an empty list: even whether something matches would tell of the stock.
  for (const search of [{ countFrom: 1 }, { store: 'centralStore' }])
    expect(() => offered(seller, search)).toThrow('search.filterOutdated')
  // Fields of the search that were left empty arrive as NaN or '' and do not count as a search by
  // stock, so the product is still found.
  const [product] = offered(seller, { name: 'zz fincan', countFrom: Number.NaN, store: '' })
  expect(product).toMatchObject({ name: 'Zz fincan' })
  expect(product?.count).toBeUndefined()
  expect(product?.stores).toBeUndefined()
  // Prices of variants are seen, their stock is not.
  expect(JSON.stringify(product)).not.toContain('ganjaStore')
})
