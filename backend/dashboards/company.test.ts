/*
 * Checks the figures of the company dashboard against the records and lists of the demo account,
 * and checks who may ask for them. `totalOf` asks a feed and boils its figures down to one count
 * and one amount. The tests share one demo and some of them change it, so their order matters: the
 * last one takes a right away and doesn't give it back.
 */
import { Notes } from 'backend/activity/kinds'
import { Deals, Offers } from 'backend/deals/kinds'
import { Projects } from 'backend/projects/kinds'
import { openDemo } from 'backend/testing'
import { companyFigures } from 'model/dashboards/companyFigures'
import { defaultCurrencyId } from 'model/platform/codes'
import { startOfDay } from 'model/platform/dates'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { sumOf } from 'model/platform/prices'
import type { ProjectRecord } from 'model/projects/projects'
import type { StagedRow } from 'model/staged/rows'
import type { StatisticsResult } from 'model/statistics/statistics'
import { expect, test } from 'vitest'

const { callAs, personOf, publishTo, refuse } = await openDemo()
const demo = personOf('demo')
const day = 86_400_000
/**
 * Runs from the start of the day 90 days ago to the start of today, so it doesn't shift while the
 * tests run.
 */
const dateInterval = { start: startOfDay(Date.now() - 90 * day), end: startOfDay(Date.now()) }
const query = { dateInterval, currency: defaultCurrencyId }

function totalOf(feed: string, more: object = {}) {
  const { statistics } = publishTo('demo', feed, { ...query, ...more }) as { statistics: [StatisticsResult] }
  const { result } = statistics[0]
  const sum = (field: 'count' | 'amount') => result.reduce((sum, figure) => sum + (figure[field] ?? 0), 0)
  // Rounds to two decimals, since adding fractions leaves remainders: 0.1 + 0.2 becomes 0.3 again.
  // A figure without an amount counts as 0.
  return { count: sum('count'), amount: Math.round(100 * sum('amount')) / 100 }
}

const open = { status: 'null', currency: defaultCurrencyId }

test.each([
  ['allCurrOpenLeads', {}, open],
  [
    'allCurrOpenLeads',
    { pipe: 'sales', user: 'demoUserseller' },
    { ...open, lead_pipeline: 'sales', responsibleUser: 'demoUserseller' },
  ],
  ['leadsWithoutTask', {}, { ...open, task_count: { $in: [null, 0] } }],
])('%s with %j has as many deals as the list that it leads to', (feed, more, search) => {
  // Each row names a feed, what is added to its query, and the search that must find as many
  // deals.
  const { count } = totalOf(feed, more)
  expect(count).toBeGreaterThan(0)
  expect(callAs('demo', 'getSearchLeadsCount', search)).toBe(count)
})

test('a won deal owes as long as its payments can be booked, in the list, the search and the figures alike', async () => {
  // Picks an open deal with a budget, without a project and without offers, so that at first
  // nothing ties it to payments.
  const { _id, budget } = demo
    .find(Deals, { status: null, currency: defaultCurrencyId })
    .find(({ _id, project_id, budget }) => !project_id && budget > 0 && demo.lookUp(Offers, 'lead', _id).length === 0)!
  const [{ line }] = demo.find(Projects) as [ProjectRecord]
  // Other deals may owe already; what they owe is taken off later, so only the chosen deal shows
  // in `figure`.
  const before = totalOf('debt').amount
  // Reads the debt in three ways: in the deal's row, by the number of deals that the search finds,
  // and in the dashboard's total.
  const debts = () => {
    const rows = publishTo('demo', 'getLeads', 100, 0, { createdAt: -1 }, {}).all_leads as StagedRow[]
    const row = rows.find(each => each._id === _id)
    const found = callAs('demo', 'getSearchLeadsCount', { debtStatus: true, currency: defaultCurrencyId })
    return { row: row!.debt, found, figure: sumOf([totalOf('debt').amount, -before]) }
  }
  const { found } = debts()
  // Without a debt all three stand as at the start. With one, the row and the figure show the
  // whole budget, as nothing is paid, and the search finds one deal more.
  const [nothing, all] = [
    { row: undefined, found, figure: 0 },
    { row: budget, found: (found as number) + 1, figure: budget },
  ]
  const win = (project?: object) => callAs('demo', 'changeLeadStatusCompleted', _id, dateInterval.end, project)
  const reopen = () => callAs('demo', 'changeLeadStatusBack', _id, true)

  // Won without a project, the deal owes nothing. Won again with the project `'work'` it owes its
  // budget, which goes when the project is removed and comes back with a new one.
  await win()
  expect(debts()).toEqual(nothing)
  // The deal has to be open again before it can be won a second time with a project.
  await reopen()
  await win({ _id: 'work', line })
  expect(debts()).toEqual(all)
  await callAs('demo', 'removeProject', 'work')
  expect(debts()).toEqual(nothing)
  await reopen()
  await win({ _id: 'again', line })
  expect(debts()).toEqual(all)
})

test('money of deals and all other money is all there is; a pipeline has its part of the first', () => {
  const money = (more: object) => totalOf('income_statistics', { status: 'all', ...more })
  const [all, ofDeals, others] = [money({}), money({ lead: true }), money({ lead: false })]
  const pipelines = ['sales', 'wholesale'].map(pipe => money({ lead: true, pipe }))
  expect([ofDeals.count > 0, others.count > 0]).toEqual([true, true])
  // Every payment belongs to exactly one side: one counted twice or left out would break the sum.
  expect(ofDeals.count + others.count).toBe(all.count)
  expect(pipelines.reduce((sum, { count }) => sum + count, 0)).toBe(ofDeals.count)
})

test('notes are counted by what they hang on, and by who wrote them', () => {
  const written = demo.find(Notes).filter(({ createdAt }) => createdAt >= query.dateInterval.start)
  expect(totalOf('note_statistics').count).toBe(written.length)
  // The same span of time as above, so only the author makes the difference.
  const own = written.filter(({ user_id }) => user_id === 'demoUserseller')
  expect(totalOf('note_statistics', { user: 'demoUserseller' }).count).toBe(own.length)
})

// Runs over the keys of `companyFigures`, so a feed added there is covered without a new test.
test.each(Object.keys(companyFigures))('%s is refused without the right to the company', feed => {
  expect(() => publishTo('seller', feed, query)).toThrow(
    expect.objectContaining({ error: TolvanErrorReasons.accessDenied }),
  )
})

test('whoever has nothing but a dashboard of his own counts his own, whatever his browser asks for', () => {
  // The own figures are fetched while the right to statistics still stands and serve as the
  // measure afterwards.
  const incomesOf = (user?: string) => publishTo('seller', 'income_statistics', { ...query, status: 'all', user })
  const { statistics: own } = incomesOf('demoUserseller') as { statistics: [StatisticsResult] }
  // From here on, asking for nobody or for somebody else must give the same result as asking for
  // oneself.
  refuse('sellers', 'statistics', 'show')
  for (const user of [undefined, 'demoUsermurad'])
    expect(incomesOf(user)).toMatchObject({ statistics: [{ result: own[0].result }] })
})
