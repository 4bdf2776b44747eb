import { page } from 'client/platform/pages'

export const projectPages = {
  projectList: page(() => import('./ProjectList'), 'ProjectList'),
}
