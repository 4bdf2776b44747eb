/*
 * Puts stores through adding, editing and deleting by calls to the demo backend, and checks the
 * outcome in the tables read as root. All tests share one backend and build on each other in
 * order: the first leaves newStore in ganjaBranch, and the last deletes it there.
 */
import { Products } from 'backend/products/kinds'
import { openDemo } from 'backend/testing'
import { expect, test } from 'vitest'
import { Branches, Stores } from './kinds'

const { callAs, personOf, publishTo } = await openDemo()
const root = personOf('demo')
const store = { _id: 'newStore', name: 'Şəki anbarı', contactPerson: {}, groupId: 'none', createdAt: new Date() }

test('a store goes with its branches, which alone know of it', async () => {
  await callAs('demo', 'add.store', { ...store, settings: { active: true, branches: ['bakuBranch'] } })
  // The first list holds the branches that the store leaves, the second those that it joins.
  await callAs('demo', 'edit.store', 'newStore', { phone: '1' }, ['bakuBranch'], ['ganjaBranch'])
  expect(root.get(Branches, 'bakuBranch')?.settings.stores).not.toContain('newStore')
  expect(root.get(Branches, 'ganjaBranch')?.settings.stores).toContain('newStore')
  expect(publishTo('demo', 'getStore', 'newStore')).toMatchObject({
    this_store: [{ name: 'Şəki anbarı', phone: '1', settings: { active: true, branches: ['ganjaBranch'] } }],
  })
})

test('two people who change a store at the same moment both keep what they typed', async () => {
  const edit = (changes: object) => callAs('demo', 'edit.store', 'ganjaStore', changes, [], [])
  const before = root.get(Stores, 'ganjaStore')
  await edit({ contactPerson: { name: 'Nigar', note: 'Mornings' } })
  // Each edit names only the fields it touches, so the name from the first has to outlive the
  // second. The undefined note clears it; toEqual takes such a key for a missing one.
  await edit({ contactPerson: { phone: '050 111 22 33', note: undefined }, settings: { active: false } })
  expect(root.get(Stores, 'ganjaStore')).toEqual({
    ...before,
    contactPerson: { ...before?.contactPerson, name: 'Nigar', phone: '050 111 22 33' },
    settings: { ...before?.settings, active: false },
  })
})

test('a store is deleted once nothing lies there; empty places go along', async () => {
  await expect(callAs('demo', 'delete.store', 'centralStore')).rejects.toThrow('storeHasProduct')
  expect(root.get(Stores, 'centralStore')).toBeDefined()

  const [product] = root.table(Products).find({ multiVariant: false })
  // A row with count 0 names the store but holds no goods, so it must not stop the deletion as the
  // stock of centralStore does.
  const empty = { _id: 'row', store: 'newStore', count: 0, active: true }
  root.transaction(() => root.change(Products, product!._id, { stores: [...(product!.stores ?? []), empty] }))
  await callAs('demo', 'delete.store', 'newStore')
  expect(root.get(Stores, 'newStore')).toBeUndefined()
  expect(root.get(Products, product!._id)?.stores).toEqual(product!.stores)
  expect(root.get(Branches, 'ganjaBranch')?.settings.stores).toEqual(['ganjaStore'])
})
