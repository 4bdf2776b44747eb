/*
 * Tests what offers do to the worth of deals and projects, which store their goods come from, and
 * who may see or change what in them. All tests share one demo backend, and many of them one open
 * deal. As the newest offer decides the worth of a deal, most tests remove theirs or use a deal of
 * their own. One offer is left in place on purpose, for the test after it.
 */
import { Stores } from 'backend/organisation/kinds'
import { Products } from 'backend/products/kinds'
import { Projects } from 'backend/projects/kinds'
import { Taxes } from 'backend/record/kinds'
import { PlanningPipelines } from 'backend/staged/kinds'
import { openDemo } from 'backend/testing'
import type { CallError } from 'live/CallError'
import type { OfferRow } from 'model/deals/offerMethods'
import type { OfferItem } from 'model/deals/offers'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import type { ProductNameRow } from 'model/products/productMethods'
import { expect, test, vi } from 'vitest'
import { Deals, Offers } from './kinds'

const { callAs, personOf, publishTo, refuse } = await openDemo()
const root = personOf('demo')
/**
 * It has no offer yet, so the first test sees a budget that comes from its own offers alone.
 */
const deal = root.find(Deals, { status: null }).find(({ _id }) => root.lookUp(Offers, 'lead', _id).length === 0)!
/**
 * More than 50 pieces leave enough for the tests that sell some of them.
 */
const [tea] = root.find(Products, ({ trackInventory, count = 0 }) => !!trackInventory && count > 50)
const AZN = deal.currency!

/**
 * The total is on purpose not 3 × 9.4 = 28.2: the tests expect 33.28, so the total of the line
 * counts and is not worked out again from count and price.
 */
const line = { _id: tea!._id, name: tea!.name, count: 3, price: 9.4, total: 33.28, currency: AZN }
const offer = (_id: string, changes: object = {}) => ({
  _id,
  name: '0001',
  lead: deal._id,
  currency: AZN,
  products: [line],
  ...changes,
})
const worth = () => root.get(Deals, deal._id)!.budget
/**
 * Gives undefined when the call succeeds, so a missing refusal fails the comparison.
 */
async function refusal(name: string, ...args: unknown[]) {
  try {
    await callAs('demo', name, ...args)
  } catch (error) {
    return (error as CallError).error
  }
}

test('the newest offer says what the deal is worth, and the last one that is deleted leaves that', async () => {
  await callAs('demo', 'add.offer', offer('first'))
  // The same form again, which must not make a second offer.
  await callAs('demo', 'add.offer', offer('first'))
  expect(worth()).toBe(33.28)
  // Somebody puts the clock of the machine right.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 300_000 })
  // The clock is five minutes behind here, so addOffer takes the time of the last offer plus one
  // millisecond. Without that, 'first' would still count as the newest and the worth would stay
  // 33.28.
  await callAs('demo', 'add.offer', offer('second', { products: [{ ...line, total: 100.1 }] }))
  vi.useRealTimers()
  expect(worth()).toBe(100.1)
  await callAs('demo', 'edit.offer', 'second', { products: [{ ...line, total: 50 }] })
  expect(worth()).toBe(50)
  // Places count from 0 with the newest first, so place 1 is the older offer.
  expect(publishTo('demo', 'leadOffers', deal._id, 1)).toMatchObject({ offers: [{ _id: 'first', total: 33.28 }] })
  await callAs('demo', 'delete.offer', 'second')
  expect(worth()).toBe(33.28)
  // No offer is left to follow, and the deal keeps the last amount instead of falling to nothing.
  await callAs('demo', 'delete.offer', 'first')
  expect(worth()).toBe(33.28)
})

test('nobody offers less than nothing, nor more than there is', async () => {
  // The amount is put on each of 500 lines, so 1e12 adds up to 5e14.
  const priced = (total: number) => offer('wrong', { products: Array(500).fill({ ...line, total }) })
  expect(await refusal('add.offer', priced(-1))).toMatchObject({ code: 'BAD_USER_INPUT' })
  expect(await refusal('add.offer', priced(1e12))).toMatchObject({ code: 'BAD_USER_INPUT' })
})

test('an offer is not over before it begins', async () => {
  // Months count from 0, so these are the first and the second of May.
  const [first, second] = [new Date(2026, 4, 1), new Date(2026, 4, 2)]
  const dated = (startDate: Date, validDate: Date) => offer('dated', { startDate, validDate })
  expect(await refusal('add.offer', dated(second, first))).toMatchObject({ code: 'BAD_USER_INPUT' })
  // An offer may begin and end at the same moment.
  await callAs('demo', 'add.offer', dated(first, first))
  // Only the start is sent, so the fault shows only once it is joined with the stored end. That
  // check belongs to edit.offer and has an error of its own.
  expect(await refusal('edit.offer', 'dated', { startDate: second })).toBe('offer.endsBeforeStart')
  await callAs('demo', 'edit.offer', 'dated', { startDate: second, validDate: second })
  await callAs('demo', 'delete.offer', 'dated')
})

