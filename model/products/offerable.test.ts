/*
 * Tries meantOf on one product with three variants: each row gives a typed text and the full names
 * it must come to, order included.
 */
import { expect, test } from 'vitest'
import { meantOf } from './offerable'
import type { ProductVariant } from './products'

const variant = (name: string, barcode: string) => ({ _id: name, name, barcode }) as ProductVariant
const thermos = {
  _id: 'thermos',
  name: 'Thermos',
  multiVariant: true,
  variants: [variant('Clear/L', '2000'), variant('Blue/L', '20001'), variant('Blue/S', '3000')],
}

// “2000” is a whole barcode and stops there, although 20001 begins with it; “200” is none, so the
// word test finds both.
test.each([
  ['2000', ['Thermos/Clear/L']],
  ['2000 ', ['Thermos/Clear/L']],
  ['200', ['Thermos/Clear/L', 'Thermos/Blue/L']],
  ['blue thermos', ['Thermos/Blue/L', 'Thermos/Blue/S']],
  ['Thermos/Blue/S', ['Thermos/Blue/S']],
  // Found by something else, such as its own barcode.
  ['4000', ['Thermos/Clear/L', 'Thermos/Blue/L', 'Thermos/Blue/S']],
])('who types “%s” means %j', (typed, names) => {
  expect(meantOf(thermos, typed).map(({ name }) => name)).toEqual(names)
})
