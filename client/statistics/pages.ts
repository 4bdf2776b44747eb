import { page } from 'client/platform/pages'

export const statisticsPages = {
  statistics_leads: page(() => import('./DealStatistics'), 'DealStatistics'),
}
