/*
 * Describes the statistics of deals to `StatisticsPage`, one tab for each status and one for all.
 * The funnel page builds its tabs from these, so a change of a tab here shows there too.
 */
import { closedDealRecords, dealRecords } from './records'
import { StatisticsPage } from './StatisticsPage'
import type { StatisticsSpec } from './statisticsSpec'

const byPerson = ['by_users', 'by_authors'] as const
const deals = { of: 'deals', feed: 'lead_statistics', records: dealRecords } as const
/**
 * The later `records` replaces the one from `deals`; feed and kind stay the same.
 */
const closed = { ...deals, records: closedDealRecords } as const

/**
 * Only closed deals can be grouped by deadline, and only failed ones by the reason of failure.
 */
export const dealStatistics = {
  title: 'menu.leads',
  followsPipe: true,
  tabs: [
    { ...deals, id: 'all', text: 'statistics.all_tasks', groups: byPerson },
    { ...deals, id: 'open', status: 'open', text: 'statistics.open', groups: byPerson },
    {
      ...closed,
      id: 'successful',
      status: 'successful',
      text: 'statistics.successful',
      groups: [...byPerson, 'by_deadline'],
    },
    {
      ...closed,
      id: 'failed',
      status: 'failed',
      text: 'statistics.failed',
      groups: [...byPerson, 'by_fail_reasons', 'by_deadline'],
    },
  ],
} as const satisfies StatisticsSpec<'lead_statistics'>

/** Deals that were added, are open, were won or lost. */
export const DealStatistics = () => <StatisticsPage spec={dealStatistics} />
