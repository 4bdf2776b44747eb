import type { ColumnRow } from 'model/record/columnRows'
import { exported, type FieldKey } from 'model/record/fieldKeys'
import { type FilterField, ofDealsAndProjects, typed } from 'model/record/filterField'
import type { KindFacts } from 'model/record/recordKinds'
import { stagedColumns, stagedFieldKeys } from 'model/staged/staged'

/** What both sides know of a project. */
export const projectKind = {
  module: 'projects',
  nameField: 'projectname',
  path: '/project/',
  listPath: '/projects',
  addPath: '/projectadd',
  table: 'projects',
  customFields: 'projects',
  ownerField: 'project_id',
  filterType: 'project',
} as const satisfies KindFacts

export const projectColumns: ColumnRow[] = stagedColumns(
  { field: 'projectname', title: 'projectname' },
  {
    field: 'projectDate',
    sortBy: 'endDate',
  },
)

export const projectFieldKeys: FieldKey[] = stagedFieldKeys(exported('projectname', 'projectname'))

export const projectFilterFields: FilterField[] = [
  typed('projectname', 'projectname', 'projectNameField'),
  ...ofDealsAndProjects,
]
