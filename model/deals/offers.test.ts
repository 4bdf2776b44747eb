/*
 * Checks that a line is rounded once, after count and tax, and that an offer leaves out foreign
 * lines.
 */
import { expect, test } from 'vitest'
import { lineTotal, offerTotal } from './offers'

test.each([
  [1, 9.4, 18, 11.09],
  [3, 9.4, 18, 33.28], // three times the rounded 11.09 would be a cent less
  [1.5, 12.5, 18, 22.13],
  [3, 19.99, 18, 70.76],
  [1, 1.005, undefined, 1.01],
  [2, 10, 0, 20],
])('%s at %s with %s %% tax: %s', (count, price, percent, total) =>
  expect(lineTotal(count, price, percent)).toBe(total),
)

test('an offer adds up to the cent what is in its currency', () => {
  // The line without a currency counts too. Unrounded, 0.1 + 0.2 would miss 0.3 in `toBe`.
  const lines = [{ total: 0.1 }, { total: 0.2, currency: 'AZN' }, { total: 100, currency: 'USD' }]
  expect(offerTotal({ currency: 'AZN', products: lines })).toBe(0.3)
})
