/*
 * Checks that tidying up leaves the past alone. The setup picks a sale, contacts and companies
 * from the demo data and adds the deals, settings and filter that the cases need. Each case then
 * takes a snapshot of what people look up, makes one change and compares a second snapshot with
 * the first. All cases share one backend, so their changes add up in the order of the table, and
 * the last test needs the store and the branch of the sale to be gone.
 */
import type { CallError } from 'live/CallError'
import type { Document } from 'live/selector'
import type { OfferItem, OfferRecord } from 'model/deals/offers'
import { defaultCurrencyId } from 'model/platform/codes'
import { endOfDay, startOfDay } from 'model/platform/dates'
import type { StockRow } from 'model/products/products'
import { withStock } from 'model/products/stock'
import { expect, test } from 'vitest'
import { ClientCompanies } from './companies/kinds'
import { Contacts } from './contacts/kinds'
import { Deals, Offers } from './deals/kinds'
import { demoTenant } from './demo/people'
import { Calls, IncomingEmails, SentEmails, withKey } from './platform/correspondence'
import type { Entry } from './platform/entries'
import { type Kind, UserGroups } from './platform/kinds'
import { Products } from './products/kinds'
import { paidByProject } from './record/payments'
import { callerOf } from './staged/reach'
import { openDemo } from './testing'

const { backend, callAs, personOf, publishTo } = await openDemo()

const day = 86_400_000
/**
 * The interval ends with yesterday, so whatever is dated today, while the tests run, falls outside
 * it.
 */
const dateInterval = { start: startOfDay(new Date(Date.now() - 365 * day)), end: endOfDay(new Date(Date.now() - day)) }
const year = { dateInterval, currency: defaultCurrencyId }

/**
 * Reads the store directly, not through a person, so no one's rights narrow what the setup finds.
 */
const table = <Doc extends Document>(kind: Kind<Doc>) => backend.store.table(kind, demoTenant)
const paid = paidByProject(personOf('demo'))
/**
 * Its project has payments, which is why removing either the deal or the project has to be refused
 * below.
 */
const paidDeal = table(Deals)
  .find({ status: true })
  .find(deal => paid.has(deal.project_id!))!

/**
 * One item serves two cases: its tax gets another rate, and its store is deleted.
 */
const isFromGanja = ({ store, tax_type }: OfferItem) => store === 'ganjaStore' && !!tax_type
const soldIn = (offer: OfferRecord) => table(Deals).get(offer.lead)!
/**
 * The deal needs a company as well, since a later case removes the company that bought.
 */
const sale = table(Offers)
  .find()
  .find(offer => soldIn(offer).status && soldIn(offer).company && offer.products.some(isFromGanja))!
const { contacts, company } = soldIn(sale)
const sold = sale.products.find(isFromGanja)!
// A store is deleted once nothing is left in it.
backend.store.database.transaction(() => {
  // Only the rows of ganjaStore go down to 0; those of other stores keep their counts. With goods
  // left, the store could not be deleted and its case would fail.
  const emptied = (rows: StockRow[]) => rows.map(row => (row.store === 'ganjaStore' ? { ...row, count: 0 } : row))
  for (const product of table(Products).find()) backend.store.database.put(table(Products), withStock(product, emptied))
})

const demo = personOf('demo')
/** With calls, and of a company that is not the buyer. What somebody is about to buy is no matter of the past. */
const caller = demo.find(Contacts).find(contact => {
  // One call is enough to give the history something to show. Its number must lead to no deals, or
  // the contact would be in the middle of buying.
  const [call] = demo.entries(Calls).lookUp(withKey(contact._id))
  return call && contact.company && contact.company !== company && callerOf(demo, call.number).leads.length === 0
})!
const ofCaller = { kind: 'contact', id: caller._id, pageNum: 1, limit: 30 }
/** A deal is followed through its contact, and through its company once he has no number. */
const silent = demo
  .find(ClientCompanies)
  .find(({ _id, phones }) => phones.length > 0 && demo.entries(Calls).lookUp(withKey(_id)).length === 0)!
/**
 * A copy of the sold deal for another buyer. It has an id of its own, so the offers of the
 * original, which name their deal by id, do not count for it, and it belongs to no project.
 */
