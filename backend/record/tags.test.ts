/*
 * Holds how records take their tags: an entry that begins with # names a tag to be made or reused,
 * and any other is the _id of one that exists. Calls go in as different people through callAs, and
 * the outcome is read back from the store as root. Tags outlast the test that made them, so each
 * test uses names of its own.
 */
import { Notes } from 'backend/activity/kinds'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { Expenses, Incomes, Reports } from 'backend/finance/kinds'
import type { Kind } from 'backend/platform/kinds'
import { Products } from 'backend/products/kinds'
import { Projects } from 'backend/projects/kinds'
import { Tasks } from 'backend/tasks/kinds'
import { openDemo } from 'backend/testing'
import type { Document } from 'live/selector'
import { expect, test } from 'vitest'
import { Tags } from './kinds'

const { personOf, callAs } = await openDemo()
const root = personOf('demo')
const tagsCalled = (name: string) => root.find(Tags).filter(tag => tag.name.toLowerCase() === name.toLowerCase())

const contact = { phones: [], contactCategory: 'regularBuyer', contactSource: 'website' }

// The seller's list shrinks from three entries to one: 'gone' is no tag, and both spellings of
// Expo lead to the tag that the manager's contact brought along.
test('a new tag is stored with its record or not at all, and two people who make the same one have one', () => {
  const add = (user: string, _id: string, ...tagIds: string[]) =>
    callAs(user, 'addContact', { ...contact, _id, contactname: _id, tagIds })
  add('manager', 'first', '#Expo', 'vip')
  add('seller', 'second', 'gone', '#EXPO', '#expo')
  const [expo, ...others] = tagsCalled('expo')
  expect(others).toEqual([])
  expect(root.get(Contacts, 'first')?.tagIds).toEqual([expo?._id, 'vip'])
  expect(root.get(Contacts, 'second')?.tagIds).toEqual([expo?._id])

  // Here the person is refused, and below a name of 51 letters is. In both cases the good new tag
  // sent along must not stay behind without its contact.
  expect(() => callAs('newcomer', 'addContact', { ...contact, contactname: 'Ann', tagIds: ['#Mine'] })).toThrow()
  expect(() => add('seller', 'third', '#Yours', `#${'x'.repeat(51)}`)).toThrow()
  expect([...tagsCalled('mine'), ...tagsCalled('yours')]).toEqual([])
})

// The third entry puts id and tags in the order that the method takes them. Finance records keep
// their tags in 'tags', the others in the default field.
test.each<[string, Kind<Document>, (id: string, tags: object) => unknown[], field?: string]>([
  ['editContactProfileOther', Contacts, (id, tags) => [id, tags]],
  ['editCompanyProfileOther', ClientCompanies, (id, tags) => [id, tags]],
  ['editLeadProfileOther', Deals, (id, tags) => [id, tags]],
  ['editProjectProfileOther', Projects, (id, tags) => [id, tags]],
  ['editNoteContact', Notes, (id, tags) => [tags, id]],
  ['editTask', Tasks, (id, tags) => [tags, id]],
  ['editProduct', Products, (product_id, data) => [{ product_id, data }]],
  ['editExpense', Expenses, (id, tags) => [id, tags], 'tags'],
  ['editIncome', Incomes, (id, tags) => [id, tags], 'tags'],
  ['editReport', Reports, (id, tags) => [id, tags, [], []], 'tags'],
])('%s stores new tags, and leaves out what somebody has deleted meanwhile', (method, kind, args, field = 'tagIds') => {
  // Any record of the kind will do, but the demo must have at least one.
  const { _id } = root.find(kind)[0]!
  callAs('demo', method, ...args(_id, { [field]: ['vip', 'gone', `#By ${method}`] }))
  expect(root.get(kind, _id)).toMatchObject({ [field]: ['vip', tagsCalled(`By ${method}`)[0]!._id] })
})
