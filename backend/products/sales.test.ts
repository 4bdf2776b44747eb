/*
 * Plays 1500 random steps of selling, reopening, recounting and deleting on one demo backend and
 * checks the stock after each of them. A step draws a call from doings; a refusal is a normal
 * outcome. Three rules must hold throughout: a count is the sum of its movements, it stays at 0 or
 * above unless the product may go below, and a deal with an offer in force has that offer's total
 * as its budget.
 */
import { Deals, Offers } from 'backend/deals/kinds'
import { chanceOf } from 'backend/demo/chance'
import { ContactSources, FailReasons } from 'backend/record/kinds'
import { openDemo } from 'backend/testing'
import { CallError } from 'live/CallError'
import { offerInForce } from 'model/deals/offers'
import type { StockMovement } from 'model/products/products'
import { expect, test } from 'vitest'
import { Products, StockMovements } from './kinds'

const { callAs, personOf } = await openDemo()
const root = personOf('demo')
const currency = root.tenant.currency!
const [source, reason] = [root.find(ContactSources)[0]!._id, root.find(FailReasons)[0]!._id]
const { between, happens, oneOf } = chanceOf('sales')

const stores = ['centralStore', 'ganjaStore']
const price = { price: 1, sale_price: 1 }
const shades = ['clear', 'golden'].map(value => ({ ...price, _id: value, options: [{ _id: 'colour', value }] }))
const deals = ['a', 'b', 'c', 'd']
/**
 * So few ids make the steps meet: the same product is sold by several deals, recounted and deleted
 * in between.
 */
const products = ['plain', 'owed', 'shaded']

const stock = () => ({ store: oneOf(stores), count: between(0, 12) })
/**
 * The id decides the shape: "shaded" has its stock in the variants, the others in the product
 * itself. A row is made for one of the two stores, so a sale from the other can be refused.
 */
const newProduct = (_id: string) => {
  const facts = {
    trackInventory: true,
    allowMinusInventory: _id === 'owed',
    groupId: 'none',
    tagIds: [],
    customFields: {},
  }
  const goods =
    _id === 'shaded' ? { variants: shades.map(each => ({ ...each, stores: [stock()] })) } : { stores: [stock()] }
  return { _id, name: _id, ...price, ...facts, multiVariant: _id === 'shaded', ...goods }
}
const newDeal = (_id: string) => ({
  _id,
  leadname: _id,
  line: 'meeting',
  currency,
  contactSource: source,
  date: null,
  customFields: {},
  status: happens(30) ? true : null,
})
const lines = () =>
  Array.from({ length: between(1, 3) }, () => {
    const id = oneOf(products)
    // A variant is sold under its own id with the product as parentId.
    const item = id === 'shaded' ? { _id: oneOf(shades)._id, parentId: id } : { _id: id }
    return { ...item, count: oneOf([1, 1.5, 4]), total: between(0, 50), store: oneOf(stores) }
  })
/**
 * Ids such as "a2" come up again and again, so an edit or a deletion, which uses nothing but the
 * id of a fresh offer, can hit one that was added earlier.
 */
const newOffer = (lead = oneOf(deals)) => ({
  _id: `${lead}${between(1, 3)}`,
  lead,
  name: '0001',
  currency,
  products: lines(),
})
function recount(id = oneOf(products)) {
  const edit = { store: oneOf(stores), count: between(0, 12) }
  if (id !== 'shaded') return { stores: [edit] }
  const shade = oneOf(shades)
  // Removing a variant while a deal holds some of it leaves the goods no row to come back to.
  return happens(30) ? { removedVariants: [shade._id] } : { variants: [{ ...shade, stores: [edit] }] }
}

/**
 * These are functions, so that the arguments are drawn anew at each step. Winning and reopening
 * stand twice to come up more often.
 */
const doings: (() => [name: string, ...args: unknown[]])[] = [
  () => ['addProduct', newProduct(oneOf(products))],
  () => ['editProduct', { product_id: oneOf(products), data: recount() }],
  () => ['addLead', newDeal(oneOf(deals))],
  () => ['changeLeadStatusCompleted', oneOf(deals), new Date()],
  () => ['changeLeadStatusCompleted', oneOf(deals), new Date()],
  () => ['changeLeadStatusFailed', oneOf(deals), reason, ''],
  () => ['changeLeadStatusBack', oneOf(deals), happens(70)],
  () => ['changeLeadStatusBack', oneOf(deals), happens(70)],
  () => ['add.offer', newOffer()],
  () => ['edit.offer', newOffer()._id, { products: lines() }],
  () => ['delete.offer', newOffer()._id],
  () => (happens(20) ? ['removeLead', oneOf(deals)] : ['add.offer', newOffer()]),
  () => (happens(10) ? ['product.delete', oneOf(products)] : ['add.offer', newOffer()]),
]

/** What the movements of each place come to. */
function sumsOf(movements: StockMovement[]) {
  const sums: Record<string, number> = {}
  for (const { productId, variantId = '', storeId, count } of movements) {
    // Goods without a variant leave the middle empty, as in "plain,,centralStore". The test builds
    // the same key.
    const place = [productId, variantId, storeId].join()
    sums[place] = (sums[place] ?? 0) + count.adjustment
  }
  return sums
}

test('in whatever order people sell, reopen, count and delete, a count is the sum of its movements', async () => {
  let done = 0
  for (let step = 0; step < 1500; step++) {
    const [name, ...args] = oneOf(doings)()
    try {
      await callAs(oneOf(['demo', 'manager']), name, ...args)
      done++
    } catch (error) {
      // Refusals are part of the play; any other error ends the test.
      if (!(error instanceof CallError)) throw error
    }
    const what = `step ${step}: ${name} ${JSON.stringify(args)}`
    // Runs after refused calls too, since these must not leave half of their bookings behind.
    for (const id of products) {
      const product = root.get(Products, id)
      const sums = sumsOf(root.entries(StockMovements).lookUp(id))
      // A product without variants is treated as one variant with an empty id. A deleted product
      // has no stores, so nothing is compared.
      for (const { _id = '', stores } of product?.variants ?? [{ stores: product?.stores }])
        for (const { store, count } of stores ?? []) {
          expect(count, what).toBeCloseTo(sums[[id, _id, store].join()] ?? 0)
          if (!product!.allowMinusInventory) expect(count, what).toBeGreaterThanOrEqual(0)
        }
    }
    for (const id of deals) {
      const deal = root.get(Deals, id)
      const offer = offerInForce(root.lookUp(Offers, 'lead', id))
      if (deal && offer) expect(deal.budget, what).toBe(offer.total)
    }
  }
  // With nearly all steps refused, the checks above would prove little.
  expect(done).toBeGreaterThan(500)
})
