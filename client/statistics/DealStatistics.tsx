import { dealList } from 'client/deals/list'
import type { DealRow } from 'model/deals/dealList'
import { StatisticsPage } from './StatisticsPage'
import type { StatisticsSpec } from './statisticsSpec'

const byPerson = ['by_users', 'by_authors']

const deals: StatisticsSpec<DealRow> = {
  of: 'deals',
  title: 'menu.leads',
  feed: 'lead_statistics',
  tabs: [
    { id: 'all', text: 'statistics.all_tasks', groups: byPerson },
    { id: 'open', text: 'statistics.open', groups: byPerson },
    { id: 'successful', text: 'statistics.successful', groups: [...byPerson, 'by_deadline'] },
    { id: 'failed', text: 'statistics.failed', groups: [...byPerson, 'by_fail_reasons', 'by_deadline'] },
  ],
  groups: {
    by_users: 'statistics.by_receivers',
    by_authors: 'statistics.by_authors',
    by_fail_reasons: 'statistics.by_fail_reason',
    by_deadline: 'statistics.by_deadline',
  },
  list: dealList,
  columns: [
    ...['leadname', 'status', 'company', 'contacts', 'budget', 'line'],
    ...['responsibleUser', 'fail_reason', 'createdAtDate', 'contactSource'],
  ],
}

/** Deals that were added, are open, were won or lost. */
export const DealStatistics = () => <StatisticsPage spec={deals} />
