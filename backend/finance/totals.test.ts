/*
 * Holds the published totals against sums made directly from the records, while expenses, incomes
 * and projects change. The tests share one demo back-end and run in order, so each starts from
 * what those before it left behind. They write straight to the database and then ask through
 * `publishTo` in the name of a demo person.
 */
import { demoTenant } from 'backend/demo/people'
import { Projects } from 'backend/projects/kinds'
import { paidByProject } from 'backend/record/payments'
import { openDemo } from 'backend/testing'
import type { FinanceCount } from 'model/finance/finance'
import { sumsOf } from 'model/finance/money'
import { expect, test } from 'vitest'
import { Expenses, Incomes, Reports } from './kinds'

const { backend, personOf, publishTo } = await openDemo()
const { database } = backend.store
const table = backend.store.table(Expenses, demoTenant)
const first = table.find().slice(0, 40)
const projects = backend.store.table(Projects, demoTenant)
const hidden = projects.find().slice(0, 2)

test('totals that are kept while expenses change are those of all that each person finds', () => {
  // Everything follows from `index`, so each run makes the same changes. Index 7 puts an expense
  // of 0.7 usd into the group of the sellers, with the manager responsible and the second of the
  // two projects; index 10 removes its expense.
  const change = (index: number) => {
    const expense = first[index % first.length]!
    if (index % 5 === 0) database.remove(table, expense._id)
    else {
      const groupId = ['none', 'sellers', 'managers'][index % 3]!
      const currency = index % 4 ? 'usd' : expense.currency
      const responsibleUser = ['demoUserseller', 'demoUsermanager', 'demoUserdemo'][(index >> 2) % 3]!
      const project = index % 7 < 3 ? hidden[index % 2]!._id : undefined
      database.put(table, { ...expense, amount: index / 10, currency, groupId, responsibleUser, project })
    }
  }
  // Now and then so many at once that nobody can follow them.
  for (const [round, changes] of [1, 3, 20, 2500, 0, 7, 9, 11, 5, 8, 0, 6, 30, 0, 0].entries()) {
    database.transaction(() => {
      // Each round starts 13 further than the one before: round 2 with its 20 changes goes through
      // the indexes 26 to 45.
      for (let index = 0; index < changes; index++) change(round * 13 + index)
      // Both projects change their group in each round, also in those with 0 changes. There the
      // expenses stay as they are, and a total can move only through who sees the project.
      for (const [index, project] of hidden.entries())
        database.put(projects, { ...project, groupId: ['sellers', 'none', 'managers'][(round + index) % 3]! })
    })
    for (const who of ['demo', 'manager', 'murad'])
      for (const name of ['', 'Taksi']) {
        // Every name includes the empty text, so the first pass compares the total of all and the
        // second that of a search.
        const found = personOf(who)
          .find(Expenses)
          .filter(expense => expense.name.includes(name))
        // A function and not a value, because `toThrow` has to make the call itself to catch the
        // refusal.
        const asked = () => publishTo(who, 'expenseCount', { name })
        if (who === 'murad') expect(asked).toThrow()
        else
          expect(asked()).toEqual({ expense_count: [{ _id: 'expense', count: found.length, expenses: sumsOf(found) }] })
      }
  }
})

test('the total of a group is the same before and after one of its people looks after a record of others', () => {
  const incomes = backend.store.table(Incomes, demoTenant)
  const theirs = { ...incomes.find()[0]!, _id: 'theirs', groupId: 'managers', author: 'demoUserdemo' }
  const put = (responsibleUser: string) =>
    database.transaction(() => database.put(incomes, { ...theirs, responsibleUser }))
  const count = (who: string) => (publishTo(who, 'incomeCount', {}).income_count![0] as FinanceCount).count
  // Puts all incomes on the same footing, without group or project, so that only the one added
  // below can make the counts of the two people differ.
  database.transaction(() => {
    for (const project of projects.find()) database.put(projects, { ...project, groupId: 'none' })
    for (const income of incomes.find()) database.put(incomes, { ...income, groupId: 'none', project: undefined })
  })
  const before = count('seller')
  put('demoUserseller')
  // While the seller is responsible, the income of the managers counts for him alone: he gets one
  // more, and murad still gets the number from before.
  expect([count('murad'), count('seller')]).toEqual([before, before + 1])
  put('demoUserdemo')
  // With somebody else responsible again, the extra one has to leave the seller's count as well.
  expect([count('seller'), count('murad')]).toEqual([before, before])
})

test('what somebody finds with a search leaves the total of all as it is', () => {
  const count = (search: object) => publishTo('demo', 'expenseCount', search).expense_count![0]
  // The search that finds nothing comes first: if its 0 were kept as the total of all, the next
  // line would fail.
  expect(count({ responsibleUser: 'nobody' })).toMatchObject({ count: 0 })
  expect(count({})).toMatchObject({ count: personOf('demo').find(Expenses).length })
})

test('list, statistics, report and project add up half cents of earlier days to the same', () => {
  const { currency = '', _id: project } = projects.find()[2]!
  const date = new Date('2090-05-05T12:00')
  const incomes = backend.store.table(Incomes, demoTenant)
  database.transaction(() => {
    // Without the project's earlier incomes, its sum consists of just the two that follow.
    for (const income of incomes.lookUp('project', project)) database.remove(incomes, income._id)
    // Each 1.005 has to count as 1.01, which makes 2.02. A place that adds first and rounds later
    // would get 2.01 and fail below.
    for (const _id of ['one', 'other'])
      database.put(incomes, { ...incomes.find()[0]!, _id, project, currency, date, amount: 1.005, report: ['halves'] })
    const reports = backend.store.table(Reports, demoTenant)
    // Advances copied from the other report could bring in further currencies, and the balance is
    // expected to have exactly one row.
    database.put(reports, { ...reports.find()[0]!, _id: 'halves', advances: [] })
  })
  const dateInterval = { start: date, end: date }
  const query = { dateInterval, currency, status: 'all' }
  expect(publishTo('demo', 'incomeCount', { project }).income_count).toMatchObject([{ incomes: { [currency]: 2.02 } }])
  expect(publishTo('demo', 'income_statistics', query).statistics).toMatchObject([{ result: [{ amount: 2.02 }] }])
  expect(publishTo('demo', 'reportBalance', 'halves').report_balance).toMatchObject([{ income: 2.02 }])
  expect(paidByProject(personOf('demo')).get(project)).toEqual({ [currency]: 2.02 })
})
