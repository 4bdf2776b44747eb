/*
 * Maps the id of each page of statistics to the module and the component that draw it.
 */
import { page } from 'client/platform/pages'

/**
 * Each `import()` sits in a function, so listing a page here does not load it. The second argument
 * has to be the exact name of the module's export: `statistics_income_expense`, for one, is drawn
 * by `MoneyStatistics`.
 */
export const statisticsPages = {
  statisticaMain: page(() => import('./StatisticsStart'), 'StatisticsStart'),
  statistics_calls: page(() => import('./CallStatistics'), 'CallStatistics'),
  statistics_categories: page(() => import('./CategoryStatistics'), 'CategoryStatistics'),
  statistics_emails: page(() => import('./EmailStatistics'), 'EmailStatistics'),
  statistics_income_expense: page(() => import('./MoneyStatistics'), 'MoneyStatistics'),
  statistics_leads: page(() => import('./DealStatistics'), 'DealStatistics'),
  statistics_pipeline: page(() => import('./FunnelStatistics'), 'FunnelStatistics'),
  statistics_product: page(() => import('./ProductStatistics'), 'ProductStatistics'),
  statistics_sms: page(() => import('./SmsStatistics'), 'SmsStatistics'),
  statistics_sources: page(() => import('./SourceStatistics'), 'SourceStatistics'),
  statistics_tasks: page(() => import('./TaskStatistics'), 'TaskStatistics'),
  statistics_users: page(() => import('./PersonStatistics'), 'PersonStatistics'),
}
