import { useSubscription } from 'client/platform/connection'
import { ExportTool } from 'client/record/export/ExportTool'
import { SavedFilterMenu } from 'client/record/filters/SavedFilterMenu'
import { ImportTool } from 'client/record/import/ImportTool'
import type { ListSpec } from 'client/record/list/listSpec'
import { SearchTool } from 'client/record/search/SearchTool'
import type { CompanyRow } from 'model/companyMethods'

/** The list of client companies. */
export const companyList: ListSpec<CompanyRow> = {
  kind: 'company',
  title: 'company.company',
  useRows: (...page) => useSubscription('getCompanies', ...page),
  countMethod: 'getSearchCompaniesCount',
  removeMethod: 'removeCompanies',
  removed: 'deletedCompanies',
  cells: {},
  loadCard: () => import('./Company'),
  tools: { Search: SearchTool, SavedFilters: SavedFilterMenu, Export: ExportTool, Import: ImportTool },
  phoneItem: ({ contacts: [contact] = [], phones: [phone] = [] }) => ({
    about: [contact, phone?.number].filter(Boolean).join(' · '),
    phone: phone?.number,
  }),
}
