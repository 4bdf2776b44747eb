/*
 * Pins down how money is rounded, added, taxed, typed and shown. Rounding to whole cents comes
 * first, because the sum, tax and reading helpers build on it. The later tables take reading and
 * showing language by language, and the last test sends one amount through both.
 */
import { expect, test } from 'vitest'
import {
  centsOf,
  findPriceBasedOnTaxRate,
  largestAmount,
  plainAmount,
  readAmount,
  readPercent,
  roundToTwo,
  showAmount,
  sumOf,
} from './prices'

// `toBe` tells -0 from 0, so the -0.001 row also needs the `|| 0` in `centsOf`.
test.each([
  [1.005, 1.01],
  [2.675, 2.68],
  [-1.005, -1.01],
  [-0.001, 0],
  [0.1 + 0.2, 0.3],
  [1.15 * 1.1, 1.27],
  [0.0000001, 0],
  [123456789012.345, 123456789012.35],
])('%d becomes %d', (amount, rounded) => expect(roundToTwo(amount)).toBe(rounded))

// Each amount is rounded before it is added: 1.005 twice is 101 + 101 cents, so 2.02 and not 2.01.
test.each([
  [[0.1, 0.2], 0.3],
  [[1.005, 1.005], 2.02],
  [[1.005, -1.005], 0],
  [[8.165, -1.115, 0], 7.05],
  [Array<number>(1000).fill(0.07), 70],
  [[], 0],
])('%j adds up to %d', (amounts, sum) => expect(sumOf(amounts)).toBe(sum))

test('each amount of whole cents stays as it is', () => {
  const amounts = Array.from({ length: 200_000 }, (_, index) => index * 7 - 700_000)
  // Keeps only the amounts that came back changed, so a failure lists them.
  expect([...amounts, largestAmount * 100 - 1].filter(cents => centsOf(cents / 100) !== cents)).toEqual([])
})

test.each([
  ['100', '18', '118.00'],
  [19.99, 18, '23.59'],
  [1.15, 10, '1.27'],
  [5, 0, '5.00'],
])('%s with %s %% tax is %s', (price, percent, total) => expect(findPriceBasedOnTaxRate(price, percent)).toBe(total))

// Both signs in "1.234,50" settle which one is the decimal, even in English. In "1.234.50" one
// sign would have to be both.
test.each([
  ['12,5', 12.5],
  [' 12.50 ', 12.5],
  ['1 234,50', 1234.5],
  ['12 345 678', 12345678],
  ['-3', -3],
  ['0', 0],
  ['.5', 0.5],
  ['1.234,50', 1234.5],
  ['-1,234,567.8', -1234567.8],
  ['1.234.567', 1234567],
  ['1.234.50', undefined],
  ['1.2345', undefined],
  ['1234.567,80', undefined],
  ['12 34', undefined],
  ['12,', undefined],
  ['1e3', undefined],
  ['abc', undefined],
  ['', undefined],
])('"%s" is the amount %s', (typed, amount) => expect(readAmount(typed, 'en')).toBe(amount))

// "0.125" is a fraction even in Azerbaijani, since a group of thousands cannot begin with 0.
test.each([
  ['11,950', 11950, 11.95, 11.95],
  ['-2.125', -2.13, -2125, -2.13],
  ['0.125', 0.13, 0.13, 0.13],
  ['1234.567', 1234.57, 1234.57, 1234.57],
])('"%s" is %d in English, %d in Azerbaijani and %d in Russian', (typed, ...amounts) =>
  expect(['en', 'az', 'ru'].map(language => readAmount(typed, language))).toEqual(amounts),
)

test.each([
  ['8.875', 8.875],
  ['8,875', 8.875],
  ['-5', -5],
  ['18 %', undefined],
  ['', undefined],
])('"%s" is the percentage %s', (typed, percent) => expect(readPercent(typed)).toBe(percent))

// "-123" gets no comma after its minus, because `\B` does not match between a sign and a digit.
test.each([
  [2700.8, 'en', '2,700.80'],
  [8200, 'az', '8.200'],
  [0.1 + 0.2, 'az', '0,30'],
  [-12.5, 'ru', '-12,50'],
  [-1234567.8, 'ru', '-1\u00a0234\u00a0567,80'],
  [-123, 'en', '-123'],
])('%d is shown in %s as %s', (amount, language, text) => expect(showAmount(amount, language)).toBe(text))

test('an amount in a field is written as the language writes it, and read again', () => {
  expect(plainAmount(2700.8, 'az')).toBe('2700,80')
  expect(readAmount(plainAmount(2700.8, 'az'), 'az')).toBe(2700.8)
})
