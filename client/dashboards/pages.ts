import { page } from 'client/platform/pages'

export const dashboardPages = {
  dashboardV2: page(() => import('./Dashboard'), 'Dashboard'),
}
