/*
 * Checks how newLine picks a store or refuses, when isShort reports a lack, and when withTotal
 * replaces a total. The cases start from one product, `tea`, and override only what they test.
 * Taxes is shared state: the last test puts a rate into it halfway through, so the order of its
 * steps matters.
 */
import { Taxes } from 'client/platform/collections'
import type { Offerable } from 'model/products/offerable'
import { expect, test } from 'vitest'
import { isShort, newLine, type OfferLine, withTotal } from './lines'

const tea: Offerable = {
  _id: 'tea',
  name: 'Tea',
  type: 1,
  price: 9.4,
  trackInventory: true,
  allowMinusInventory: false,
  stores: [
    { store: 'closed', count: 9, active: false },
    { store: 'empty', count: 0, active: true },
    { store: 'small', count: 2, active: true },
    { store: 'large', count: 50, active: true },
  ],
}
const inStores = (...names: string[]) => tea.stores!.filter(({ store }) => names.includes(store))
/**
 * Only `small` belongs to a branch, so a line from `large` has none.
 */
const branches = [{ _id: 'office', name: 'Office', settings: { stores: ['small'] } }]

// Each row gives the title, what differs from `tea`, the store looked at, and the expected fields
// or the text key of the refusal.
test.each<[string, Partial<Offerable>, string | undefined, object | string]>([
  ['the first store that has it', {}, undefined, { store: 'small', branch: 'office', count: '1', total: '9,40' }],
  ['the store that was looked into', {}, 'large', { store: 'large', branch: undefined }],
  ['an empty one, if it may owe', { allowMinusInventory: true }, undefined, { store: 'empty' }],
  ['no store, if nobody counts it', { trackInventory: false }, undefined, { store: undefined, stores: [] }],
  ['nothing that is sold out', { stores: inStores('empty', 'closed') }, undefined, 'notEnoughProductInAnyStore'],
  ['nothing that is not on sale', { stores: inStores('closed') }, undefined, 'productIsNotActiveInAnyStore'],
])('a new line takes %s', (_, product, wanted, expected) => {
  const line = newLine({ ...tea, ...product }, branches, wanted)
  if (typeof expected === 'string') expect(line).toBe(expected)
  else expect(line).toMatchObject(expected)
})

test('a store without counts, as some people get it, refuses nothing', () => {
  // The cast lets a row without `count` past the type. isShort then takes the wanted 1000 as the
  // stock, and 1000 < 1000 is false.
  const line = newLine({ ...tea, stores: [{ store: 'large', active: true }] as never }, branches) as OfferLine
  expect([line.store, isShort(line, 1000)]).toEqual(['large', false])
})

test('a total that somebody typed stays until count, price or tax become others', () => {
  const line = { ...(newLine(tea, branches) as OfferLine), total: '150' }
  // '9,4' and the line's own '9,40' read as the same amount, so nothing has changed.
  expect(withTotal(line, { price: '9,4' }).total).toBe('150')
  // A price that is still being typed cannot be read, and withTotal then leaves the total alone.
  expect(withTotal(line, { price: '9,' }).total).toBe('150')
  expect(withTotal(line, { count: '3' }).total).toBe('28,20')
})

test('a line keeps the rate of its tax, whatever that is today, until the tax is chosen anew', () => {
  const line = { ...(newLine(tea, branches) as OfferLine), tax_type: 'vat', percent: 18 }
  // 2 × 9.40 = 18.80, with 18 % 22.184, written as 22,18.
  expect(withTotal(line, { count: '2' }).total).toBe('22,18')
  Taxes.bring('test', { _id: 'vat', name: 'VAT', percent: 20, createdAt: new Date() })
  // The change names no tax, so the new 20 % is not looked up; with it the total would be 22,56.
  expect(withTotal(line, { count: '2' }).total).toBe('22,18')
  // Naming the tax again, even the same one, fetches its present rate: 9.40 × 1.20 = 11.28.
  expect(withTotal(line, { tax_type: 'vat' })).toMatchObject({ percent: 20, total: '11,28' })
})
