/*
 * Drives adding and editing of products through real transactions on one demo back-end, and reads
 * the outcome from the product and from its stock history. Each test uses product ids of its own,
 * since nothing is cleared in between. Refused rights last as well, which is why the tests that
 * take them from managers come at the end.
 */
import { expenseCategories } from 'backend/demo/finance'
import { Expenses } from 'backend/finance/kinds'
import { Currencies } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { ProductOptions } from 'backend/record/kinds'
import { openDemo } from 'backend/testing'
import { clean } from 'model/platform/schema'
import { NewProductRecord, type ProductEdit } from 'model/products/products'
import { ProductOptionRecord } from 'model/record/dictionaries'
import { expect, test } from 'vitest'
import { addProduct, editProduct, isBarcodeTaken } from './forms'
import { Products, StockMovements } from './kinds'
import { changeStock } from './stock'

const { callAs, personOf, refuse } = await openDemo()
const root = personOf('demo')
const manager = personOf('manager')
const seller = personOf('seller')

const value = (_id: string) => ({ _id, i18n: { az: _id.toUpperCase() } })
/**
 * Variants can only be named from options that are stored, so this one has to be there before a
 * test adds sizes.
 */
const cut = clean(ProductOptionRecord, { _id: 'cut', name: { i18n: { az: 'Ölçü' } }, values: ['s', 'm'].map(value) })
root.transaction(() => root.insertMissing(ProductOptions, [cut]))

const add = (form: object, me: Me = root) =>
  me.transaction(() => addProduct(me, clean(NewProductRecord, { name: 'Fincan', ...form })))
const edit = (id: string, changes: ProductEdit, me: Me = root) => me.transaction(() => editProduct(me, id, changes))
/**
 * Read from the table as the owner, so a test sees the stored state whatever its acting person may
 * see.
 */
const product = (id: string) => root.table(Products).get(id)!
const history = (id: string) => root.entries(StockMovements).lookUp(id)

/**
 * "seen" is the count that the form showed when it was opened; the difference to "count" is what
 * gets booked.
 */
const central = (count: number, seen = 0) => [{ store: 'centralStore', count, seen }]
/**
 * Price and stock grow with the position: "s" costs 5 and has 0, "m" costs 6 and has 1.
 */
const sizes = (...names: string[]) =>
  names.map((name, index) => ({
    _id: name,
    options: [{ _id: 'cut', value: name }],
    price: 5 + index,
    stores: central(index),
  }))

test('a form that comes twice makes one product with its stock, and brings what was corrected meanwhile', () => {
  const form = { _id: 'cup', trackInventory: true, stores: central(5) }
  add(form)
  const { barcode } = product('cup')
  add({ ...form, code: 'F-1' })
  expect(product('cup')).toMatchObject({ count: 5, code: 'F-1', barcode, userId: root.id })
  // The first stock is corrected from 5 to 7, so 2 more are booked. The second form in between
  // asked for the 5 that were there and left no movement.
  add({ ...form, stores: central(7) })
  expect(history('cup').map(({ action, count }) => [action, count.after])).toEqual([
    ['initial', 5],
    ['initial', 7],
  ])
})

test('what was sold before a new product comes again stays sold', () => {
  const form = { _id: 'jug', trackInventory: true, stores: central(10) }
  add(form)
  const change = { productId: 'jug', storeId: 'centralStore', by: -4 }
  root.transaction(() => changeStock(root, [change], { action: 'sale' }))
  // The form wants 10 and its first booking brought 10, so nothing is added and the 6 left after
  // the sale remain.
  add(form)
  expect(product('jug').count).toBe(6)
})

test('a product with many variants is not written anew for each count, which would hold everybody up', () => {
  const values = Array.from({ length: 50 }, (_, index) => value(`v${index}`))
  root.transaction(() => root.insertMissing(ProductOptions, [{ ...cut, _id: 'shade', values }]))
  const options = (_id: string) => [{ _id: 'shade', value: _id }]
  const variants = values.map(({ _id }) => ({ _id, options: options(_id), stores: central(2) }))
  const { version } = root.table(Products)
  add({ _id: 'paint', multiVariant: true, trackInventory: true, variants })
  expect(product('paint').count).toBe(100)
  // Fifty variants with 2 each are booked, yet the table's version may rise by fewer than ten: the
  // writes must not grow with the number of variants.
  expect(root.table(Products).version - version).toBeLessThan(10)
})

test('two people change a product: the name stays, and what one sold comes off what the other counted', () => {
  add({ _id: 'pot', name: 'Çaydan', description: 'Mis', stores: central(10), allowMinusInventory: false })
  // From 10 seen to 8 books -2. The manager also saw 10 and counted 15, which books +5 on the 8
  // and gives 13.
  edit('pot', { stores: central(8, 10) })
  edit('pot', { name: 'Mis çaydan', description: undefined }, manager)
  edit('pot', { stores: central(15, 10) }, manager)
  expect(product('pot')).toMatchObject({ name: 'Mis çaydan', count: 13, userId: root.id })
  expect(product('pot').description).toBeUndefined()
  // Twenty seen and none left would take 20 off, but only 13 are there and this product may not go
  // below zero, so 13 are taken.
  edit('pot', { stores: central(0, 20) })
  expect(history('pot').map(({ count }) => count.after)).toEqual([10, 8, 13, 0])
})

