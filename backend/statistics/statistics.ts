import { feeds } from 'backend/platform/answers'
import { forbidden, type Me } from 'backend/platform/me'
import { figuresOf } from 'backend/record/figures'
import { canSeeFigures, type StatisticsType } from 'model/accounts/rights'
import { axisOf } from 'model/platform/dates'
import type { FigureName } from 'model/record/figures'
import { questionOf, type StatisticsQuery, type StatisticsResult } from 'model/statistics/statistics'
import { statisticsPublications } from 'model/statistics/statisticsMethods'

/** Collections lay documents of one id over each other, so each question has its own. */
function counted(me: Me, type: StatisticsType, of: FigureName, query: StatisticsQuery): StatisticsResult {
  if (!canSeeFigures(me.rights, type)) throw forbidden()
  const question = questionOf(of, query)
  const { steps } = axisOf(question.period)
  return { _id: `${of} ${JSON.stringify(query)}`, query, result: figuresOf(me, question, steps) }
}

export const statisticsFeeds = feeds(statisticsPublications, {
  lead_statistics: (me, query) => ({ statistics: [counted(me, 'lead', 'deals', query)] }),
})
