import { page } from 'client/platform/pages'

export const organisationPages = {
  stores: page(() => import('./StoreList'), 'StoreList'),
  addStore: page(() => import('./StoreAdd'), 'StoreAdd'),
  store: page(() => import('./Store'), 'Store'),
}
