/*
 * Ties page names to dynamic imports, so a screen's code is fetched only when its function is
 * called.
 */
import { page } from 'client/platform/pages'

export const peoplePages = {
  usersList: page(() => import('./EmployeeList'), 'EmployeeList'),
  addUser: page(() => import('./EmployeeAdd'), 'EmployeeAdd'),
  profile: page(() => import('./Profile'), 'Profile'),
  salesGoal: page(() => import('./SalesGoals'), 'SalesGoals'),
}