test('the project of a deal is worth what the offer says, also when that changes later', async () => {
  // A copy of the deal without a project, since winning it is meant to open one.
  const sold = { ...deal, _id: 'sold', project_id: undefined }
  root.transaction(() => root.insert(Deals, sold))
  // A line with just a name and a total has no product behind it, so no stock is needed to win the
  // deal.
  const costing = (_id: string, total: number) => offer(_id, { lead: 'sold', products: [{ name: 'Advice', total }] })
  const stage = root.find(PlanningPipelines)[0]!.lines.find(({ archive }) => !archive)!._id
  const budget = () => root.get(Projects, 'work')!.budget
  await callAs('demo', 'add.offer', costing('early', 100))
  await callAs('demo', 'changeLeadStatusCompleted', 'sold', new Date(), { _id: 'work', line: stage })
  // The deal must be open again, or the next offer would be refused.
  await callAs('demo', 'changeLeadStatusBack', 'sold', true)
  await callAs('demo', 'add.offer', costing('later', 300))
  // The project exists already and still follows the newer offer, from 100 to 300.
  expect(budget()).toBe(300)

  await callAs('demo', 'startThisProject', 'work', '01.06.2026 - 28.06.2026')
  await callAs('demo', 'changeProjectStatusCompleted', 'work')
  // The deal is open, so its offer may change, but the project is completed and keeps its 300.
  await callAs('demo', 'edit.offer', 'later', { products: [{ name: 'Advice', total: 400 }] })
  expect(budget()).toBe(300)
  // Reopening the project makes up for the change it missed.
  await callAs('demo', 'changeProjectStatusBack', 'work', true)
  expect(budget()).toBe(400)
})

test('a line without a store, as people without a right to the stock send it, gets one that can sell it', async () => {
  // This offer is not deleted, because the next test starts from it.
  await callAs('demo', 'add.offer', offer('placed'))
  const { store, branch } = root.get(Offers, 'placed')!.products[0]!
  // The store was chosen by the server, since the line named none, and it must have goods.
  expect(tea!.stores!.find(row => row.store === store)!.count).toBeGreaterThan(0)
  expect(branch).toBeTruthy()
})

test('where the store of an older offer is gone, the goods come from another one when the deal is won', async () => {
  const placed = root.get(Offers, 'placed')!
  const [{ store }] = placed.products as [OfferItem]
  root.transaction(() => {
    root.insert(Deals, { ...deal, _id: 'older', project_id: undefined })
    // Inserted directly, because the line has to keep a store that does not exist, as older data
    // may.
    root.insert(Offers, { ...placed, _id: 'older', lead: 'older', products: [{ ...line, store: 'gone' }] })
  })
  await callAs('demo', 'changeLeadStatusCompleted', 'older', new Date())
  // Winning has looked for a place just as for a new line of this product, so it ends at the same
  // store as 'placed'.
  expect(root.get(Offers, 'older')!.products).toMatchObject([{ store }])
})

test('an offer goes on with the rate that its tax had', async () => {
  const [tax] = root.find(Taxes, ({ percent }) => percent > 0)
  const taxed = { ...line, tax_type: tax!._id }
  await callAs('demo', 'add.offer', offer('taxed', { products: [taxed] }))
  await callAs('demo', 'tax.edit', { name: tax!.name, percent: tax!.percent + 2 }, tax!._id)
  const [stored] = root.get(Offers, 'taxed')!.products
  // The stored line carries its rate and the other one has none, so only the second asks for the
  // tax of today. A tax of 10 would give [10, 12].
  await callAs('demo', 'edit.offer', 'taxed', { products: [{ ...stored, count: 4 }, taxed] })
  const rates = root.get(Offers, 'taxed')!.products.map(({ percent }) => percent)
  expect(rates).toEqual([tax!.percent, tax!.percent + 2])
  await callAs('demo', 'delete.offer', 'taxed')
})

// The store still exists, so it is not replaced like one that is gone; winning has to fail and
// name it instead.
test('nothing is offered from a store that is switched off; an older offer says which one that is', async () => {
  const sold = { ...deal, _id: 'stuck', project_id: undefined }
  root.transaction(() => root.insert(Deals, sold))
  await callAs('demo', 'add.offer', offer('stuck', { lead: 'stuck' }))
  const store = root.get(Stores, root.get(Offers, 'stuck')!.products[0]!.store!)!
  // The other settings are spread in, so that only the switch changes.
  const turn = (active: boolean) =>
    root.transaction(() => root.change(Stores, store._id, { settings: { ...store.settings, active } }))
  turn(false)
  const [row] = publishTo('demo', 'offeredStock', [tea!._id]).offered_stock as unknown as ProductNameRow[]
  // The store is still listed, marked as not active, which lets a form explain an older offer.
  expect(row!.stores!.find(row => row.store === store._id)).toMatchObject({ active: false })
  await callAs('demo', 'add.offer', offer('elsewhere', { lead: 'stuck' }))
  expect(root.get(Offers, 'elsewhere')!.products[0]!.store).not.toBe(store._id)
  // The newest offer holds, so this one has to go for the older one to be the one that is sold.
  await callAs('demo', 'delete.offer', 'elsewhere')
  expect(await refusal('changeLeadStatusCompleted', 'stuck', new Date())).toMatchObject({
    product: { name: `${tea!.name} (${store.name})` },
  })
  // The stores are shared with the tests below, which need this one again.
  turn(true)
})

