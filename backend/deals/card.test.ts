/*
 * Tests how a deal is corrected and what goes along with it: its company and tax number, its
 * project, its offers and its journal. Calls are made as users with different rights, and the
 * outcome is read through me. All tests share one backend that nothing resets, so rights taken
 * away in one stay away in those below, and changes to the deals picked at the top are carried on.
 * The order of the tests therefore matters.
 */
import { Journal } from 'backend/activity/kinds'
import { ClientCompanies } from 'backend/companies/kinds'
import { Projects } from 'backend/projects/kinds'
import { Tasks } from 'backend/tasks/kinds'
import { openDemo } from 'backend/testing'
import type { CallError } from 'live/CallError'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { expect, test } from 'vitest'
import { Deals, Offers } from './kinds'

const { callAs, personOf, publishTo, refuse } = await openDemo()
const me = personOf('demo')
/**
 * The ids of the deals that have an offer, which is what tells the three deals below apart.
 */
const offered = new Set(me.find(Offers).map(({ lead }) => lead))
const free = me.find(Deals, { status: null }).find(({ _id }) => !offered.has(_id))!
const bound = me.find(Deals, { status: null }).find(({ _id }) => offered.has(_id))!
const closed = me.find(Deals, { status: true }).find(({ _id }) => !offered.has(_id))!
/**
 * Gives the reason of a refusal, or undefined where the call went through.
 */
const refusal = (name: string, ...args: unknown[]) => {
  try {
    callAs('demo', name, ...args)
  } catch (error) {
    return (error as CallError).error
  }
}

test('an amount is changed only where the deal is open and no offer says it; a name anywhere', () => {
  expect(refusal('editLeadName', 'Free', free._id, 33.4)).toBe(undefined)
  expect(refusal('editLeadName', 'Bound', bound._id, 33.4)).toBe('currency_and_budget_only_edited_offer')
  expect(refusal('editLeadName', 'Closed', closed._id, 33.4)).toBe(TolvanErrorReasons.alreadyWon)
  expect(refusal('editLeadName', 'Closed', closed._id)).toBe(undefined)
  // A refused call leaves nothing behind: the second deal keeps its old name, too, though only the
  // amount stood in the way.
  expect([free, bound, closed].map(({ _id }) => me.wants(Deals, _id))).toMatchObject([
    { leadname: 'Free', budget: 33.4, currency: free.currency },
    { leadname: bound.leadname, budget: bound.budget },
    { leadname: 'Closed', budget: closed.budget },
  ])
})

test('taking a company away leaves the one that a colleague has chosen meanwhile', () => {
  const [one, other] = me.find(ClientCompanies).map(({ _id }) => _id)
  // The last argument is the company that the browser showed when the change was made.
  callAs('demo', 'editLeadCompany', free._id, one, free.company)
  callAs('manager', 'editLeadCompany', free._id, other, one)
  // He takes away the first company, but the deal has another by now, so nothing happens. Only the
  // next call, which names the company that is really there, clears it.
  callAs('demo', 'editLeadCompany', free._id, null, one)
  expect(me.wants(Deals, free._id).company).toBe(other)
  callAs('demo', 'editLeadCompany', free._id, null, other)
  expect(me.wants(Deals, free._id).company).toBe(undefined)
})

test('the tax number of a company comes and goes with it, one that was typed stays', () => {
  const [one, other] = me.find(ClientCompanies)
  // Written directly, so that the test starts from known numbers: one company with a number, one
  // with an empty one, and a deal with neither number nor company.
  me.transaction(() => {
    me.change(ClientCompanies, one!._id, { voen: '0014' })
    me.change(ClientCompanies, other!._id, { voen: '' })
    me.change(Deals, free._id, { voen: undefined, company: undefined })
  })
  // Chooses a company, or takes it away with null, and gives the number that the deal has
  // afterwards.
  const numberWith = (company: string | null, seen?: string) => {
    callAs('demo', 'editLeadCompany', free._id, company, seen)
    return me.wants(Deals, free._id).voen
  }
  // The number changes with the company each time, also to an empty one and back.
  expect([numberWith(one!._id), numberWith(other!._id), numberWith(one!._id)]).toEqual(['0014', '', '0014'])
  callAs('demo', 'editLeadProfileOther', free._id, { voen: '0099' })
  // The typed 0099 stays while the company remains and when it is taken away, since it is not the
  // number of that company. Choosing a company anew then brings 0014.
  expect([numberWith(one!._id), numberWith(null, one!._id), numberWith(one!._id)]).toEqual(['0099', '0099', '0014'])
})

