/*
 * Counts sent SMS on a single tab; as it has neither `of` nor `records`, there is a chart without
 * sums, currency or table.
 */
import { StatisticsPage } from './StatisticsPage'
import type { StatisticsSpec } from './statisticsSpec'

export const smsStatistics = {
  title: 'statistics.sent_sms',
  tabs: [
    {
      id: 'all',
      status: 'sent',
      text: 'statistics.all',
      feed: 'sms_statistics',
      groups: ['by_users', 'by_assignee'],
    },
  ],
} as const satisfies StatisticsSpec<'sms_statistics'>

/** SMS that were sent. */
export const SmsStatistics = () => <StatisticsPage spec={smsStatistics} />
