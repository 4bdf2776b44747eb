/*
 * Works out the parts of the company dashboard that go beyond ordinary statistics. Each feed turns
 * the query into figures, either through a `Question` for `figuresOf` or by going over the records
 * itself, and wraps them with `answerTo`. That gives all parts one shape and holds the check of
 * the right to the company dashboard. Debts ask for further rights of their own.
 */
import { Notes } from 'backend/activity/kinds'
import { Deals } from 'backend/deals/kinds'
import { feeds } from 'backend/platform/answers'
import { forbidden, type Me } from 'backend/platform/me'
import { figuresOf } from 'backend/record/figures'
import { canOwe, paidByProject } from 'backend/record/payments'
import { searchTest } from 'backend/record/search'
import { hasPassed } from 'live/server/reads'
import { canSee } from 'model/accounts/rights'
import { ownersOf } from 'model/activity/notes'
import { companyFigures } from 'model/dashboards/companyFigures'
import { owedOf } from 'model/finance/money'
import { axisOf, clockAt, momentOf, type Period } from 'model/platform/dates'
import { sumOf } from 'model/platform/prices'
import { canCount, type Question, searchBehind } from 'model/record/figures'
import { type FigureQuery, questionOf, type StatisticsResult } from 'model/statistics/statistics'

/** A part of the company's dashboard, which statistics don't have. */
const answerTo = (
  me: Me,
  part: string,
  query: FigureQuery,
  result: StatisticsResult['result'],
  period = query.dateInterval,
): { statistics: StatisticsResult[] } => {
  // Stands in one place for all feeds, so a new part has to go through here too.
  if (!me.can('dashboard', 'showCompanyDashboard')) throw forbidden()
  // Made from the part and the query as it was asked, not from `period`. Different queries get
  // different ids, and the id of the coming months stays the same when the month changes.
  const _id = `${part} ${JSON.stringify(query)}`
  return { statistics: [{ _id, query: { ...query, dateInterval: period, status: part }, result }] }
}

/** All that are open now, whenever they began. */
const openDeals = (query: FigureQuery, search?: object): Question => ({
  ...questionOf('deals', { ...query, status: 'open' }, search),
  period: undefined,
})

/** This month and the five after it. */
function comingMonths(): Period {
  // Asked on any day in January, it gives the start of January to the end of June: the present
  // month and five more.
  const month = clockAt(Date.now()).startOf('month')
  hasPassed(momentOf(month.endOf('month')))
  return { start: momentOf(month), end: momentOf(month.add(5, 'month').endOf('month')) }
}

/** What the deals of a time have still to bring: those that were paid too much for do not lower what others owe. */
function debtsOf(me: Me, query: FigureQuery): StatisticsResult['result'] {
  // Only won deals are asked for, and the period is held against their `endDay`, the day they were
  // closed.
  const question = questionOf('deals', { ...query, status: 'successful' })
  // Both are needed: the right to count these deals and the right to see the field `debt`.
  if (!canCount(me.rights, question) || !canSee(me.rights, 'deals', 'debt')) throw forbidden()
  // May be undefined, which means that there is nothing more to test and every deal of the period
  // that can owe is counted.
  const fits = searchTest(me, 'deal', searchBehind(question))
  // Looked up by project and then by currency. A deal without a project, or with no payment in the
  // asked currency, counts as unpaid.
  const payments = paidByProject(me)
  const debts = me
    .between(Deals, 'endDay', question.period)
    .filter(deal => canOwe('deal', deal) && (!fits || fits(deal)))
    .map(({ budget, project_id = '' }) => owedOf(budget, payments.get(project_id)?.[query.currency ?? ''] ?? 0))
    .filter(debt => debt > 0)
  // Debts of 60, 0 and -10 come out as one debt with an amount of 60, since only those above 0 are
  // kept.
  return [{ at: 0, group: '', count: debts.length, amount: sumOf(debts) }]
}

/** Counts notes by the kind of record that they hang on. */
function notesOf(me: Me, { dateInterval, user }: FigureQuery): StatisticsResult['result'] {
  // Keyed by the kind of the first owner that `ownersOf` names, so a note counts once even if it
  // hangs on several records. One without an owner goes under `''`.
  const counts = new Map<string, number>()
  for (const note of me.between(Notes, 'createdAt', dateInterval)) {
    // Without a `user` the notes of all authors count.
    if (user && note.user_id !== user) continue
    const kind = ownersOf(note)[0]?.kind ?? ''
    counts.set(kind, (counts.get(kind) ?? 0) + 1)
  }
  // Two notes on deals and one without an owner give two groups, with counts of 2 and 1. Without
  // notes the result is empty.
  return [...counts].map(([group, count]) => ({ at: 0, group, count }))
}

export const companyFigureFeeds = feeds(companyFigures, {
  allCurrOpenLeads: (me, query) => answerTo(me, 'open', query, figuresOf(me, openDeals(query))),
  leadsWithoutTask: (me, query) =>
    answerTo(me, 'withoutTask', query, figuresOf(me, openDeals(query, { task_count: { $in: [null, 0] } }))),
  // The period of the query is replaced by the coming months. It is also handed to `answerTo`, so
  // the answer names the time that its figures really cover.
  dashboard_perspectiveSales(me, query) {
    const period = comingMonths()
    const question = questionOf('deals', { ...query, dateInterval: period, status: 'expected' })
    return answerTo(me, 'expected', query, figuresOf(me, question, axisOf(period).steps), period)
  },
  debt: (me, query) => answerTo(me, 'debt', query, debtsOf(me, query)),
  note_statistics: (me, query) => answerTo(me, 'notes', query, notesOf(me, query)),
})
