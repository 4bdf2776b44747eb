import { publication } from 'model/platform/contract'
import { FigureQuery, StatisticsResult } from 'model/statistics/statistics'
import { type FixedCard, fixedCards } from './cards'

const figures = publication([FigureQuery], { statistics: StatisticsResult })
type Feed = (typeof fixedCards)[FixedCard]['feed']

export const dashboardPublications = {
  ...(Object.fromEntries(Object.values(fixedCards).map(({ feed }) => [feed, figures])) as Record<Feed, typeof figures>),
  /** What should be sold in each month of this year. */
  'all.salesGoalForDashboard': figures,
}
