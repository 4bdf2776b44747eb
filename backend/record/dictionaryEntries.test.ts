/*
 * Calls the methods for the company's lists as people of the demo company and looks at what is
 * stored afterwards. The tests cover names that are taken, entries that may not go while records
 * name them, and records that follow an entry when it is changed or removed. They share one store,
 * and each leaves its changes behind. The category and the web form that are made between two
 * tests are needed by the table that comes after them.
 */
import { Journal } from 'backend/activity/kinds'
import { Expenses, Merchants } from 'backend/finance/kinds'
import { Products } from 'backend/products/kinds'
import { openDemo } from 'backend/testing'
import { expect, test } from 'vitest'
import { ProductOptions, Taxes } from './kinds'

const { personOf, callAs } = await openDemo()
const root = personOf('demo')

test('an entry that is sent twice is stored once; its name is taken then, in whatever letters', async () => {
  const add = (_id: string, name: string, percent: number) => callAs('manager', 'tax.add', { _id, name, percent })
  // The second call has the same id, and an entry is not compared with itself, so the name is not
  // taken for it.
  expect([add('new', 'İdxal', 7.5), add('new', 'İdxal', 7.5)]).toEqual(['new', 'new'])
  expect(() => add('other', ' idxal ', 7.5)).toThrow('nameExists')
  // The rate belongs to the compared name: the same word at 5 percent is another tax.
  add('other', 'İdxal', 5)
  // At 7.5 percent this tax would be the same as `new`, so the edit is refused though neither the
  // name nor the rate alone is unique.
  await expect(callAs('manager', 'tax.edit', { name: 'idxal', percent: 7.5 }, 'other')).rejects.toThrow('nameExists')
  // A change of letters alone is allowed, since the only entry with that name is the one being
  // edited.
  await callAs('manager', 'tax.edit', { name: 'IDXAL', percent: 7.5 }, 'new')
  expect(root.get(Taxes, 'new')).toMatchObject({ name: 'IDXAL', userId: 'demoUsermanager' })
  expect(() => add('less', 'Less than nothing', -101)).toThrow()
})

test('no category is called like one that every company has, whatever the language', () => {
  // Built-in names are compared in all languages, so this Russian word is taken whatever language
  // the person reads.
  for (const method of ['addNewContactCategories', 'addNewCompaniesCategories'] as const)
    expect(() => callAs('manager', method, 'клиент')).toThrow('nameExists')
})

// Nothing but the web form on the next line names this category, so its removal must be refused
// with the text about forms. `regularBuyer` goes through the same method and gets the text about
// contacts.
callAs('manager', 'addNewContactCategories', 'Saytdan', 'fromSite')
callAs('manager', 'edit.webForm', { contactCategory: 'fromSite' }, 'siteForm')

test.each([
  ['removeUserCategories', 'fromSite', 'settings.formHasCategory'],
  ['tax.delete', 'vat', 'validationErrors.productExistsWithTax'],
  ['delete.manufacturer', 'lankaranTea', 'validationErrors.productExistsWithManufacturer'],
  ['delete.storeType', 'warehouse', 'validationErrors.productExistsWithStoreType'],
  ['productCategory.delete', 'tea', 'validationErrors.productExistsWithCategory'],
  ['removeUserCategories', 'regularBuyer', 'settings.kategoriya_siline_bilmez_bu_kategoriyada_melumat_contact'],
  ['removeUserCategoriesCompanies', 'restaurant', 'settings.kategoriya_siline_bilmez_bu_kategoriyada_melumat_company'],
  ['deleteLeadReason', 'tooExpensive', 'settings.ugursuzluq_sebebi_siline_bilmez'],
  ['remove.productOption', 'colour', { code: 'ERR_PRODUCT_EXISTS_WITH_OPTION' }],
  ['deleteExpenseCategory', 'office', { code: 'ERR_CATEGORY_IN_USE' }],
])('%s keeps what records name', (method, id, error) => {
  // The error is caught by hand because its content is compared, be it a text or an object with a
  // code. If the removal went through, `refused` would be undefined and the expectation would
  // fail.
  const refused = (() => {
    try {
      callAs('manager', method, id)
    } catch (refusal) {
      return refusal
    }
  })()
  expect(refused).toMatchObject({ error })
})

