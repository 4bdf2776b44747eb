import { expect, test } from 'vitest'
import { findPriceBasedOnTaxRate, roundToTwo } from './prices'

test.each([
  [1.005, 1.01],
  [2.675, 2.68],
  [-1.005, -1],
  [0.1 + 0.2, 0.3],
  [1.15 * 1.1, 1.27],
  [0.0000001, 0],
  [123456789012.345, 123456789012.35],
])('%d becomes %d', (amount, rounded) => expect(roundToTwo(amount)).toBe(rounded))

test.each([
  ['100', '18', '118.00'],
  [19.99, 18, '23.59'],
  [1.15, 10, '1.27'],
  [5, 0, '5.00'],
])('%s with %s %% tax is %s', (price, percent, total) => expect(findPriceBasedOnTaxRate(price, percent)).toBe(total))
