import { page } from 'client/platform/pages'

export const projectPages = {
  projectList: page(() => import('./ProjectList'), 'ProjectList'),
  projectAdd: page(() => import('./ProjectAdd'), 'ProjectAdd'),
  project: page(() => import('./Project'), 'Project'),
}
