import { Deals, Offers } from 'backend/deals/kinds'
import { Tenants } from 'backend/platform/kinds'
import { Products } from 'backend/products/kinds'
import { openDemo } from 'backend/testing'
import { expect, test } from 'vitest'
import { Branches, LegalEntities, Stores, Suppliers } from './kinds'

const { callAs, personOf, publishTo } = await openDemo()
const root = personOf('demo')
const settingsOf = (id: string) => root.get(Branches, id)?.settings

test('two people change one branch at the same moment; links to stores that one of them does not see stay', async () => {
  root.transaction(() => root.change(Stores, 'oldStore', { groupId: 'sellers', responsibleUser: undefined }))
  expect(publishTo('manager', 'getBranch', 'bakuBranch')).toMatchObject({
    this_branch: [{ settings: { stores: ['centralStore'] } }],
  })

  await callAs('manager', 'edit.branch', 'bakuBranch', { phone: '1' }, ['centralStore'], ['ganjaStore'])
  await callAs('demo', 'edit.branch', 'bakuBranch', { settings: { active: false } }, [], [])
  expect(root.get(Branches, 'bakuBranch')).toMatchObject({
    phone: '1',
    settings: { legalEntity: 'tradeEntity', active: false, stores: ['oldStore', 'ganjaStore'] },
  })
  // A store that is gone meanwhile is refused, and told from the other fields.
  await expect(
    async () => await callAs('demo', 'edit.branch', 'bakuBranch', { phone: '2' }, [], ['gone']),
  ).rejects.toMatchObject({ reason: 'settings.stores' })
  expect(root.get(Branches, 'bakuBranch')?.phone).toBe('1')
})

test('what is deleted is named by nothing any more, and people read before how much that concerns', async () => {
  const product = root.table(Products).find({ supplier: 'teaSupplier' })
  expect(product.length).toBeGreaterThan(0)
  expect(publishTo('demo', 'namedBy', 'supplier', 'teaSupplier')).toEqual({
    named_by: [{ _id: 'products', count: product.length }],
  })
  await callAs('demo', 'delete.supplier', 'teaSupplier')
  expect(root.get(Suppliers, 'teaSupplier')).toBeUndefined()
  expect(root.get(Products, product[0]!._id)).toEqual({ ...product[0], supplier: undefined })

  expect(publishTo('demo', 'namedBy', 'legalEntity', 'ganjaEntity')).toEqual({
    named_by: [{ _id: 'branches', count: 1 }],
  })
  await callAs('demo', 'delete.legalEntity', 'ganjaEntity')
  expect(root.get(LegalEntities, 'ganjaEntity')).toBeUndefined()
  expect(settingsOf('ganjaBranch')).toEqual({ stores: ['ganjaStore'], active: true })

  const offers = root.lookUp(Offers, 'products.branch', 'ganjaBranch')
  const closed = offers.filter(({ lead }) => root.get(Deals, lead)!.status !== null)
  const count = offers.length - closed.length
  expect(Math.min(count, closed.length)).toBeGreaterThan(0)
  expect(publishTo('demo', 'namedBy', 'branch', 'ganjaBranch').named_by).toContainEqual({ _id: 'offers', count })
  await callAs('demo', 'delete.branch', 'ganjaBranch')
  expect(root.lookUp(Offers, 'products.branch', 'ganjaBranch')).toEqual(closed)
})

test('the company keeps what was not sent, and takes only a logo that the person has uploaded', async () => {
  const before = root.tenant
  await callAs('manager', 'companyEdit', { companyname: 'Xəzər Evi' }, { swift: 'AIIBAZ2X' }, null)
  expect(root.get(Tenants, root.tenantId)).toEqual({
    ...before,
    name: 'Xəzər Evi',
    bankRequisite: { ...before.bankRequisite, swift: 'AIIBAZ2X' },
  })
  await expect(async () => await callAs('manager', 'companyEdit', {}, {}, 'fileOfAnother')).rejects.toThrow()
  // Deals and goals would have none.
  for (const currency of ['gone', 'none', ''])
    await expect(async () => await callAs('manager', 'companyEdit', { currency }, {}, null)).rejects.toThrow()
  await expect(async () => await callAs('newcomer', 'companyEdit', {}, {}, null)).rejects.toThrow()
})
