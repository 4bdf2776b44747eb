/*
 * These tests follow the paper that a closed deal keeps: who stands on it, who may read it, and
 * what later edits do to it. The calls go through `callAs` as a client would make them, and the
 * result is read back through the `leadOffers` publication or from the tables. All tests work on
 * one demo company, and the first four share one deal, so they depend on their order. A test that
 * reopens the deal closes it again, because an open deal has no paper.
 */
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Files } from 'backend/files/kinds'
import { Projects } from 'backend/projects/kinds'
import { openDemo } from 'backend/testing'
import type { OfferRow } from 'model/deals/offerMethods'
import { expect, test } from 'vitest'
import { Deals, Offers, Papers } from './kinds'

const { callAs, personOf, publishTo, refuse } = await openDemo()
const root = personOf('demo')
/**
 * It needs a contact and a company for the buyer's names, and at least one offer, since the paper
 * is read from the rows of the offers.
 */
const deal = root
  .find(Deals, { status: true, groupId: 'none' })
  .find(({ _id, contacts, company }) => contacts && company && root.lookUp(Offers, 'lead', _id).length > 0)!
/**
 * Taken before the first test deletes the logo, since the file is looked up by this id afterwards.
 */
const { logo } = root.tenant.profile
/**
 * Each row of the publication carries the paper as this user may see it. It is undefined while the
 * deal is open.
 */
const paperFor = (user: string) =>
  (publishTo(user, 'leadOffers', deal._id, 0).offers as unknown as OfferRow[])[0]!.paper

test('the old logo stays for as long as a paper has it', async () => {
  await callAs('demo', 'deleteCompanyLogo')
  expect(paperFor('demo')!.sender.logo).toBe(logo)
  expect(root.get(Files, logo!)).toBeDefined()
  // Emptying the sender of the other papers leaves this deal's paper as the last one that holds
  // the logo.
  root.transaction(() => {
    for (const { _id } of root.find(Papers)) if (_id !== deal._id) root.change(Papers, _id, { sender: {} })
  })
  // Reopening removes the paper together with its files, so the logo goes now and not when the
  // company deleted it.
  await callAs('demo', 'changeLeadStatusBack', deal._id, true)
  expect(paperFor('demo')).toBeUndefined()
  expect(root.get(Files, logo!)).toBeUndefined()
  await callAs('demo', 'changeLeadStatusCompleted', deal._id, new Date())
})

test('who buys stands on the paper for those alone who may know it, also once he is deleted', async () => {
  const { contactname } = root.get(Contacts, deal.contacts!)!
  // With the contact in the managers' group and without followers, the seller no longer gets to
  // see the name.
  root.transaction(() => root.change(Contacts, deal.contacts!, { groupId: 'managers', followers: [] }))
  const shown = () => ['demo', 'manager', 'seller'].map(user => paperFor(user)!.contact)
  expect(shown()).toEqual([contactname, contactname, undefined])
  await callAs('demo', 'removeContact', deal.contacts)
  expect(shown()).toEqual([contactname, contactname, undefined])
  // Hiding the field on deals is enough to take the name from the manager, although he could see
  // the contact itself.
  refuse('managers', 'deals', 'contacts')
  expect(shown()).toEqual([contactname, undefined, undefined])
})

test('a paper follows whoever corrects the deal, and keeps what others change around it', async () => {
  const paper = () => {
    const { contact, company, voen } = paperFor('demo')!
    return [contact, company, voen]
  }
  const [contactname] = paper()
  const [right, wrong] = root.find(ClientCompanies, { groupId: 'none' })
  await callAs('demo', 'editLeadCompany', deal._id, wrong!._id)
  // The second number shows that a correction made on the deal replaces a number already printed.
  for (const voen of ['1400', '1500']) await callAs('demo', 'editLeadProfileOther', deal._id, { voen })
  expect(paper()).toEqual([contactname, wrong!.companyname, '1500'])
  await callAs('demo', 'editLeadCompany', deal._id, right!._id)
  // Renaming the company's card does not touch the paper: it keeps the name from when the deal got
  // this company.
  await callAs('demo', 'editCompanyName', right!._id, 'Renamed')
  expect(paper()).toEqual([contactname, right!.companyname, '1500'])
  // The edit after the removal writes the paper anew when the company can no longer be looked up,
  // and the name must survive that.
  await callAs('demo', 'removeCompany', right!._id)
  await callAs('demo', 'editLeadProfileOther', deal._id, { voen: '' })
  expect(paper()).toEqual([contactname, right!.companyname, ''])
  await callAs('demo', 'editLeadCompany', deal._id, wrong!._id)
  await callAs('demo', 'editLeadCompany', deal._id, null, wrong!._id)
  expect(paper()).toEqual([contactname, undefined, ''])
})

test('what the company lacked when a deal was closed comes onto its paper later, and stays', async () => {
  const edit = (bankvoen: string) => callAs('demo', 'companyEdit', {}, { bankvoen }, null)
  await callAs('demo', 'changeLeadStatusBack', deal._id, true)
  // The deal is closed while the tax number is empty, so its paper starts with that gap.
  await edit('')
  await callAs('demo', 'changeLeadStatusCompleted', deal._id, new Date())
  const { name } = root.tenant
  // One edit renames the company and tells the number. Only the gap is filled: the paper gets '14'
  // but keeps the old name, and the '15' that follows finds no gap.
  await callAs('demo', 'companyEdit', { companyname: 'Renamed' }, { bankvoen: '14' }, null)
  await edit('15')
  expect(paperFor('demo')!.sender).toEqual({ name, voen: '14' })
})

test.each(['company', 'project'])(
  'a tax number that is told after the sale comes onto the paper from the card of the %s, and is corrected from there',
  async card => {
    const sold = root
      .find(Deals, { status: true })
      .find(({ _id, ...sale }) => sale.company && sale.project_id && root.lookUp(Offers, 'lead', _id).length > 0)!
    const { _id, company = '', project_id = '' } = sold
    root.transaction(() => {
      // The number is emptied on the deal, its paper, the project and the company, so that
      // whatever turns up later can only come from the card under test.
      root.change(Deals, _id, { voen: '' })
      root.change(Papers, _id, { voen: undefined })
      root.change(Projects, project_id, { voen: undefined })
      root.change(ClientCompanies, company, { voen: undefined })
    })
    const numbers = (voen: string) => {
      if (card === 'company') callAs('demo', 'editCompanyProfileOther', company, { voen })
      else callAs('demo', 'editProjectProfileOther', project_id, { voen })
      // Whoever edits something else of the deal has not checked its buyer.
      callAs('demo', 'editLeadProfileOther', _id, { tagIds: [] })
      const [offer] = publishTo('demo', 'leadOffers', _id, 0).offers as unknown as OfferRow[]
      return [root.wants(Deals, _id).voen, offer!.paper!.voen]
    }
    // Each call gives the deal's number and the paper's. The paper has none of its own yet and
    // shows the deal's, which is why '15' can still replace '14'.
    expect([numbers('14'), numbers('15')].flat()).toEqual(['14', '14', '15', '15'])
    // What it was closed with stays.
    await callAs('demo', 'changeLeadStatusBack', _id, true)
    await callAs('demo', 'changeLeadStatusCompleted', _id, new Date())
    // Closing again printed '15' on the paper, and a printed number is no longer changed from the
    // cards.
    expect(numbers('16')).toEqual(['15', '15'])
  },
)
