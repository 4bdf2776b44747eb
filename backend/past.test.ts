import type { CallError } from 'live/CallError'
import { defaultCurrencyId } from 'model/platform/codes'
import { endOfDay, startOfDay } from 'model/platform/dates'
import { expect, test } from 'vitest'
import { demoTenant } from './demo/people'
import { Deals } from './platform/kinds'
import { paidByProject } from './record/payments'
import { openDemo } from './testing'

const { backend, callAs, personOf, publishTo } = await openDemo()

const day = 86_400_000
const dateInterval = { start: startOfDay(new Date(Date.now() - 365 * day)), end: endOfDay(new Date(Date.now() - day)) }
const year = { dateInterval, currency: defaultCurrencyId }

/** What people look up about days gone by. */
const looks: [name: string, ...args: unknown[]][] = [
  ['lead_statistics', { ...year, status: 'successful' }],
  ['lead_statistics', { ...year, status: 'successful', groupOption: 'by_users' }],
  ['pipeline_statistics', { ...year, status: 'successful' }],
  ['income_statistics', { ...year, status: 'all', lead: true }],
  ['expense_statistics', { ...year, status: 'all', lead: true }],
  ['call_statistics', { ...year, status: 'all' }],
  ['debt', year],
  ['all.salesGoalForDashboard', year],
  ['all.salesGoalForDashboard', { ...year, user: 'demoUsermurad' }],
]
const past = () => looks.map(([name, ...args]) => publishTo('demo', name, ...args))

const paid = paidByProject(personOf('demo'))
const paidDeal = backend.store
  .table(Deals, demoTenant)
  .find({ status: true })
  .find(deal => paid.has(deal.project_id!))!

/** What people tidy up; a text names the reason why it is refused. */
const changes: Record<string, { call: [name: string, ...args: unknown[]]; refused?: string }> = {
  'a deal whose project is paid': { call: ['removeLead', paidDeal._id], refused: 'lead.hasMoney' },
  'a paid project of a deal': { call: ['removeProjects', [paidDeal.project_id]], refused: 'project.hasMoney' },
  'an employee with sales goals': { call: ['removeUser', 'demoUsermurad'] },
}

test.each(Object.entries(changes))('%s: days gone by stay as they were', async (_, { call, refused }) => {
  const before = past()
  let reason: unknown
  try {
    await callAs('demo', ...call)
  } catch (refusal) {
    reason = (refusal as CallError).error
  }
  expect(reason).toEqual(refused && expect.objectContaining({ text: refused }))
  expect(past()).toEqual(before)
})
