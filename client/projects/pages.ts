/*
 * The code of a page is imported only when its function is called.
 */
import { page } from 'client/platform/pages'

/**
 * Stands before the others because the list page is handed it too.
 */
const project = page(() => import('./Project'), 'Project')

export const projectPages = {
  projectList: page(() => import('./ProjectList'), 'ProjectList', project),
  projectAdd: page(() => import('./ProjectAdd'), 'ProjectAdd'),
  project,
}
