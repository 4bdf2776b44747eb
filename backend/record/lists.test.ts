/*
 * Reads list pages of the demo data as two people, `demo` and a seller whose group sees less, and
 * checks what the rows name, how they are ordered and when they are made anew. The tests share one
 * store and depend on their order: contact `a`, inserted at the start, serves several of them
 * until the deletion test removes it. Records are told from the others by their names: searches
 * for `zz`, `yy` and `xx` each find those of one test.
 */
import { ClientCompanies } from 'backend/companies/kinds'
import { contactFeeds } from 'backend/contacts/contacts'
import { Contacts } from 'backend/contacts/kinds'
import { Suppliers } from 'backend/organisation/kinds'
import type { Me } from 'backend/platform/me'
import { Products } from 'backend/products/kinds'
import { productFeeds } from 'backend/products/products'
import { Tasks } from 'backend/tasks/kinds'
import { openDemo } from 'backend/testing'
import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord } from 'model/contacts/contacts'
import { SupplierRecord } from 'model/organisation/organisation'
import { clean } from 'model/platform/schema'
import { ProductRecord } from 'model/products/products'
import { tableSettings } from 'model/record/listTables'
import { TaskRecord } from 'model/tasks/tasks'
import { expect, test } from 'vitest'
import { Tags } from './kinds'
import { pageOf, type RecordList } from './lists'

const { personOf, callAs } = await openDemo()
const root = personOf('demo')
/** His group may not see the phones of contacts. */
const seller = personOf('seller')

const phones = [{ type: 'work', number: '0125550001' }]
// Of equal names the newest would stand first.
const contact = { contactname: 'Zz', phones, tagIds: ['tag'], createdAt: new Date() }
root.transaction(() => {
  root.insert(Tags, { _id: 'tag', name: 'Fair' })
  // `x` has no contact of its own here: it is the entry that must stay in the list when `a` is
  // deleted.
  root.insert(ClientCompanies, clean(CompanyRecord, { _id: 'open', companyname: 'Open', contacts: ['a', 'x'] }))
  // The group keeps this company from the seller, so his row of `b` comes without a company name.
  root.insert(ClientCompanies, clean(CompanyRecord, { _id: 'closed', companyname: 'Closed', groupId: 'managers' }))
  root.insert(Contacts, clean(ContactRecord, { _id: 'a', company: 'open', ...contact }))
  root.insert(Contacts, clean(ContactRecord, { _id: 'b', company: 'closed', ...contact }))
  root.insert(Tasks, clean(TaskRecord, { _id: 'task', mission: 'Call', deadline: new Date(), contact_id: 'a' }))
})

const rows = (me: Me) => contactFeeds.getContacts(me, 10, 0, { contactname: 1 }, { contactname: 'zz' }).contacts

test('a row names what the person may see, and nothing else', () => {
  expect(rows(root).map(({ company }) => company)).toEqual(['Open', 'Closed'])
  expect(rows(root)[0]?.phones).toHaveLength(1)
  expect(rows(seller).map(({ company }) => company)).toEqual(['Open', undefined])
  // The key itself has to be missing: a key with an undefined value would still tell that there is
  // something to hide.
  expect(rows(seller)[0]).not.toHaveProperty('phones')
})

test('of records with the same value the newest stands first', () => {
  // Stored as 2, 3, 1, so that neither the order of insertion nor its reverse gives the expected
  // 3, 2, 1.
  const taken = [2, 3, 1].map(day => ({ _id: `c${day}`, contactname: 'Yy', createdAt: new Date(2026, 0, day) }))
  root.transaction(() => {
    for (const fields of taken) root.insert(Contacts, clean(ContactRecord, fields))
  })
  // Turning the order of names round must not turn the dates: `orderBy` adds `createdAt: -1` in
  // both directions.
  for (const direction of [1, -1] as const) {
    const { contacts } = contactFeeds.getContacts(root, 10, 0, { contactname: direction }, { contactname: 'yy' })
    expect(contacts.map(({ _id }) => _id)).toEqual(['c3', 'c2', 'c1'])
  }
})

