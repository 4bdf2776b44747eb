import { bound, contains, ofDealsAndProjects } from 'model/record/criterion'

/** All that such records can be searched by. */
export const projectCriteria = {
  ...ofDealsAndProjects,
  projectname: contains('projectname'),
  project_perc_start: bound('project_perc', 'start'),
  project_perc_end: bound('project_perc', 'end'),
}
