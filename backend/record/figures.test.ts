/*
 * Holds the figures that figuresOf and comparedOf give against the records themselves, as several
 * people with their own rights see them. compareAll asks the questions built from the figures
 * table and compares the answers with countOf and sumBehind, which go through the list's own
 * search instead of the kept sums. The tests share one demo backend and run in order, so what one
 * of them puts, removes or refuses is still there for the next unless it is put back.
 */
import { Deals } from 'backend/deals/kinds'
import { demoTenant } from 'backend/demo/people'
import { type Kind, UserGroups } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { recordTables } from 'backend/platform/recordTables'
import { Tasks } from 'backend/tasks/kinds'
import { openDemo } from 'backend/testing'
import type { Document } from 'live/selector'
import { defaultCurrencyId } from 'model/platform/codes'
import { axisOf, endOfDay, type Period, startOfDay } from 'model/platform/dates'
import { roundToTwo } from 'model/platform/prices'
import { canAddUp, canCount, changeSince, figures, type Question, searchBehind } from 'model/record/figures'
import { expect, test } from 'vitest'
import { comparedOf, type Figure, figuresOf } from './figures'
import { countOf } from './lists'
import { searchTest } from './search'

const { backend, personOf, refuse } = await openDemo()
const { database } = backend.store
const people = ['demo', 'manager', 'murad'].map(personOf)

const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000)
/**
 * Both ends are widened to whole days, because figures are kept by day: a period that began at
 * noon would still count that whole day, while the list would not.
 */
const lately: Period = { start: startOfDay(daysAgo(70)), end: endOfDay(daysAgo(3)) }

/**
 * Amounts come back as cents divided by 100, so adding them can leave a trace such as 0.1 + 0.2 =
 * 0.30000000000000004, which the rounding takes away. Ask for 'amount' only where the figures have
 * one, or the sum is NaN.
 */
const total = (found: Figure[], field: 'count' | 'amount' = 'count') =>
  roundToTwo(found.reduce((sum, figure) => sum + figure[field]!, 0))

/** What the records behind a question add up to, one by one. */
function sumBehind(me: Me, question: Question) {
  const { kind, amount }: { kind: keyof typeof recordTables; amount?: string } = figures[question.of]
  // A search that limits nothing gives no test, and then each record the person sees is taken.
  const fits = searchTest(me, kind, searchBehind(question)) ?? (() => true)
  const records = me.find(recordTables[kind] as Kind<Document & Record<string, unknown>>).filter(fits)
  return roundToTwo(records.reduce((sum, record) => sum + Number(record[amount!]), 0))
}

/**
 * The undefined before the group names asks for the tab undivided, so a kind with 2 tabs and 3
 * groups gives 2 × 4 = 8 questions.
 */
const questions = Object.entries(figures).flatMap(([of, { tabs, groups, ...facts }]) =>
  Object.keys(tabs).flatMap(tab =>
    [undefined, ...Object.keys(groups)].map(group => {
      // A sum makes sense only within one currency. The key also serves as a mark: compareAll
      // checks amounts only where the search has it, so questions by authors are merely counted.
      const search = 'amount' in facts && group !== 'by_authors' ? { currency: defaultCurrencyId } : {}
      return { of, tab, group, search } as Question
    }),
  ),
)

function compareAll() {
  for (const me of people)
    for (const question of questions) {
      // figuresOf throws where canCount says no. The period is included since the dated question
      // is asked below, and the date itself may be hidden from the person.
      if (!canCount(me.rights, { ...question, period: lately } as Question)) continue
      const asked = `${me.id}: ${JSON.stringify(question)}`
      const { kind } = figures[question.of]
      // Adding up the groups must give the length of the list, so a record that fell into two
      // groups or into none would show here.
      expect(total(figuresOf(me, question)), asked).toBe(countOf(me, kind, searchBehind(question)))

      const inPeriod = { ...question, period: lately } as Question
      const { steps } = axisOf(lately)
      const found = figuresOf(me, inPeriod, steps)
      // Only steps 0, 9, 18 and so on are compared singly, as each costs a search of its own. The
      // total after the loop covers the steps between.
      for (const [index, start] of [...steps.entries()].filter(([index]) => index % 9 === 0)) {
        const step = searchBehind({ ...question, period: { start, end: endOfDay(start) } } as Question)
        // A step without records has no figure at all, and the total of nothing is 0, as the empty
        // list counts.
        const counted = found.filter(({ at }) => at === index)
        expect(total(counted), `${asked} on ${start}`).toBe(countOf(me, kind, step))
      }
      expect(total(found), asked).toBe(countOf(me, kind, searchBehind(inPeriod)))
      if ('currency' in question.search! && canAddUp(me.rights, question.of))
        expect(total(found, 'amount'), asked).toBe(sumBehind(me, inPeriod))
    }
}

test('every figure is what the list behind it holds, to the cent, whatever changes', () => {
  // Asking before anything changes matters: the sums are kept from here on, so the later rounds
  // check sums that followed the changes, not ones counted afresh.
  compareAll()
  const tasks = backend.store.table(Tasks, demoTenant)
  // Deals go below, and no task is left without its deal.
  database.transaction(() => {
    for (const { _id, lead_id } of tasks.find()) if (lead_id) database.remove(tasks, _id)
  })
  for (let round = 1; round <= 3; round++) {
    database.transaction(() => {
      for (const [kind, table] of Object.entries(recordTables)) {
        const records = backend.store.table(table as Kind<Document & Record<string, unknown>>, demoTenant)
        for (const [index, record] of records.find().entries()) {
          // Round 1 touches places 1, 8, 15 and so on, round 2 places 2, 9, 16, so each round
          // changes about a seventh of a table.
          if (index % 7 !== round) continue
          // Another record's fields move this one to a different day, group or tab: with 30
          // records, place 8 takes those of place 40 % 30 = 10.
          const other = records.find()[(index * 5) % records.size]!
          // In round 1 place 15 is removed, while 1 and 8 are overwritten. Place 8 gets a budget
          // of 8.1 and an amount of 8.07, so that cents count too.
          if (index % 3 === 0 && !['contact', 'company', 'project'].includes(kind)) database.remove(records, record._id)
          else database.put(records, { ...other, _id: record._id, budget: index + 0.1, amount: index + 0.07 })
        }
      }
    })
    compareAll()
  }
})

