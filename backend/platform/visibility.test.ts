/*
 * Checks what a seller and a company may read of records that another group guards. The demo owner
 * first stores two contacts and five tasks, and all tests share that one back-end. Rights that are
 * refused stay refused for what follows, so the first test takes them away step by step, and the
 * tests after it lean on no right that it took.
 */
import { Contacts } from 'backend/contacts/kinds'
import { Products } from 'backend/products/kinds'
import { Tasks } from 'backend/tasks/kinds'
import { openDemo } from 'backend/testing'
import { ContactRecord } from 'model/contacts/contacts'
import { clean } from 'model/platform/schema'
import { ProductRecord } from 'model/products/products'
import { TaskRecord } from 'model/tasks/tasks'
import { expect, test } from 'vitest'
import { CompanyMe } from './me'

const { backend, personOf, refuse } = await openDemo()
const root = personOf('demo')
const seller = personOf('seller')

/**
 * Fills in what each task here needs, so that a case below names only its owner, group or person.
 */
const task = (fields: object) => clean(TaskRecord, { mission: 'Call', deadline: new Date(), ...fields })
root.transaction(() => {
  root.insert(Contacts, clean(ContactRecord, { _id: 'hidden', contactname: 'Hidden', groupId: 'managers' }))
  root.insert(Contacts, clean(ContactRecord, { _id: 'open', contactname: 'Open' }))
  root.insert(Tasks, task({ _id: 'ofOpen', contact_id: 'open', groupId: 'managers' }))
  root.insert(Tasks, task({ _id: 'ofHidden', contact_id: 'hidden' }))
  root.insert(Tasks, task({ _id: 'ownOfHidden', contact_id: 'hidden', responsibleUser: seller.id }))
  root.insert(Tasks, task({ _id: 'free', groupId: 'sellers' }))
  root.insert(Tasks, task({ _id: 'freeOfOthers', groupId: 'managers' }))
})
const all = ['ofOpen', 'ofHidden', 'ownOfHidden', 'free', 'freeOfOthers']

/** Lists, look-ups and single records must agree. */
function seenTasks() {
  const one = all.filter(id => seller.get(Tasks, id))
  // The limit is far above what is stored here, so a task missing from the list was hidden and not
  // cut off by paging.
  const listed = seller.page(Tasks, {}, 0, 100_000).map(({ _id }) => _id)
  // Filtering the same array on both sides leaves out the demo's own tasks and makes the order of
  // the page irrelevant.
  expect(all.filter(id => listed.includes(id))).toEqual(one)
  return one
}

test('a task is seen with the record that it hangs on, one of one’s own in any case', () => {
  // The open contact shows its task although that is for managers, while "freeOfOthers" hangs on
  // nothing and is judged by its group alone.
  expect(seenTasks()).toEqual(['ofOpen', 'ownOfHidden', 'free'])
  // Without the right to contacts even one's own task on a contact goes; "free" has no owner and
  // stays.
  refuse('sellers', 'contacts', 'show')
  expect(seenTasks()).toEqual(['free'])
  refuse('sellers', 'tasks', 'show')
  expect(seenTasks()).toEqual([])
})

test('a product for another group is hidden, except from who made it', () => {
  // Both are for managers and differ only in who made them, so the maker alone explains the
  // different outcome.
  const product = (_id: string, userId: string) => clean(ProductRecord, { _id, name: _id, groupId: 'managers', userId })
  root.transaction(() => root.insertMissing(Products, [product('theirs', root.id), product('own', seller.id)]))
  expect([seller.get(Products, 'theirs'), seller.get(Products, 'own')?._id]).toEqual([undefined, 'own'])
})

test('a company acts without a person: it sees all of its own and does what it is let', () => {
  const form = new CompanyMe(backend, root.tenantId, 'web form', { contacts: ['add'] })
  expect(form.get(Contacts, 'hidden')?._id).toBe('hidden')
  expect(form.needs('contacts', 'add').id).toBe('')
  expect(() => form.needs('contacts', 'delete')).toThrow()
  // The same id is asked for from another tenant, where no such contact may turn up.
  const neighbour = new CompanyMe(backend, personOf('neighbour').tenantId, 'web form')
  expect(neighbour.get(Contacts, 'hidden')).toBeUndefined()
})
