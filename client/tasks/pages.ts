/*
 * Registers the tasks page behind a dynamic import of its component.
 */
import { page } from 'client/platform/pages'

export const taskPages = {
  task: page(() => import('./Tasks'), 'Tasks'),
}