const bought = { ...soldIn(sale), _id: 'bought', contacts: caller._id, company: silent._id, project_id: undefined }
/**
 * He has calls, and his employer is neither the buyer nor the company of the caller, so removing
 * him does not mix with the cases about those two.
 */
const leaver = demo
  .find(Contacts)
  .find(
    ({ _id, company: employer }) =>
      employer && ![company, caller.company].includes(employer) && demo.entries(Calls).lookUp(withKey(_id)).length > 0,
  )!
demo.transaction(() => {
  demo.insert(Deals, bought)
  // Without a company, this deal has only its contact to lead to calls, and that contact is
  // removed later.
  demo.insert(Deals, { ...bought, _id: 'left', contacts: leaver._id, company: undefined })
})

/** What people look up about days gone by. */
const looks: [name: string, ...args: unknown[]][] = [
  ['lead_statistics', { ...year, status: 'successful' }],
  ['lead_statistics', { ...year, status: 'successful', groupOption: 'by_users' }],
  ['pipeline_statistics', { ...year, status: 'successful' }],
  ['income_statistics', { ...year, status: 'all', lead: true }],
  ['expense_statistics', { ...year, status: 'all', lead: true }],
  ['call_statistics', { ...year, status: 'all' }],
  ['email_statistics', { ...year, status: 'received', groupOption: 'by_users' }],
  ['email_statistics', { ...year, status: 'sent', groupOption: 'by_status' }],
  ['debt', year],
  ['callHistoryByNumber', ofCaller],
  ['callHistoryByNumber', { ...ofCaller, kind: 'company', id: caller.company }],
  ['callHistoryByNumber', { ...ofCaller, kind: 'deal', id: 'bought' }],
  ['all.salesGoalForDashboard', year],
  ['all.salesGoalForDashboard', { ...year, user: 'demoUsermurad' }],
  ['leadOffers', sale.lead, 0],
  ['productHistory', 1, 100, sold._id],
]
/**
 * Everything is asked anew at each call, so two results differ only if something that people see
 * has changed in between.
 */
const past = () => [...looks.map(([name, ...args]) => publishTo('demo', name, ...args)), ...namings()]

/**
 * An answer holds its rows under a name that differs by publication, so this takes the first
 * value, whatever its key.
 */
const rows = (username: string, name: string, ...args: unknown[]) =>
  Object.values(publishTo(username, name, ...args))[0] as { _id: string; [field: string]: unknown }[]

/** Settings that take the place of others, and what lives on them. */
const [hidden] = demo.find(Deals, { groupId: 'sellers', status: null })
// The deal goes before any snapshot is taken. Its journal is then read as seller, who must see the
// same entries even when sellers has given way to stock.
callAs('demo', 'removeLead', hidden!._id)
// The new group gets the same access as sellers, so that those who move into it lose no rights
// that would change what they see.
callAs('demo', 'addNewGroup', 'Anbar', demo.get(UserGroups, 'sellers')!.access, 'stock')
callAs('demo', 'addNewContactSources', 'Yarmarka', 'fair')
callAs('demo', 'addLine', { _id: 'counted', name: 'Sınaq' }, 'sales')
const conditions = [{ pipe: 'sales', line: 'counted' }]
// The card counts the new stage, and this is what makes its deletion fail with settings.isCounted.
callAs('demo', 'add.widget', { _id: 'card', name: 'Sınaqlar', analyticType: 'leadOffer', conditions })
/**
 * The condition names the group by its id. Once stock replaces sellers, the filter still has to
 * count the same projects.
 */
const ofSellers = {
  _id: 'group',
  mainType: 'project',
  field: 'groupId',
  condition: 'notIncluded',
  queryValue: 'sellers',
}
const filter = { _id: 'ofSellers', name: 'Satış', type: 'project', groupId: 'none', allConditions: [ofSellers] }
callAs('demo', 'add.filter', filter)

/**
 * Keeps the companies next to the id of each call, so a call that stays but loses its company
 * shows up as a difference.
 */
const callsOf = (kind: string, id: unknown) =>
  rows('demo', 'callHistoryByNumber', { ...ofCaller, kind, id }).map(({ _id, companies }) => [_id, companies])

