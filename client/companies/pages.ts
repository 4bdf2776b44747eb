/*
 * Registers the company pages; companyList also takes the company page as an argument.
 */
import { page } from 'client/platform/pages'

const company = page(() => import('./Company'), 'Company')

export const companyPages = {
  companyList: page(() => import('./CompanyList'), 'CompanyList', company),
  companyAdd: page(() => import('./CompanyAdd'), 'CompanyAdd'),
  company,
}
