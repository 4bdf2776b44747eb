/*
 * Describes the statistics of categories to `StatisticsPage`: a ring for each of contacts,
 * companies and products, with the records that were counted.
 */
import { companyRecords, contactRecords, productRecords } from './records'
import { StatisticsPage } from './StatisticsPage'
import type { StatisticsSpec } from './statisticsSpec'

/**
 * Spread into each tab, so the tabs always group by category and differ only in what `of` counts
 * and which records go with it.
 */
const categories = { feed: 'category_statistics', by: 'by_category' } as const

export const categoryStatistics = {
  title: 'statistics.categories',
  form: 'ring',
  currency: 'none',
  selects: ['user'],
  userId: 'setUser',
  tabs: [
    { ...categories, id: 'contact', text: 'menu.contact', of: 'contacts', records: contactRecords },
    { ...categories, id: 'company', text: 'menu.company', of: 'companies', records: companyRecords },
    { ...categories, id: 'product', text: 'menu.product', of: 'products', records: productRecords },
  ],
} as const satisfies StatisticsSpec<'category_statistics'>

/** How many customers and products are in each category. */
export const CategoryStatistics = () => <StatisticsPage spec={categoryStatistics} />
