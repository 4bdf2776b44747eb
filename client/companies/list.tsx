/*
 * Describes the list of companies for the shared list page: where rows and their count come from,
 * how companies are removed, exported and imported, and what a phone shows. It has no cells of its
 * own.
 */
import { CustomerRemains } from 'client/deals/CustomerRemains'
import { bulkMessages } from 'client/messaging/bulkMessages'
import { useSubscription } from 'client/platform/connection'
import type { ListSpec } from 'client/record/list/listSpec'
import type { CompanyRow } from 'model/companies/companyMethods'
import { companyFieldKeys } from 'model/companies/kind'
import { importTypes } from 'model/platform/codes'
import { companySearch } from './search'

/** The list of client companies. */
export const companyList: ListSpec<CompanyRow> = {
  kind: 'company',
  search: companySearch,
  title: 'company.company',
  noneYet: 'company.noneYet',
  useRows: (...page) => useSubscription('getCompanies', ...page),
  countMethod: 'getSearchCompaniesCount',
  removeMethod: 'removeCompanies',
  removed: 'deletedCompanies',
  Remains: CustomerRemains,
  cells: {},
  fields: companyFieldKeys,
  exportMethod: 'prepareExportDataCompany',
  importType: importTypes.Company,
  ...bulkMessages,
  // Joins the first contact with the first phone number, or with the first email where there is no
  // number. Absent parts are dropped, so no stray dot remains.
  phoneItem: ({ contacts: [contact] = [], phones: [phone] = [], emails: [email] = [] }) => ({
    about: [contact, phone?.number ?? email?.value].filter(Boolean).join(' · '),
    phone: phone?.number,
  }),
}
