/*
 * Draws as a ring where contacts, companies and deals came from, one tab for each, all from the
 * same feed.
 */
import { companyRecords, contactRecords, dealRecords } from './records'
import { StatisticsPage } from './StatisticsPage'
import type { StatisticsSpec } from './statisticsSpec'

/**
 * `by` makes `useChoices` offer a tab only to those who may count its records by source. The tab's
 * id goes into the query as `object`.
 */
const sources = { feed: 'source_statistics', by: 'by_source' } as const

export const sourceStatistics = {
  title: 'statistics.contact_sources',
  form: 'ring',
  currency: 'none',
  selects: ['user'],
  userId: 'setUser',
  tabs: [
    { ...sources, id: 'contact', text: 'menu.contact', of: 'contacts', records: contactRecords },
    { ...sources, id: 'company', text: 'menu.company', of: 'companies', records: companyRecords },
    { ...sources, id: 'leads', text: 'menu.lead', of: 'deals', records: dealRecords },
  ],
} as const satisfies StatisticsSpec<'source_statistics'>

/** Where customers and deals have come from. */
export const SourceStatistics = () => <StatisticsPage spec={sourceStatistics} />