test('the order by a name tells nothing of names that the person may not see', () => {
  const names = ['Aa', 'Mm', 'Zz']
  root.transaction(() => {
    for (const name of names) {
      // Only `Mm` is open to the seller; the names of the other two must not influence his order.
      root.insert(Suppliers, clean(SupplierRecord, { _id: name, name, groupId: name === 'Mm' ? 'none' : 'managers' }))
      // Each product has the id of its supplier, so a list of product ids reads as the order of
      // the suppliers.
      root.insert(Products, clean(ProductRecord, { _id: name, name: 'Xx', supplier: name }))
    }
  })
  const order = (me: Me) =>
    productFeeds.getProducts(me, 10, 0, { supplier: 1 }, { name: 'xx' }).products.map(({ _id }) => _id)
  expect(order(root)).toEqual(names)
  const before = order(seller)
  // Two names that the seller may not see are swapped. For `demo` the product `Zz` now comes
  // first, as its supplier is called Aa; for the seller `sortNames` has no value for either, so
  // nothing may move.
  root.transaction(() => {
    root.change(Suppliers, 'Aa', { name: 'Zz' })
    root.change(Suppliers, 'Zz', { name: 'Aa' })
  })
  expect(order(root)).toEqual(names.toReversed())
  expect(order(seller)).toEqual(before)
})

test('a row stays the same object until something that it names changes', () => {
  const [before] = rows(root)
  // `toBe` compares identity: a second read without a change has to give the very same object, not
  // an equal one.
  expect(rows(root)[0]).toBe(before)
  // The contact itself is not touched; the row must notice the tag whose name it shows, which was
  // Fair until now.
  root.transaction(() => root.change(Tags, 'tag', { name: 'Expo' }))
  expect(rows(root)[0]?.tagIds).toEqual(['Expo'])
})

test('a row that adds up other records follows them', () => {
  const counted: RecordList<'contact', { _id: string; tasks: number }> = {
    kind: 'contact',
    // The count comes from tasks that point at the contact, while the contact holds nothing of
    // them. So a new task has to renew the row, though no id in the contact leads to it.
    row: ({ _id }, names) => ({ _id, tasks: names.all(Tasks, 'contact_id', _id).length }),
  }
  // Only one page is looked through, so `a` has to be among the fifty newest contacts.
  const tasksOfA = () => pageOf(root, counted, 50, 0, { createdAt: -1 }).find(({ _id }) => _id === 'a')?.tasks
  expect(tasksOfA()).toBe(1)
  const another = clean(TaskRecord, { _id: 'another', mission: 'Meet', deadline: new Date(), contact_id: 'a' })
  root.transaction(() => root.insert(Tasks, another))
  expect(tasksOfA()).toBe(2)
})

test('a deleted contact is gone from all that named it', () => {
  // The answer counts contacts that were deleted, not ids that were sent: the repeated `a` and the
  // unknown id add nothing.
  expect(callAs('demo', 'removeContacts', ['a', 'a', 'nobody'])).toBe(1)
  expect(root.get(ClientCompanies, 'open')?.contacts).toEqual(['x'])
  expect(root.get(Tasks, 'task')?.contact_id).toBeUndefined()
})

test('columns keep what the person did not send, and take in none that the list does not have', () => {
  const keys = () => tableSettings(seller.user.settings, 'contacts').fields.map(({ field }) => field)
  callAs('seller', 'changeFieldSetting', 'contacts', 'post', true)
  const [first, second, ...others] = keys()
  // Two entries are sent, one of them for a column that the list does not have. The sent column
  // moves to the front with its width, `password` is dropped, and the columns that were not sent
  // follow in their former order.
  callAs('seller', 'updateColumns', 'contacts', [{ field: second, width: 99 }, { field: 'password' }])
  expect(keys()).toEqual([second, first, ...others])
  expect(seller.user.settings.contactsTable?.fields?.[0]?.width).toBe(99)
})
