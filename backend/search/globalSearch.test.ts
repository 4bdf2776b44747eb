/*
 * Checks the search page on demo data: which list is filled, that the count agrees with it, and
 * that cards leave out what a person's rights hide.
 */
import type { Me } from 'backend/platform/me'
import { openDemo } from 'backend/testing'
import type { SearchType } from 'model/search/searchMethods'
import { expect, test } from 'vitest'
import { searchFeeds } from './globalSearch'

const { personOf, callAs } = await openDemo()
const root = personOf('demo')
/** His group may not see the phones of contacts. */
const seller = personOf('seller')

/**
 * Gives all four lists the same limit, so an unwanted list would show up filled.
 */
const search = (me: Me, type: SearchType, criteria: object, count = 10) =>
  searchFeeds.searchMainDatas(me, criteria as Record<string, unknown>, type, count, count, count, count)

test.each([
  ['contact', 'contact_data', {}],
  ['companies', 'companies_data', { companyname: 'MMC' }],
  ['leads', 'leads_data', { status: 'true' }],
  ['product', 'product_datas', { type: 1 }],
] as const)('%s: only its own list is filled, as far as asked', (type, list, criteria) => {
  const lists = search(root, type, criteria)
  for (const [name, cards] of Object.entries(lists)) expect(cards, name).toHaveLength(name === list ? 10 : 0)
  // The count must not stop at the tens passed here, which the next lines prove.
  const count = Number(callAs('demo', 'searchMainDatasCount', criteria, type, 10, 10, 10))
  expect(count).toBeGreaterThan(10)
  // With a limit far above the demo data the list holds everything found, so its length must equal
  // the count.
  expect(search(root, type, criteria, 1000)[list]).toHaveLength(count)
})

test('a card holds only what the person may see', () => {
  const [seen] = search(seller, 'contact', {}).contact_data
  const [whole] = search(root, 'contact', {}).contact_data
  expect(whole).toMatchObject({ phones: [{}] })
  expect(seen).not.toHaveProperty('phones')
  // Shows that the card is not simply empty.
  expect(seen).toHaveProperty('createdAt')
})
