import { TableColumn } from 'model/accounts/users'
import { done, method, publication } from 'model/platform/contract'
import { anyText, Id, list, openObject, record } from 'model/platform/schema'
import { z } from 'zod'
import { CustomFieldSettings, customFieldKinds } from './customFields'
import { tableKeys } from './listTables'
import { type RecordKind, recordKinds } from './recordKinds'

const Table = z.enum(tableKeys)

/** How the signed-in person likes the lists. */
export const tableMethods = {
  /** All columns of the list, in their new order and widths. */
  updateColumns: method([Table, list(TableColumn)], done),
  /** Hides a column that was shown, and shows one that was not. */
  changeFieldSetting: method([Table, anyText(), z.boolean()], done),
  setSortSettings: method([Table, anyText({ max: 100 }), z.literal([1, -1])], done),
  changeRowsPerPage: method([Table, z.number().int().min(1).max(100)], done),
  /** What stands on the page of deals, projects or tasks: the table, or the board or calendar in its place. */
  updateListViewLead: method([], done),
  updateListPipeViewLead: method([], done),
  updateListViewProject: method([], done),
  updateListPipeViewProject: method([], done),
  updateListViewTask: method([], done),
  updateListCalendarViewTask: method([], done),
  /** The pipeline whose deals the board shows. */
  changeSavedPipeUserTable: method([Id], done),
  /** The pipeline whose projects the board shows. */
  changeSavedPlanningPipeUserTable: method([Id], done),
}

export const tablePublications = {
  /** How many records of a kind fit a search in all; nothing where it would take too long to follow that. */
  listTotal: publication([z.enum(Object.keys(recordKinds) as RecordKind[]), openObject().optional()], {
    list_total: record({ _id: Id, count: z.number() }),
  }),
  /** The company's own fields of one kind of record, as far as the person may see them; nothing for no kind. */
  fieldsSettingsData: publication([z.enum(customFieldKinds).nullish()], { users_settings_fields: CustomFieldSettings }),
}