test('variants bring prices and stock of their own, and a variant that goes empties its stores', () => {
  add({ _id: 'shirt', multiVariant: true, trackInventory: true, variants: sizes('s', 'm') })
  // The price and count of the product come from its variants: the 5 of "s", and 0 + 1 pieces.
  expect(product('shirt')).toMatchObject({ price: 5, count: 1, variantOptions: [{ _id: 'cut', values: ['s', 'm'] }] })
  expect(product('shirt').variants).toMatchObject([{ name: 'S' }, { name: 'M', stores: [{ count: 1 }] }])
  // A store named for the whole product opens an empty row in its variants; the price goes to "s"
  // alone.
  edit('shirt', { stores: [{ store: 'ganjaStore', seen: 0 }], variants: [{ _id: 's', price: 9 }] })
  edit('shirt', { removedVariants: ['m'] })
  expect(product('shirt')).toMatchObject({ price: 9, count: 0, variantOptions: [{ values: ['s'] }] })
  expect(product('shirt').variants?.[0]?.stores).toMatchObject([{ store: 'centralStore' }, { store: 'ganjaStore' }])
  // "S" never held anything and so has no history. "M" shows its 1 piece coming and, on removal,
  // going.
  expect(history('shirt').map(({ variantName, count }) => [variantName, count.after])).toEqual([
    ['M', 1],
    ['M', 0],
  ])
  // A product with variants has to keep at least one.
  expect(() => edit('shirt', { removedVariants: ['s'] })).toThrow()
})

test('a store or a variant that is named twice is refused, so that no count falls below nothing', async () => {
  add({ _id: 'tray', trackInventory: true, allowMinusInventory: false, stores: central(7) })
  // Both rows would be measured against the same 7 and take 7 off each, which would leave -7.
  const twice = [...central(0, 7), ...central(0, 7)]
  const sent = { product_id: 'tray', data: { stores: twice } }
  expect(() => callAs('demo', 'editProduct', sent)).toThrow('stores')
  expect(product('tray').count).toBe(7)
  const [small] = sizes('s')
  // The ids differ but the options are the same. A variant's id is made from its options, so both
  // would end up as one.
  expect(() => add({ _id: 'sock', multiVariant: true, variants: [small, { ...small, _id: 'other' }] })).toThrow()
})

test('no two products have one barcode, whoever may see them', () => {
  add({ _id: 'secret', barcode: '111', groupId: 'managers' })
  add({ _id: 'coat', multiVariant: true, variants: [{ ...sizes('s')[0], barcode: '222' }] })
  // The seller cannot open the product, and still has to learn that its barcode is in use.
  expect(seller.get(Products, 'secret')).toBeUndefined()
  expect(['111', '222', '333'].map(barcode => isBarcodeTaken(seller, barcode))).toEqual([true, true, false])
  for (const barcode of ['111', '222'])
    expect(() => add({ barcode })).toThrow(expect.objectContaining({ error: expect.objectContaining({ barcode }) }))
  // The barcode belongs to a variant of the very same product, which the search among other
  // products leaves out; the comparison within the product catches it.
  expect(() => edit('coat', { barcode: '222' })).toThrow()
  // An emptied barcode asks for a new one of 13 digits.
  edit('coat', { barcode: '' })
  expect(product('coat').barcode).toMatch(/^\d{13}$/)
})

test('what somebody may not see of variants and stock is not changed by him', () => {
  refuse('managers', 'products', 'price', 'stores')
  add({ _id: 'hat', multiVariant: true, variants: sizes('s') })
  // Price and stores are dropped without an error, while the code sent along with them is stored.
  edit('hat', { variants: [{ _id: 's', price: 1, code: 'H', stores: central(99) }] }, manager)
  expect(product('hat')).toMatchObject({ count: 0, variants: [{ code: 'H', price: 5 }] })
})

test('the purchase of a new product is booked with it, once, or neither is there', () => {
  const dollar = root.table(Currencies).find({ name: 'USD' })[0]!
  const form = {
    _id: 'kettle',
    name: 'Çaydan',
    buyPrice: 10,
    buyTaxType: 'vat',
    buyCurrency: dollar._id,
    trackInventory: true,
  }
  const purchase = { _id: 'kettles', category: expenseCategories[0]!._id, date: new Date() }
  const buy = (category: string, me: Me = root) =>
    me.transaction(() =>
      addProduct(me, clean(NewProductRecord, { ...form, stores: central(3) }), { ...purchase, category }),
    )
  // The expense fails on its unknown category after the product was stored, so the transaction has
  // to take the product back too.
  expect(() => buy('gone')).toThrow()
  expect(root.get(Products, 'kettle')).toBeUndefined()
  buy(purchase.category)
  buy(purchase.category)
  // 3 pieces at 10 make 30, and with 18 percent tax 35.4. Buying twice under one id leaves one
  // expense.
  expect(root.table(Expenses).find({ product: 'kettle' })).toMatchObject([
    { name: 'Çaydan', amount: 35.4, currency: dollar._id, product: 'kettle' },
  ])
  refuse('managers', 'expenses', 'add')
  // The product alone would be allowed; the missing right to expenses stops both.
  expect(() => buy(purchase.category, manager)).toThrow()
})
