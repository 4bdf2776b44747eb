import { bulkMessages } from 'client/messaging/bulkMessages'
import { useSubscription } from 'client/platform/connection'
import type { ListSpec } from 'client/record/list/listSpec'
import { boardView, countedOn, stagedAmounts, stagedCells, stagedItem, tableView } from 'client/staged/list'
import type { DealRow } from 'model/deals/dealList'
import { dealFieldKeys } from 'model/deals/kind'
import { DealBoard } from './DealBoard'
import { DealRemains } from './DealRemains'
import { dealSearch } from './search'

/** The list of deals, and the board in its place. */
export const dealList: ListSpec<DealRow> = {
  kind: 'deal',
  search: dealSearch,
  title: 'menu.leads',
  noneYet: 'lead.noneYet',
  useRows: (...page) => useSubscription('getLeads', ...page),
  countMethod: 'getSearchLeadsCount',
  removeMethod: 'removeLeads',
  removed: 'deletedLeads',
  Remains: DealRemains,
  start: query => countedOn('deal', query),
  views: {
    table: { ...tableView, method: 'updateListViewLead' },
    other: { ...boardView('deal'), method: 'updateListPipeViewLead', View: DealBoard },
  },
  opensRows: true,
  cells: stagedCells,
  amounts: stagedAmounts,
  fields: dealFieldKeys,
  exportMethod: 'prepareExportDataLead',
  ...bulkMessages,
  phoneItem: stagedItem,
}
