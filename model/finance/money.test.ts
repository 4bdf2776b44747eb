/*
 * Checks that sums per currency and the result of a report are exact to the cent.
 */
import { expect, test } from 'vitest'
import { resultOf, sumsOf } from './money'

test('money adds up by currency, to the cent', () => {
  // Adding 0.1 as a fraction 1001 times would drift; as cents it is 1001 × 10 = 10010, so exactly
  // 100.1.
  const tenCents = Array.from({ length: 1001 }, () => ({ amount: 0.1, currency: 'azn' }))
  expect(sumsOf([...tenCents, { amount: 50, currency: 'usd' }, { amount: -20.35, currency: 'usd' }])).toEqual({
    azn: 100.1,
    usd: 29.65,
  })
  expect(sumsOf([])).toEqual({})
})

// Owed is expense minus advance minus income: 100 - 60 - 30 = 10. Exactly 0 is not owed, and a
// missing income gives undefined.
test.each([
  [
    { expense: 100, income: 30, advance: 60 },
    { isOwed: true, amount: 10 },
  ],
  [
    { expense: 50, income: 0, advance: 80 },
    { isOwed: false, amount: 30 },
  ],
  [
    { expense: 100.3, income: 40.1, advance: 60.2 },
    { isOwed: false, amount: 0 },
  ],
  [{ expense: 100, advance: 60 }, undefined],
])('a report with %o comes to %o', (balance, result) => expect(resultOf(balance)).toEqual(result))
