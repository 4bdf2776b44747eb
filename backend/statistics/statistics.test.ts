/*
 * Asks the statistics publications as people of the demo company and compares the sums with
 * records read straight from the store. What is expected comes from found and entriesOf, what is
 * answered from ask, which goes through the rights of the person asking. One back-end serves all
 * tests, and nothing here gives back a right that refuse has taken; the tests that do so take from
 * different groups, sellers and managers.
 */
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { demoTenant } from 'backend/demo/people'
import { Expenses, Incomes } from 'backend/finance/kinds'
import { Calls, SentEmails, SentSms } from 'backend/platform/correspondence'
import type { Entry, EntryKind } from 'backend/platform/entries'
import type { Kind } from 'backend/platform/kinds'
import { Products } from 'backend/products/kinds'
import { Tasks } from 'backend/tasks/kinds'
import { openDemo } from 'backend/testing'
import type { Document } from 'live/selector'
import type { StatisticsResult } from 'model/statistics/statistics'
import { expect, test } from 'vitest'

const { backend, publishTo, refuse } = await openDemo()
/**
 * A hundred years, so that the period cuts nothing off and a sum can be held against a plain count
 * of records.
 */
const dateInterval = { start: new Date('2000-01-01'), end: new Date('2100-01-01') }

/**
 * The query is spread last, so it may bring its own dateInterval.
 */
function ask(name: string, query: object, username = 'demo') {
  const { statistics } = publishTo(username, name, { dateInterval, ...query }) as { statistics: StatisticsResult[] }
  return statistics[0]!.result
}

/**
 * Adding up amount needs rows that have one: only figures with lengths do among calls, e-mails and
 * SMS, and undefined would make the sum NaN.
 */
const sumOf = (rows: StatisticsResult['result'], field: 'count' | 'amount' = 'count') =>
  rows.reduce((sum, row) => sum + row[field]!, 0)

const found = <Doc extends Document>(kind: Kind<Doc>) => backend.store.table(kind, demoTenant).find()
const user = 'demoUserseller'
const isSellers = ({ responsibleUser }: { responsibleUser?: string }) => responsibleUser === user
const deals = found(Deals)
/**
 * Taken from an existing deal, so that the questions about one pipeline have something to count.
 */
const { pipe } = deals[0]!
/**
 * Products name their person in userId, not in responsibleUser, hence a filter of their own below.
 */
const { userId } = found(Products)[0]!
/**
 * An income or expense counts as a deal's when its project is the project_id of some deal.
 */
const fromDeals = new Set(deals.map(({ project_id }) => project_id ?? 'none'))
const isFromDeal = ({ project = '' }: { project?: string }) => fromDeals.has(project)
/**
 * Overdue is judged by the clock at the moment this file is loaded.
 */
const late = found(Tasks).filter(({ done, deadline }) => !done && deadline <= new Date())

test.each<[publication: string, query: object, behind: Document[]]>([
  ['category_statistics', { object: 'contact', user }, found(Contacts).filter(isSellers)],
  ['category_statistics', { object: 'product', user: userId }, found(Products).filter(one => one.userId === userId)],
  ['source_statistics', { object: 'company' }, found(ClientCompanies)],
  ['pipeline_statistics', { status: 'failed', pipe }, deals.filter(one => one.status === false && one.pipe === pipe)],
  ['product_statistics', { status: 'all', type: 0 }, found(Products).filter(({ type }) => type === 0)],
  ['task_statistics', { status: 'completed' }, found(Tasks).filter(({ done }) => done)],
  ['task_statistics', { status: 'overdue', user }, late.filter(isSellers)],
  ['income_statistics', { status: 'all', lead: true }, found(Incomes).filter(isFromDeal)],
  ['expense_statistics', { status: 'all', lead: false }, found(Expenses).filter(expense => !isFromDeal(expense))],
])('%s with %o counts what fits, and nothing else', (publication, query, behind) => {
  // The answer is split by step and group, so the rows are added up before they are compared with
  // the number of records.
  expect(sumOf(ask(publication, query))).toBe(behind.length)
  // Otherwise a row that fits no demo record would pass with 0 equal to 0.
  expect(behind).not.toHaveLength(0)
})

test('deals are told apart by pipelines, those of one pipeline by its stages', () => {
  // A set, because the same group comes back in several steps.
  const groupsOf = (query: object) =>
    new Set(ask('pipeline_statistics', { status: 'all', ...query }).map(row => row.group))
  expect(groupsOf({})).toEqual(new Set(deals.map(deal => deal.pipe)))
  expect(groupsOf({ pipe })).toEqual(new Set(deals.filter(deal => deal.pipe === pipe).map(({ line }) => line)))
})

/** All of it, since nobody has so many. */
const entriesOf = <Doc extends Entry>(kind: EntryKind<Doc>) =>
  backend.store.entries(kind, demoTenant).newest({}, 0, 100_000)

test('calls, e-mails and SMS are counted as they lie there; whoever sees no others counts his own', () => {
  const calls = entriesOf(Calls)
  const answered = calls.filter(({ disposition }) => disposition === 'answered')
  const seconds = answered.reduce((sum, { callDuration }) => sum + callDuration, 0)
  expect(sumOf(ask('call_statistics', { status: 'all' }))).toBe(calls.length)
  // The answer holds no average but its two parts: answered calls of 30 and 90 seconds would give
  // count 2 and amount 120.
  const lengths = ask('call_statistics', { status: 'all', dataType: 'avg_call_duration' })
  expect([sumOf(lengths), sumOf(lengths, 'amount')]).toEqual([answered.length, seconds])

  const emails = entriesOf(SentEmails)
  const left = emails.filter(({ sent }) => sent === 1)
  // However they are grouped, the same e-mails must be counted; the second argument of expect
  // names the option that failed.
  for (const groupOption of [undefined, 'by_users', 'by_assignee'])
    expect(sumOf(ask('email_statistics', { status: 'sent', groupOption })), groupOption).toBe(left.length)
  const states = ask('email_statistics', { status: 'sent', groupOption: 'by_status' })
  expect(sumOf(states)).toBe(emails.length)
  const failed = emails.filter(({ sent }) => sent === 2).length
  expect(sumOf(states.filter(({ group }) => group === 'failed'))).toBe(failed)
  // Without a failed e-mail, the sum by status could not be told from the sums above.
  expect(failed).toBeGreaterThan(0)

  const own = entriesOf(SentSms).filter(({ userId }) => userId === user).length
  const ofDemo = { status: 'sent', user: 'demoUserdemo', groupOption: 'by_users' }
  // Has to come before the questions below: it is this right that lets somebody see the SMS of
  // colleagues.
  refuse('sellers', 'dashboard', 'showCompanyDashboard')
  // The query names another user, yet the rows must carry the seller's id, since his own takes its
  // place.
  expect(ask('sms_statistics', ofDemo, 'seller').every(({ group }) => group === user)).toBe(true)
  expect(sumOf(ask('sms_statistics', ofDemo, 'seller'))).toBe(own)
})

test('whoever sees neither statistics nor a dashboard reads no figures', () => {
  // Shows that the manager gets figures at first, so that the error below comes from what is
  // refused in between.
  expect(ask('task_statistics', { status: 'all' }, 'manager')).not.toHaveLength(0)
  refuse('managers', 'statistics', 'show')
  refuse('managers', 'dashboard', 'showCompanyDashboard', 'showUserDashboard')
  // Wrapped in a function, so that expect can catch the error; its message has to contain this
  // word.
  expect(() => ask('task_statistics', { status: 'all' }, 'manager')).toThrow('access')
})
