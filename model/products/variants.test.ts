/*
 * Checks how options turn into variants and what the goods of a new product have cost. The first
 * test passes one result of combinations on to names, ids and back to options, so another order
 * there breaks several expectations at once. The second runs purchaseCost over a table of
 * products.
 */
import { expect, test } from 'vitest'
import { combinations, optionsOfVariants, purchaseCost, variantId, variantName } from './variants'

const texts = (az: string, en?: string) => ({ i18n: { az, en } })
const common = { defaultLanguage: 'az', createdAt: new Date() } as const
/**
 * Blue has no English text, so its name in English falls back to the default language, az:
 * “Mavi/S”.
 */
const colour = {
  _id: 'colour',
  name: texts('Rəng'),
  ...common,
  values: [
    { _id: 'red', ...texts('Qırmızı', 'Red') },
    { _id: 'blue', ...texts('Mavi') },
  ],
}
const size = { _id: 'size', name: texts('Ölçü'), ...common, values: ['S', 'M'].map(_id => ({ _id, ...texts(_id) })) }

test('variants are all ways to take one value of each option', () => {
  const found = combinations([
    { _id: 'colour', values: ['red', 'blue'] },
    { _id: 'size', values: ['S', 'M'] },
  ])
  expect(found.map(options => variantName(options, [colour, size], 'en'))).toEqual([
    'Red/S',
    'Red/M',
    'Mavi/S',
    'Mavi/M',
  ])
  // Values are sorted, not options, and capitals sort before small letters: red with S becomes
  // “S/red”.
  expect(found.map(variantId)).toEqual(['S/red', 'M/red', 'S/blue', 'M/blue'])
  // These two are red/M and blue/S. Values keep the order in which they are met, hence M before S.
  expect(optionsOfVariants(found.slice(1, 3).map(options => ({ options })))).toEqual([
    { _id: 'colour', values: ['red', 'blue'] },
    { _id: 'size', values: ['M', 'S'] },
  ])
  expect(combinations([])).toEqual([])
  // With size unknown one text is missing, and that drops the whole name rather than leaving
  // “Qırmızı”.
  expect(variantName(found[0]!, [colour], 'az')).toBeUndefined()
})

const stock = (...counts: number[]) => ({ stores: counts.map(count => ({ count })) })
const variants = [
  { buyPrice: 4, ...stock(1, 2) },
  { buyPrice: 6, ...stock(5) },
]
// Counted variants cost 4 × (1 + 2) + 6 × 5 = 42; uncounted, one of each is 4 + 6 = 10.
test.each([
  ['one, with tax', { buyPrice: 10, buyTaxType: 'vat' }, 11.8],
  ['all that lies there', { buyPrice: 10, trackInventory: true, ...stock(3, 2) }, 50],
  ['less where some were sold already', { buyPrice: 10, trackInventory: true, ...stock(5, -2) }, 30],
  ['never below nothing', { buyPrice: 10, trackInventory: true, ...stock(-2) }, 0],
  ['to the cent', { buyPrice: 0.1, trackInventory: true, ...stock(3) }, 0.3],
  ['each variant', { buyPrice: 0, multiVariant: true, trackInventory: true, variants }, 42],
  ['one of each variant', { buyPrice: 0, multiVariant: true, variants }, 10],
])('the purchase of a product costs %s', (_, product, cost) => {
  const percent = (tax: string) => (tax === 'vat' ? 18 : undefined)
  expect(purchaseCost({ multiVariant: false, trackInventory: false, ...product }, percent)).toBe(cost)
})
