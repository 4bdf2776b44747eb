/*
 * Answers the statistics publications. Each feed turns its query into a kind of figure and a
 * grouping; calls, e-mails and SMS go to the functions for correspondence, the others to counted,
 * which checks the right, narrows the question to the person where needed and has figuresOf work
 * out the result.
 */
import { feeds } from 'backend/platform/answers'
import { forbidden, type Me } from 'backend/platform/me'
import { figuresOf } from 'backend/record/figures'
import { canSeeFigures, type StatisticsType } from 'model/accounts/rights'
import { axisOf } from 'model/platform/dates'
import type { FigureName } from 'model/record/figures'
import { countedObjects, questionOf, type StatisticsQuery, type StatisticsResult } from 'model/statistics/statistics'
import { statisticsPublications } from 'model/statistics/statisticsMethods'
import { countedCalls, countedEmails, countedSms } from './correspondence'

/** Collections lay documents of one id over each other, so each question has its own. */
function counted(me: Me, type: StatisticsType, of: FigureName, query: StatisticsQuery) {
  if (!canSeeFigures(me.rights, type)) throw forbidden()
  // Whoever has nothing but a dashboard of his own counts his own.
  const seesAll = me.can('statistics', 'show') || me.can('dashboard', 'showCompanyDashboard')
  // The person's own id overrides any user in the query. The answer still carries the query as it
  // came in, so its _id fits what was asked.
  const question = questionOf(of, seesAll ? query : { ...query, user: me.id })
  const { steps } = axisOf(question.period)
  const answer: StatisticsResult = {
    _id: `${of} ${JSON.stringify(query)}`,
    query,
    result: figuresOf(me, question, steps),
  }
  return { statistics: [answer] }
}

export const statisticsFeeds = feeds(statisticsPublications, {
  call_statistics: (me, query) => countedCalls(me, query),
  // The object picks what is counted and is taken out of the query; contacts and products stay
  // apart because the _id begins with the name of the figure.
  category_statistics: (me, { object, ...query }) =>
    counted(me, 'category', countedObjects[object], { ...query, status: 'all', groupOption: 'by_category' }),
  email_statistics: (me, query) => countedEmails(me, query),
  expense_statistics: (me, query) => counted(me, 'expense', 'expenses', query),
  income_statistics: (me, query) => counted(me, 'income', 'incomes', query),
  lead_statistics: (me, query) => counted(me, 'lead', 'deals', query),
  // With a pipeline chosen its stages are compared, otherwise the pipelines themselves; a
  // groupOption in the query is overridden.
  pipeline_statistics: (me, query) =>
    counted(me, 'pipeline', 'deals', { ...query, groupOption: query.pipe ? 'by_line' : 'by_pipe' }),
  product_statistics: (me, query) => counted(me, 'product', 'products', query),
  sms_statistics: (me, query) => countedSms(me, query),
  source_statistics: (me, { object, ...query }) =>
    counted(me, 'source', countedObjects[object], { ...query, status: 'all', groupOption: 'by_source' }),
  task_statistics: (me, query) => counted(me, 'task', 'tasks', query),
})
