/*
 * Puts together what is particular to projects with what they share with other staged records:
 * rights, columns and field keys build on the staged ones and add the project's own. `as const
 * satisfies` checks projectKind against KindFacts and still keeps its literal types.
 */
import { exported, type FieldKey } from 'model/record/fieldKeys'
import { type FilterField, ofDealsAndProjects, typed } from 'model/record/filterField'
import type { KindFacts } from 'model/record/kindFacts'
import { stagedColumns, stagedFieldKeys, stagedFields } from 'model/staged/staged'
import { projectCriteria } from './criteria'

/** What both sides know of a project. */
export const projectKind = {
  module: 'projects',
  rights: {
    actions: 'show board add edit delete export',
    fields: `${stagedFields} fail_reason fail_desc endDay`,
  },
  nameField: 'projectname',
  path: '/project/',
  listPath: '/projects',
  addPath: '/projectadd',
  table: 'projects',
  settings: 'projectsTable',
  columns: stagedColumns({ field: 'projectname', title: 'projectname' }, { field: 'projectDate', sortBy: 'endDate' }),
  criteria: projectCriteria,
  customFields: 'projects',
  ownerField: 'project_id',
  filterType: 'project',
} as const satisfies KindFacts

export const projectFieldKeys: FieldKey[] = stagedFieldKeys(exported('projectname', 'projectname'))

/**
 * The shared part here is a list of filter fields; criteria.ts spreads an object of the same name
 * from another module.
 */
export const projectFilterFields: FilterField[] = [
  typed('projectname', 'projectname', 'projectNameField'),
  ...ofDealsAndProjects,
]
