import { page } from 'client/platform/pages'

export const statisticsPages = {
  statistics_categories: page(() => import('./CategoryStatistics'), 'CategoryStatistics'),
  statistics_leads: page(() => import('./DealStatistics'), 'DealStatistics'),
  statistics_pipeline: page(() => import('./FunnelStatistics'), 'FunnelStatistics'),
  statistics_product: page(() => import('./ProductStatistics'), 'ProductStatistics'),
  statistics_sources: page(() => import('./SourceStatistics'), 'SourceStatistics'),
  statistics_tasks: page(() => import('./TaskStatistics'), 'TaskStatistics'),
}