test('an answer stays as it was given when the records change', () => {
  const [root] = people
  const ask = () => figuresOf(root!, { of: 'deals', tab: 'all', group: 'by_users' })
  const before = ask()
  // The answer may be shared between callers, so a deep copy is needed to tell whether the array
  // given out earlier was altered in place.
  const copy = structuredClone(before)
  const deals = backend.store.table(Deals, demoTenant)
  database.transaction(() => database.remove(deals, deals.find()[0]!._id))
  expect(ask()).not.toEqual(copy)
  expect(before).toEqual(copy)
})

test('a figure stands beside that of as many days before', () => {
  const deals = backend.store.table(Deals, demoTenant)
  const [deal] = deals.find()
  database.transaction(() => {
    // The period below covers days 401 and 400, which holds 150. The two days before it are 403
    // and 402, which hold 7 + 100.1 = 107.1.
    for (const [days, budget] of [
      [400, 150],
      [402, 100.1],
      [403, 7],
    ] as const)
      database.put(deals, { ...deal!, _id: `won${days}`, status: true, endDay: daysAgo(days), budget, currency: 'usd' })
  })
  const period = { start: startOfDay(daysAgo(401)), end: endOfDay(daysAgo(400)) }
  const question = { of: 'deals', tab: 'successful', search: { currency: 'usd' } } as const
  expect(comparedOf(people[0]!, { ...question, period })).toEqual({ count: 1, amount: 150, before: 107.1 })
  // Neither these days nor as many before them have a won deal, and the answer is then zeros
  // rather than missing values.
  const earlier = { start: startOfDay(daysAgo(430)), end: endOfDay(daysAgo(410)) }
  expect(comparedOf(people[0]!, { ...question, period: earlier })).toEqual({ count: 0, amount: 0, before: 0 })
})

// The percentage is taken of the earlier amount and has no sign: from 200 to 50 is 150 / 200 = 75,
// with isMore false. From 0 there is no percentage, so the answer is undefined.
test.each([
  [150, 100, { percent: 50, isMore: true }],
  [50, 200, { percent: 75, isMore: false }],
  [0, 500, { percent: 100, isMore: false }],
  [100.5, 100.5, { percent: 0, isMore: false }],
  [500, 0, undefined],
  [undefined, undefined, undefined],
])('%s after %s is a change of %j', (amount, before, change) =>
  expect(changeSince({ count: 1, amount, before })).toEqual(change),
)

test('a date that was typed a thousand years off counts where it belongs', () => {
  const deals = backend.store.table(Deals, demoTenant)
  // Day numbers this far back are negative and lie far from the others. DaySums keeps 64 days to a
  // row, so this deal adds one row and none for the centuries between.
  const createdAt = new Date('0226-03-05')
  database.transaction(() => database.put(deals, { ...deals.find()[0]!, _id: 'ancient', createdAt }))
  const period = { start: startOfDay(createdAt), end: endOfDay(createdAt) }
  expect(total(figuresOf(people[0]!, { of: 'deals', tab: 'all', period }))).toBe(1)
})

// Each question needs its field in another way: through the tab, the period's date, the group or
// the search. Dropping a hidden condition instead of refusing would give away the count of all
// deals.
test.each<[field: string, Question]>([
  ['status', { of: 'deals', tab: 'successful' }],
  ['endDay', { of: 'deals', tab: 'failed', period: lately }],
  ['author', { of: 'deals', tab: 'all', group: 'by_authors' }],
  ['pipe', { of: 'deals', tab: 'all', search: { lead_pipeline: 'sales' } }],
  ['line', { of: 'deals', tab: 'all', search: { conditions: [{ pipe: 'sales' }] } }],
  ['currency', { of: 'deals', tab: 'all', search: { currency: defaultCurrencyId } }],
])('whoever may not see the %s of deals is refused what needs it, and is not told of all deals', (field, question) => {
  const manager = personOf('manager')
  const groups = backend.store.table(UserGroups, demoTenant)
  // Taken before refuse changes the rights, so that the last line can put them back for the next
  // row.
  const group = groups.get('managers')!
  // Shows that the question is allowed at first, so the refusal below comes from the hidden field
  // alone.
  expect(() => figuresOf(manager, question)).not.toThrow()
  refuse('managers', 'deals', field)
  expect(() => figuresOf(manager, question)).toThrow('access')
  database.transaction(() => database.put(groups, group))
})

test('a hidden amount leaves the count', () => {
  const question: Question = { of: 'incomes', tab: 'all', search: { currency: defaultCurrencyId } }
  expect(figuresOf(personOf('manager'), question)[0]).toHaveProperty('amount')
  refuse('managers', 'incomes', 'amount')
  // Unlike a hidden field that the question counts by, a hidden amount refuses nothing: the figure
  // still comes, without the key.
  expect(figuresOf(personOf('manager'), question)[0]).not.toHaveProperty('amount')
})
