import { dealStatistics } from './DealStatistics'
import { StatisticsPage } from './StatisticsPage'
import type { StatisticsSpec } from './statisticsSpec'

const spec: StatisticsSpec = {
  title: 'menu.qif',
  form: 'funnel',
  selects: ['pipe', 'user'],
  tabs: dealStatistics.tabs.map(({ groups: _, ...tab }) => ({ ...tab, feed: 'pipeline_statistics' })),
}

/** On which stages deals stand, or on which pipelines. */
export const FunnelStatistics = () => <StatisticsPage spec={spec} />