test('deals have the tax number of their company, also once it is corrected, unless another one was typed or they are closed', async () => {
  const company = me.find(ClientCompanies)[0]!._id
  const correct = (voen: string) => callAs('demo', 'editCompanyProfileOther', company, { voen })
  const { leadname, line, currency, contactSource } = free
  // The keys serve as the ids of the deals. What they hold is all that sets the three apart.
  const made = { follows: {}, typed: { voen: '0099' }, closed: { status: true } }
  const numbers = () => Object.keys(made).map(_id => me.wants(Deals, _id).voen)
  correct('0014')
  for (const [_id, fields] of Object.entries(made))
    await callAs('demo', 'addLead', { _id, leadname, line, currency, contactSource, company, ...fields })
  expect(numbers()).toEqual(['0014', '0099', '0014'])
  // An empty number in between must not cut the tie: the first deal becomes empty with its company
  // and still takes 0015 afterwards.
  correct('')
  expect(numbers()).toEqual(['', '0099', '0014'])
  correct('0015')
  expect(numbers()).toEqual(['0015', '0099', '0014'])
})

test('who may not see offers still learns that one says what the deal is worth', () => {
  refuse('managers', 'offers', 'show')
  // The count is 0, as he sees none of the offers, yet hasOffer stays true, because it is the
  // offer that keeps him from changing the amount.
  expect(publishTo('manager', 'thisLead', bound._id).this_lead).toMatchObject([{ hasOffer: true, offerCount: 0 }])
})

test('a deal whose project is hidden says that it has one, not what it owes, and is won again without another', () => {
  const { _id, project_id = '', company } = me.find(Deals, { status: true }).find(deal => deal.project_id)!
  // Nobody who works here is named in these fields, so nothing in them lets the manager see the
  // project.
  const hidden = { groupId: 'nobody', responsibleUser: 'none', author: 'none', followers: [], budget: 1_000_000 }
  me.transaction(() => me.change(Projects, project_id, hidden))
  callAs('demo', 'changeLeadStatusBack', _id, true)
  const [seen] = publishTo('manager', 'thisLead', _id).this_lead!
  // That there is a project is told, but not which one.
  expect(seen).toMatchObject({ hasProject: true, project_id: undefined })
  const remainsFor = (user: string) => publishTo(user, 'leadRemains', [_id]).lead_remains
  const { projectname } = me.wants(Projects, project_id)
  expect(remainsFor('demo')).toMatchObject([{ owing: { projectname, debt: expect.any(Number) } }])
  // For the same deal the administrator gets the debt and the name of the project, while the
  // manager gets neither.
  expect(remainsFor('manager')).toEqual([{ _id, hasSold: false }])
  const { line } = me.wants(Projects, project_id)
  // The manager sends a new project along, since he sees none. The deal keeps the one it has, and
  // is won again with that.
  callAs('manager', 'changeLeadStatusCompleted', _id, new Date(), { _id: 'second', line })
  expect(me.wants(Deals, _id)).toMatchObject({ status: true, project_id })

  // It goes with what he corrects. Told as his deed, he would read its name once it is deleted.
  const other = me.find(ClientCompanies).find(one => one._id !== company)!._id
  callAs('manager', 'editLeadCompany', _id, other, company)
  expect(me.wants(Projects, project_id).company).toBe(other)
  // The entry added last stands at the end. It names no user, and the tenant in place of a name.
  const told = me.entries(Journal).lookUp(project_id).at(-1)
  expect([told?.action_user, told?.action_user_name]).toEqual([undefined, me.tenant.name])
})