/** What calls, records, filters and the journal say by the names of others. */
const namings = () => [
  callsOf('company', leaver.company),
  callsOf('deal', 'left'),
  rows('demo', 'getLeads', 100, 0, {}, {}).map(({ _id, custom }) => [_id, custom]),
  rows('demo', 'getProjects', 100, 0, {}, {}).map(({ _id, contactSource }) => [_id, !!contactSource]),
  rows('demo', 'all.filters', 'project').map(each =>
    callAs('demo', 'getSearchProjectsCount', { ...each, filterSearch: true }),
  ),
  rows('seller', 'journal', 100, 'none', '', hidden!._id).map(({ _id }) => _id),
]

const nobody = { group_data: [], groups_id: [] }
/**
 * Takes one option away from the field, though deals may have chosen it; their custom values are
 * part of the snapshot.
 */
const withoutPickup = { name: 'Çatdırılma', options: [], removed: ['ownPickup'] }

/**
 * Looks in the same interval as the statistics, so the mails removed are ones that
 * email_statistics covers.
 */
const emailsIn = (kind: typeof IncomingEmails | typeof SentEmails) =>
  demo
    .entries<Entry>(kind as never)
    .newest({ key: demo.id, period: dateInterval }, 0, 20)
    .map(({ _id }) => _id)

/** What people tidy up; a text names the reason why it is refused. */
const changes: Record<string, { call: [name: string, ...args: unknown[]]; refused?: string }> = {
  'a deal whose project is paid': { call: ['removeLead', paidDeal._id], refused: 'lead.hasMoney' },
  'a paid project of a deal': { call: ['removeProjects', [paidDeal.project_id]], refused: 'project.hasMoney' },
  'mails that came': { call: ['email.remove', emailsIn(IncomingEmails)] },
  'mails that left': { call: ['sentEmail.remove', emailsIn(SentEmails)] },
  'the numbers of a contact': { call: ['editContactPhones', caller._id, { phones: [], emails: [] }] },
  'where a contact works': { call: ['editContactCompanyName', caller._id, null] },
  'somebody who has left a company': { call: ['removeContact', leaver._id] },
  'an employee with sales goals': { call: ['removeUser', 'demoUsermurad'] },
  'the rate of a tax': { call: ['tax.edit', { name: 'VAT', percent: 99 }, sold.tax_type] },
  'the name of the company': { call: ['companyEdit', { companyname: 'Renamed' }, { bankvoen: '1' }, null] },
  'the logo of the company': { call: ['deleteCompanyLogo'] },
  'the company that bought': { call: ['removeCompany', company] },
  'the contact who bought': { call: ['removeContact', contacts] },
  'the branch that sold': { call: ['delete.branch', sold.branch] },
  'the store that sold': { call: ['delete.store', sold.store] },
  'an option of an additional field': {
    call: ['editCustomField', 'leads', 'dealDelivery', withoutPickup, nobody],
  },
  'a source': { call: ['removeContactSources', 'exhibition', 'fair'] },
  'a user group': { call: ['delete_user_group', 'sellers', 'stock'] },
  'a stage that a card counts': { call: ['deleteLine', 'sales', 'counted'], refused: 'settings.isCounted' },
}

test.each(Object.entries(changes))('%s: days gone by stay as they were', async (_, { call, refused }) => {
  // Taken anew for each case, after the changes of those before it, so a case answers only for its
  // own change.
  const before = past()
  let reason: unknown
  try {
    await callAs('demo', ...call)
  } catch (refusal) {
    reason = (refusal as CallError).error
  }
  // Without a refusal both sides are undefined. So one line catches a change that is refused
  // unexpectedly as well as one that should have been refused and was not.
  expect(reason).toEqual(refused && expect.objectContaining({ text: refused }))
  // This holds for refused changes too: they must not leave anything half done.
  expect(past()).toEqual(before)
})

test('a reopened sale takes its goods from what is there by now', async () => {
  // Store and branch were deleted by cases above, so this test has to come last. Reopening must
  // not bring back places that no longer exist.
  await callAs('demo', 'changeLeadStatusBack', sale.lead, true)
  // Read again from the table, as sale still holds the offer from before all changes.
  const { products } = table(Offers).get(sale._id)!
  const places = products.flatMap(({ store, branch }) => [store, branch])
  expect(places).not.toContain(sold.store)
  expect(places).not.toContain(sold.branch)
})
