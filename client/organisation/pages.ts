/*
 * Names the pages of stores, branches, legal entities, suppliers and the company. Each module is
 * imported when its function is called; the string has to match the name of an export there.
 */
import { page } from 'client/platform/pages'

export const organisationPages = {
  stores: page(() => import('./StoreList'), 'StoreList'),
  addStore: page(() => import('./StoreAdd'), 'StoreAdd'),
  store: page(() => import('./Store'), 'Store'),
  addBranch: page(() => import('./BranchAdd'), 'BranchAdd'),
  branch: page(() => import('./Branch'), 'Branch'),
  addLegalEntity: page(() => import('./LegalEntityAdd'), 'LegalEntityAdd'),
  legalEntity: page(() => import('./LegalEntity'), 'LegalEntity'),
  addSupplier: page(() => import('./SupplierAdd'), 'SupplierAdd'),
  companySettings: page(() => import('./CompanySettings'), 'CompanySettings'),
  supplier: page(() => import('./Supplier'), 'Supplier'),
}