test('a deal and its project have one price and one buyer, whichever of them is corrected and by whom', () => {
  const { _id, budget = 0 } = closed
  const [one, other, third] = me.find(ClientCompanies)
  const { line } = me.find(Projects, { status: null })[0]!
  callAs('demo', 'changeLeadStatusBack', _id, true)
  callAs('demo', 'editLeadCompany', _id, other!._id)
  callAs('demo', 'changeLeadStatusCompleted', _id, new Date(), { _id: 'work', line })
  // From here on the seller can edit only the deal and the manager only the project, so each
  // correction has to reach a twin that its author may not edit.
  refuse('sellers', 'projects', 'edit')
  refuse('managers', 'deals', 'edit')
  const both = () =>
    [me.wants(Deals, _id), me.wants(Projects, 'work')].map(({ budget, company, voen }) => [budget, company, voen])
  // Deal and project are expected to show the very same budget, company and number.
  const twice = (...sale: unknown[]) => [sale, sale]
  const entries = (id: string) =>
    me
      .entries(Journal)
      .lookUp(id)
      .map(({ action, action_user }) => [action, action_user])
  // The deal already has entries from being reopened and won, so those are counted now and left
  // out below.
  const [toldBefore, seller, manager] = [entries(_id).length, 'demoUserseller', 'demoUsermanager']

  callAs('manager', 'editProjectName', 'Work', 'work', budget - 10)
  callAs('manager', 'editProjectProfileOther', 'work', { voen: '1200' })
  expect(both()).toEqual(twice(budget - 10, other!._id, '1200'))
  // The typed 1200 gives way here: another company brings its own number, to the project and to
  // the deal.
  callAs('manager', 'editProjectCompany', 'work', one!._id, other!._id)
  expect(both()).toEqual(twice(budget - 10, one!._id, one!.voen))
  // The amount of a won deal cannot be changed, so it is reopened before the seller corrects it.
  callAs('demo', 'changeLeadStatusBack', _id, true)
  callAs('seller', 'editLeadName', 'Sale', _id, budget - 20)
  callAs('seller', 'editLeadCompany', _id, third!._id, one!._id)
  callAs('seller', 'editLeadProfileOther', _id, { voen: '1400' })
  expect(both()).toEqual(twice(budget - 20, third!._id, '1400'))
  // Three corrections by each of the two, and either record tells all six under the name of
  // whoever made them.
  const edits = [manager, manager, manager, seller, seller, seller].map(user => ['edit', user])
  expect(entries('work')).toEqual([['add', me.id], ...edits])
  // The deal has one entry more than its project: the reopening, which came after the three edits
  // of the manager and so stands at index 3.
  expect(entries(_id).slice(toldBefore)).toEqual(edits.toSpliced(3, 0, ['lead_status_back', me.id]))

  // An offer was made for the buyer of the deal; the work may be for somebody else.
  callAs('demo', 'add.offer', { _id: 'offer', name: '0001', lead: _id, currency: closed.currency, products: [] })
  const companies = () => both().map(([, company]) => company)
  // A correction of the deal still reaches the project, since both had the same company before.
  callAs('demo', 'editLeadCompany', _id, one!._id, third!._id)
  expect(companies()).toEqual([one!._id, one!._id])
  // The other way the offer stands between them, so the deal keeps its company and the two part.
  callAs('manager', 'editProjectCompany', 'work', other!._id, one!._id)
  // The project now has another company than the deal had before, which is taken as meant, so it
  // is left as it is.
  callAs('demo', 'editLeadCompany', _id, third!._id, one!._id)
  expect(companies()).toEqual([third!._id, other!._id])
})

test('with a deal go its offers, and its tasks stay', () => {
  // Read before the deal is removed, so that each of these tasks can be looked for afterwards.
  const tasks = me.find(Tasks, { lead_id: bound._id })
  callAs('manager', 'removeLead', bound._id)
  expect(me.lookUp(Offers, 'lead', bound._id)).toEqual([])
  // Lists the tasks that are gone, so an empty list means that they all stayed.
  expect(tasks.filter(({ _id }) => !me.get(Tasks, _id))).toEqual([])
})

test('a company brings its tax number whoever chooses it, but nobody learns it by that', async () => {
  const { _id, leadname, line, currency, contactSource } = free
  const [one, other] = me.find(ClientCompanies)
  me.transaction(() => {
    me.change(ClientCompanies, one!._id, { voen: '0014' })
    me.change(ClientCompanies, other!._id, { voen: '0015' })
    me.change(Deals, _id, { voen: '0014', company: one!._id })
  })
  // Tries both ways of choosing a company, on a deal that exists and on a new one, and gives the
  // number that each has then. The id of the new deal holds the company, so a second call makes
  // another deal.
  const numbers = async (company: string) => {
    callAs('seller', 'editLeadCompany', _id, company)
    const made = { _id: `for ${company}`, leadname, line, currency, contactSource, company }
    await callAs('seller', 'addLead', made)
    return [_id, made._id].map(id => me.wants(Deals, id).voen || 'none')
  }
  refuse('sellers', 'companies', 'voen')
  // The seller may not see numbers of companies but still sees those of deals, where he could read
  // it. So none is stored, and the old 0014 goes as well.
  expect(await numbers(other!._id)).toEqual(['none', 'none'])
  for (const module of ['deals', 'projects'] as const) refuse('sellers', module, 'voen')
  // Now he sees the number on deals and projects no more than on companies, so it can be stored
  // without his learning it.
  expect(await numbers(one!._id)).toEqual(['0014', '0014'])
  callAs('seller', 'editLeadCompany', _id, other!._id)
  expect(me.wants(Deals, _id).voen).toBe('0015')
})
