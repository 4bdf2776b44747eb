/*
 * Describes the statistics of e-mails to `StatisticsPage`: two tabs on one feed, told apart by
 * their status.
 */
import { StatisticsPage } from './StatisticsPage'
import type { StatisticsSpec } from './statisticsSpec'

/**
 * Sent e-mails can also be grouped by assignee and by status, received ones by users alone.
 */
export const emailStatistics = {
  title: 'menu.gonderilmisEmail',
  tabs: [
    {
      id: 'sent',
      status: 'sent',
      text: 'statistics.sent_emails',
      feed: 'email_statistics',
      groups: ['by_users', 'by_assignee', 'by_status'],
    },
    {
      id: 'received',
      status: 'received',
      text: 'statistics.received_emails',
      feed: 'email_statistics',
      groups: ['by_users'],
    },
  ],
} as const satisfies StatisticsSpec<'email_statistics'>

/** E-mails that were sent and received. */
export const EmailStatistics = () => <StatisticsPage spec={emailStatistics} />