test('prices with a tax follow its rate, but for those that somebody has typed', async () => {
  const priceOf = (id: string) => root.get(Products, id)!.sale_price
  // The tax can be named by a product itself or by one of its variants; both paths are followed.
  const [first, second] = root.table(Products).lookUp('tax_type', 'vat')
  const [variety] = root.table(Products).lookUp('variants.tax_type', 'vat')
  root.transaction(() => {
    // At 18 percent, 100 gives 118, so the first price counts as computed. The second, 120, does
    // not fit the rate and counts as typed.
    root.change(Products, first!._id, { price: 100, sale_price: 118 })
    root.change(Products, second!._id, { price: 100, sale_price: 120 })
  })
  // 100 at 20.5 percent makes 120.5 for the first product, while the typed 120 stays.
  await callAs('manager', 'tax.edit', { name: 'ƏDV', percent: 20.5 }, 'vat')
  expect([priceOf(first!._id), priceOf(second!._id)]).toEqual([120.5, 120])
  const { price, sale_price } = root.get(Products, variety!._id)!.variants![0]!
  // One digit of precision lets the price differ by less than 0.05, which leaves room for
  // rounding.
  expect(sale_price).toBeCloseTo(price * 1.205, 1)
  // 120.5 fits the rate that is now replaced, so the price follows again and is back at 118.
  await callAs('manager', 'tax.edit', { name: 'ƏDV', percent: 18 }, 'vat')
  expect(priceOf(first!._id)).toBe(118)
})

test('the expenses of a deleted merchant go to another one, or name none', async () => {
  const expensesOf = (id: string) => root.lookUp(Expenses, 'merchant', id).length
  const [first, second] = [expensesOf('demoMerchant1'), expensesOf('demoMerchant2')]
  // Neither the merchant itself nor an unknown id can take over the expenses. Both calls must fail
  // before any expense is moved, or the sums below would not hold.
  for (const other of ['demoMerchant1', 'nobody'])
    await expect(callAs('demo', 'deleteMerchant', 'demoMerchant1', other)).rejects.toThrow()
  await callAs('demo', 'deleteMerchant', 'demoMerchant1', 'demoMerchant2')
  expect([expensesOf('demoMerchant1'), expensesOf('demoMerchant2')]).toEqual([0, first + second])
  // With no other merchant given, the expenses stay but name none.
  await callAs('demo', 'deleteMerchant', 'demoMerchant2')
  expect([expensesOf('demoMerchant2'), root.get(Merchants, 'demoMerchant2')]).toEqual([0, undefined])
})

test('an option keeps the values that a form does not know; variants are called as it is now', async () => {
  const { createdAt: _, ...option } = root.get(ProductOptions, 'size')!
  const [small, ...others] = option.values
  const shirt = () =>
    root
      .table(Products)
      .lookUp('variants.options._id', 'size')[0]!
      .variants!.map(({ name }) => name)
  const before = shirt()
  // Sends only the first value, under its old id and with a new text, as a form would that knows
  // of no others.
  await callAs('manager', 'edit.productOption', 'size', { ...option, values: [{ ...small, i18n: { az: 'XS' } }] })
  expect(root.get(ProductOptions, 'size')?.values).toEqual([{ ...small, i18n: { az: 'XS' } }, ...others])
  // Only a whole `S` at the start is replaced: `S` becomes `XS` and `S/red` becomes `XS/red`, but
  // `SM` would stay.
  expect(shirt()).toEqual(before.map(name => name.replace(/^S(?=\/|$)/, 'XS')))
  // Without this, the check above would also pass if no variant had the small size and nothing had
  // changed.
  expect(shirt()).not.toEqual(before)
})

test('the journal tells of sources, categories and reasons', () => {
  callAs('manager', 'addNewContactCategories', 'Qonşu', 'neighbour')
  callAs('manager', 'removeUserCategories', 'neighbour')
  // The newest entry comes first, so the removal stands before the addition.
  const told = root.entries(Journal).newest({}, 0, 2)
  expect(told.map(({ action, object_type_content }) => [action, object_type_content])).toEqual([
    ['del', 'contact'],
    ['add', 'contact'],
  ])
})
