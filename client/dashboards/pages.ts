import { page } from 'client/platform/pages'

export const dashboardPages = {
  main_dashboard: page(() => import('./CompanyDashboard'), 'CompanyDashboard'),
  dashboardV2: page(() => import('./Dashboard'), 'Dashboard'),
}
