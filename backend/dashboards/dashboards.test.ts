/*
 * Puts a handful of deals and sales goals in place of those of the demo, asks the dashboard feeds
 * about June of this year, and compares what several users get. Answers pass through asked, which
 * boils them down to short rows. The last test takes rights away from the managers on the same
 * backend, and nothing gives them back, so it has to stay behind the table of answers.
 */
import { Deals } from 'backend/deals/kinds'
import { SalesGoals } from 'backend/people/kinds'
import { Currencies } from 'backend/platform/kinds'
import { openDemo } from 'backend/testing'
import type { DealRecord } from 'model/deals/deals'
import { monthOf } from 'model/people/goals'
import { defaultCurrencyId } from 'model/platform/codes'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import type { StatisticsResult } from 'model/statistics/statistics'
import { expect, test } from 'vitest'

const { backend, personOf, publishTo, refuse } = await openDemo()
const { database } = backend.store
const demo = personOf('demo')
const [manat, dollar] = [defaultCurrencyId, demo.table(Currencies).lookUp('name', 'USD')[0]!._id]

// This month has three won deals and a lost one. Figures of last year show what a month is compared with.
const year = new Date().getFullYear()
/**
 * Noon keeps a date on its calendar day even where it is read in a time zone some hours away.
 */
const day = (month: number, day: number) => new Date(year, month - 1, day, 12)
const [deal] = demo.find(Deals)
const won = { ...deal!, status: true, createdAt: day(1, 1), currency: manat, webform: undefined }
database.transaction(() => {
  for (const { _id } of demo.find(Deals)) database.remove(demo.table(Deals), _id)
  for (const { _id } of demo.find(SalesGoals)) database.remove(demo.table(SalesGoals), _id)
  const put = (...deals: Partial<DealRecord>[]) => {
    // Fields of a deal go over those of the template, also where they are undefined: the deal from
    // the form has no end day at all. The index keeps the ids apart.
    for (const [index, deal] of deals.entries())
      database.put(demo.table(Deals), { ...won, _id: `counted${index}`, ...deal })
  }
  // In June the default currency has 100.1 + 200.2 = 300.3 won, and the 50 of May is what June is
  // compared with. The 999 must show up only where dollars are asked for.
  put(
    { responsibleUser: 'demoUserseller', budget: 100.1, endDay: day(6, 3) },
    { responsibleUser: 'demoUsermurad', budget: 200.2, endDay: day(6, 30) },
    { responsibleUser: 'demoUsermurad', budget: 999, endDay: day(6, 30), currency: dollar },
    { responsibleUser: 'demoUsermurad', budget: 50, endDay: day(5, 20) },
    { responsibleUser: 'demoUsermurad', budget: 7, endDay: day(6, 5), status: false },
    { budget: 3, createdAt: day(6, 9), endDay: undefined, status: null, webform: 'siteForm' },
    { budget: 20, createdAt: day(3, 1), endDay: day(6, 9), status: false, currency: dollar, webform: 'siteForm' },
  )
  // June of this year adds up to 500 + 300.5 = 800.5. The 9 of last year would make it 809.5 if
  // the year were not heeded.
  for (const [assigned, month, amount] of [
    ['seller', `06.${year}`, 500],
    ['murad', `06.${year}`, 300.5],
    ['murad', `06.${year - 1}`, 9],
  ] as const) {
    const goal = { _id: `${assigned}${month}`, name: 'Goal', goalType: 'wonlead' as const, count: 1 }
    const { start, end } = monthOf(month)
    database.put(demo.table(SalesGoals), {
      ...goal,
      amount,
      currency: manat,
      monthAndYear: month,
      assigned: `demoUser${assigned}`,
      startOf: start,
      endOf: end,
    })
  }
})

/**
 * Two of the deals end at the very moment at which this period ends, so the answers below hold
 * only if the end counts as within it.
 */
const june = { start: day(6, 1), end: day(6, 30) }

function asked(username: string, feed: string, query: object = {}) {
  const { statistics } = publishTo(username, feed, { dateInterval: june, ...query }) as {
    statistics: [StatisticsResult]
  }
  const [{ before, result }] = statistics
  // Goals come with an entry for each step of the year, empty ones included. Without them a row
  // here needs to name only what was counted.
  const groups = result
    .filter(({ count }) => count > 0)
    .map(({ at, group, count, amount }) => [at, group, count, amount])
  // A card that compares nothing has no such entry, which keeps it apart from one that compares
  // with 0.
  return before === undefined ? groups : [...groups, { before }]
}

// An expected row holds the place on the axis, the group, the count and the amount. May is at 4
// and June at 5.
test.each<[username: string, feed: string, query: object, answer: unknown[]]>([
  ['demo', 'won.leads.widget', {}, [[0, '', 2, 300.3], { before: 50 }]],
  ['demo', 'won.leads.widget', { currency: dollar }, [[0, '', 1, 999], { before: 0 }]],
  ['demo', 'won.leads.widget', { user: 'demoUserseller' }, [[0, '', 1, 100.1], { before: 0 }]],
  // Whoever is no administrator sees his own, and nobody else's.
  ['manager', 'won.leads.widget', { user: 'demoUserseller' }, [{ before: 0 }]],
  [
    'demo',
    'userSales.target.leads.widget',
    {},
    [
      [0, 'demoUserseller', 1, 100.1],
      [0, 'demoUsermurad', 1, 200.2],
    ],
  ],
  ['demo', 'lost.leads.widget', {}, [[0, '', 1, 7], { before: 0 }]],
  ['demo', 'webform.leads.widget', {}, [[0, '', 1, 3]]],
  // Added long before, and lost in these days.
  ['demo', 'webform.leads.widget', { currency: dollar }, [[0, 'false', 1, 20]]],
  // Months count from 0, whatever period is chosen.
  [
    'demo',
    'montly.won.leads.widget',
    { dateInterval: { start: day(1, 1), end: day(1, 2) } },
    [
      [4, '', 1, 50],
      [5, '', 2, 300.3],
    ],
  ],
  ['demo', 'all.salesGoalForDashboard', {}, [[5, '', 2, 800.5]]],
  ['demo', 'all.salesGoalForDashboard', { user: 'demoUsermurad' }, [[5, '', 1, 300.5]]],
  ['manager', 'all.salesGoalForDashboard', { user: 'demoUsermurad' }, []],
])('%s asks %s with %j', (username, feed, query, answer) => {
  const found = asked(username, feed, query)
  // The length is checked as well, since arrayContaining lets further rows pass. The order of the
  // rows is left open.
  expect(found).toHaveLength(answer.length)
  expect(found).toEqual(expect.arrayContaining(answer))
})

test('a card is refused without the right to what it needs, and has no sum without the right to that', () => {
  const refusal = expect.objectContaining({ error: TolvanErrorReasons.accessDenied })
  refuse('managers', 'deals', 'budget')
  // With the right to the budget, this would be a comparison with 0, as it is for other cards
  // above. Here even that is left out.
  expect(asked('manager', 'lost.leads.widget')).toEqual([])
  refuse('managers', 'deals', 'status')
  expect(() => asked('manager', 'won.leads.widget')).toThrow(refusal)
  // This right is asked for in ownQuery, before the card itself is looked at, so the refusal does
  // not depend on which card it is.
  refuse('managers', 'dashboard', 'showUserDashboard')
  expect(() => asked('manager', 'income.amount.for.dashboard.widget')).toThrow(refusal)
})