test('prices in two currencies and closed deals are refused with the reason', async () => {
  // The offer itself is in the first currency, so the second line alone makes it fail.
  const mixed = [line, { ...line, _id: 'other', currency: 'anotherCurrency' }]
  expect(await refusal('add.offer', offer('mixed', { products: mixed }))).toBe('differentCurrencyProduct')
  const { _id } = root.find(Deals, { status: true })[0]!
  expect(await refusal('add.offer', offer('late', { lead: _id }))).toBe(TolvanErrorReasons.alreadyWon)
})

test('who comes second to a line of an offer is told what it is now; other lines stay as both want them', async () => {
  // No product has this id. Such a line is accepted, since only a product that exists but is
  // hidden from the person is refused.
  const nuts = { ...line, _id: 'nuts', name: 'Nuts' }
  await callAs('demo', 'add.offer', offer('shared', { products: [line, nuts] }))
  // All three edits start from this state, as if both people had opened the form before either
  // saved it.
  const seen = root.get(Offers, 'shared')!.products
  const edit = (user: string, index: number, count: number) =>
    callAs(
      user,
      'edit.offer',
      'shared',
      { products: seen.map((each, at) => (at === index ? { ...each, count } : each)) },
      seen,
    )
  await edit('demo', 0, 5)
  // The manager still sends 3 for the first line, but he has not touched it, so the 5 of his
  // colleague stays.
  await edit('manager', 1, 7)
  expect(root.get(Offers, 'shared')!.products).toMatchObject([{ count: 5 }, { count: 7 }])
  // Now he changes the first line from 3 to 9 while 5 is stored. Both have touched it, so he gets
  // the present lines instead of overwriting them.
  await expect(async () => edit('manager', 0, 9)).rejects.toMatchObject({
    error: { code: 'ERR_OFFER_CHANGED', lines: [{ count: 5 }, { count: 7 }] },
  })
  await callAs('demo', 'delete.offer', 'shared')
})

test('who adds a line while a colleague changes the currency learns of it, and nothing is mixed', async () => {
  await callAs('demo', 'add.offer', offer('priced', { products: [] }))
  const changes = [{ currency: 'usDollar' }, { products: [line] }]
  await callAs('demo', 'edit.offer', 'priced', changes[0]!, [])
  // The manager saw no lines and adds one in the old currency. No line clashes, yet the merged
  // offer would mix two currencies, so the error also names the new one.
  await expect(async () => callAs('manager', 'edit.offer', 'priced', changes[1]!, [])).rejects.toMatchObject({
    error: { code: 'ERR_OFFER_CHANGED', lines: [], currency: 'usDollar' },
  })
  await callAs('demo', 'delete.offer', 'priced')
})

test('what somebody may not see of an offer he neither gets nor changes', async () => {
  await callAs('demo', 'add.offer', offer('guarded', { note: 'Between us' }))
  refuse('managers', 'offers', 'note', 'store')
  // Place 0 is the newest offer, the one just added.
  const [seen] = publishTo('manager', 'leadOffers', deal._id, 0).offers as unknown as OfferRow[]
  expect(seen).not.toHaveProperty('note')
  // Only the store was refused, so the branch still comes with the line.
  expect(seen!.products![0]).toMatchObject({ name: tea!.name, branch: expect.any(String) })
  expect(seen!.products![0]).not.toHaveProperty('store')
  // The name is taken and the note dropped. The empty list is dropped too: who may not edit the
  // store cannot replace lines, or he would delete what he does not see.
  await callAs('manager', 'edit.offer', 'guarded', { name: '0002', note: 'Mine', products: [] })
  expect(root.get(Offers, 'guarded')).toMatchObject({ name: '0002', note: 'Between us', products: [{ count: 3 }] })
})

test('nobody offers a product that he does not see; what a colleague has put in stays', async () => {
  const secret = { ...tea!, _id: 'secret', name: 'Between us', barcode: 'secret', groupId: 'managers', userId: root.id }
  root.transaction(() => root.insert(Products, secret))
  // The seller is responsible for this deal, so it is the product and not the deal that stops him.
  const own = { ...deal, _id: 'own', responsibleUser: 'demoUserseller' }
  root.transaction(() => root.insert(Deals, own))
  const hidden = { products: [{ ...line, _id: 'secret' }], lead: 'own' }
  // Here callAs throws at once, so a plain function is enough.
  expect(() => callAs('seller', 'add.offer', offer('taken', hidden))).toThrow('No object found')
  await callAs('demo', 'add.offer', offer('taken', hidden))
  // The line is known from the stored offer, so the seller may change its count although he could
  // not have added it.
  await callAs('seller', 'edit.offer', 'taken', { products: [{ ...line, _id: 'secret', count: 2 }] })
  expect(root.get(Offers, 'taken')!.products).toMatchObject([{ _id: 'secret', count: 2 }])
})
