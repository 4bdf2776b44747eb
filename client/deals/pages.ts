import { page } from 'client/platform/pages'

export const dealPages = {
  leadList: page(() => import('./DealList'), 'DealList'),
  leadAdd: page(() => import('./DealAdd'), 'DealAdd'),
  lead: page(() => import('./Deal'), 'Deal'),
}
