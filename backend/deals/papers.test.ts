import { Contacts } from 'backend/contacts/kinds'
import { Files } from 'backend/files/kinds'
import { openDemo } from 'backend/testing'
import type { OfferRow } from 'model/deals/offerMethods'
import { expect, test } from 'vitest'
import { Deals, Offers, Papers } from './kinds'

const { callAs, personOf, publishTo, refuse } = await openDemo()
const root = personOf('demo')
const deal = root
  .find(Deals, { status: true, groupId: 'none' })
  .find(({ _id, contacts, company }) => contacts && company && root.lookUp(Offers, 'lead', _id).length > 0)!
const { logo } = root.tenant.profile
const paperFor = (user: string) =>
  (publishTo(user, 'leadOffers', deal._id, 0).offers as unknown as OfferRow[])[0]!.paper

test('the old logo stays for as long as a paper has it', async () => {
  await callAs('demo', 'deleteCompanyLogo')
  expect(paperFor('demo')!.sender.logo).toBe(logo)
  expect(root.get(Files, logo!)).toBeDefined()
  root.transaction(() => {
    for (const { _id } of root.find(Papers)) if (_id !== deal._id) root.change(Papers, _id, { sender: {} })
  })
  await callAs('demo', 'changeLeadStatusBack', deal._id, true)
  expect(paperFor('demo')).toBeUndefined()
  expect(root.get(Files, logo!)).toBeUndefined()
  await callAs('demo', 'changeLeadStatusCompleted', deal._id, new Date())
})

test('who buys stands on the paper for those alone who may know it, also once he is deleted', async () => {
  const { contactname } = root.get(Contacts, deal.contacts!)!
  root.transaction(() => root.change(Contacts, deal.contacts!, { groupId: 'managers', followers: [] }))
  const shown = () => ['demo', 'manager', 'seller'].map(user => paperFor(user)!.contact)
  expect(shown()).toEqual([contactname, contactname, undefined])
  await callAs('demo', 'removeContact', deal.contacts)
  expect(shown()).toEqual([contactname, contactname, undefined])
  refuse('managers', 'deals', 'contacts')
  expect(shown()).toEqual([contactname, undefined, undefined])
})

test('what was not known when a deal was won may still be filled in', async () => {
  await callAs('demo', 'changeLeadStatusBack', deal._id, true)
  await callAs('demo', 'editLeadProfileOther', deal._id, { voen: '' })
  await callAs('demo', 'changeLeadStatusCompleted', deal._id, new Date())
  for (const voen of ['1400', '1500']) await callAs('demo', 'editLeadProfileOther', deal._id, { voen })
  expect(paperFor('demo')!.voen).toBe('1400')
})
