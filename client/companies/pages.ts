import { page } from 'client/platform/pages'

export const companyPages = {
  companyList: page(() => import('./CompanyList'), 'CompanyList'),
  companyAdd: page(() => import('./CompanyAdd'), 'CompanyAdd'),
  company: page(() => import('./Company'), 'Company'),
}
