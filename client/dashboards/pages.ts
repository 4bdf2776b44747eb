import { page } from '../platform/pages'

export const dashboardPages = { dashboardV2: page(() => import('./DashboardV2'), 'DashboardV2') }
