import { expect, test } from 'vitest'
import { sumsOf } from './money'

test('money adds up by currency, to the cent', () => {
  const tenCents = Array.from({ length: 1001 }, () => ({ amount: 0.1, currency: 'azn' }))
  expect(sumsOf([...tenCents, { amount: 50, currency: 'usd' }, { amount: -20.35, currency: 'usd' }])).toEqual({
    azn: 100.1,
    usd: 29.65,
  })
  expect(sumsOf([])).toEqual({})
})
