/*
 * Loads each deal page by dynamic import; the list also receives the deal's page.
 */
import { page } from 'client/platform/pages'

const lead = page(() => import('./Deal'), 'Deal')

export const dealPages = {
  leadList: page(() => import('./DealList'), 'DealList', lead),
  leadAdd: page(() => import('./DealAdd'), 'DealAdd'),
  lead,
}
