import { page } from 'client/platform/pages'

export const dealPages = {
  leadList: page(() => import('./DealList'), 'DealList'),
  lead: page(() => import('./Deal'), 'Deal'),
}
