import { page } from 'client/platform/pages'

export const dealPages = {
  leadList: page(() => import('./DealList'), 'DealList'),
}
