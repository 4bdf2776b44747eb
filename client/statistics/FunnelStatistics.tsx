/*
 * Describes the funnel to `StatisticsPage`, with the tabs of the deal statistics turned to another
 * feed.
 */
import { dealStatistics } from './DealStatistics'
import { StatisticsPage } from './StatisticsPage'
import type { StatisticsSpec } from './statisticsSpec'

/**
 * `groups` is taken out of each tab, and `feed` replaces the one that was spread.
 */
export const funnelStatistics = {
  title: 'menu.qif',
  form: 'funnel',
  selects: ['pipe', 'user'],
  tabs: dealStatistics.tabs.map(({ groups: _, ...tab }) => ({ ...tab, feed: 'pipeline_statistics' as const })),
} as const satisfies StatisticsSpec<'pipeline_statistics'>

/** On which stages deals stand, or on which pipelines. */
export const FunnelStatistics = () => <StatisticsPage spec={funnelStatistics} />
