/*
 * Stores how each person likes his tables: columns, sorting, rows per page, kind of view and
 * chosen pipeline. The methods all end in change, which takes the person's present settings, asks
 * a callback what is to be different and writes that back to his own user record. The feeds beside
 * them store nothing: they give the total of a search and the own fields of a kind.
 */
import { answers, feeds } from 'backend/platform/answers'
import { Users } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { Pipelines, PlanningPipelines } from 'backend/staged/kinds'
import type { TableSettings } from 'model/accounts/users'
import { columnKey, hideColumn, type TableKey, tableSettings, withOwnFields } from 'model/record/listTables'
import { recordKinds } from 'model/record/recordKinds'
import { tableMethods, tablePublications } from 'model/record/tableMethods'
import { CustomFieldsOf } from './kinds'
import { followedTotal } from './lists'
import { customFieldsOf } from './ownFields'

/**
 * The callback gets the settings as they are shown, with the company's own fields among the
 * columns, but only what it returns is stored. One that returns just rowsPerPage leaves the
 * columns and the other tables as they were.
 */
function change(me: Me, table: TableKey, changes: (settings: TableSettings) => Partial<TableSettings>): true {
  const { settings } = me.user
  const kind = Object.values(recordKinds).find(kind => kind.table === table)!
  const own = me.lookUp(CustomFieldsOf, 'type', kind.customFields).flatMap(({ settings }) => settings)
  const shown = tableSettings(settings, table)
  const changed = changes({ ...shown, fields: withOwnFields(table, shown.fields, own) })
  return me.change(Users, me.id, {
    settings: { ...settings, [kind.settings]: { ...settings[kind.settings], ...changed } },
  })
}

const showTable = (me: Me, table: TableKey) => change(me, table, () => ({ listView: true }))
const showOther = (me: Me, table: TableKey) => change(me, table, () => ({ listView: false }))

export const tableAnswers = answers(tableMethods, {
  updateColumns: (me, table, columns) =>
    change(me, table, ({ fields }) => {
      // A column that was sent twice is kept once: at its first place, with its last content.
      const sent = new Map(columns.map(column => [columnKey(column), column]))
      const known = new Set(fields.map(columnKey))
      // A column that was added meanwhile, for a new field, stays.
      const others = fields.filter(column => !sent.has(columnKey(column)))
      // The order sent wins, and unknown columns are dropped: with A, B and C known, sending B, X,
      // A stores B, A, C.
      return { fields: [...[...sent.values()].filter(column => known.has(columnKey(column))), ...others] }
    }),
  changeFieldSetting: (me, table, field, wasShown) =>
    change(me, table, ({ fields }) => ({ fields: hideColumn(fields, field, wasShown) })),
  setSortSettings: (me, table, sortBy, sortDirection) => change(me, table, () => ({ sortBy, sortDirection })),
  changeRowsPerPage: (me, table, rowsPerPage) => change(me, table, () => ({ rowsPerPage })),
  updateListViewLead: me => showTable(me, 'leads'),
  updateListPipeViewLead: me => showOther(me, 'leads'),
  updateListViewProject: me => showTable(me, 'projects'),
  updateListPipeViewProject: me => showOther(me, 'projects'),
  updateListViewTask: me => showTable(me, 'task'),
  updateListCalendarViewTask: me => showOther(me, 'task'),
  // The pipeline is fetched through the person first, and the _id stored is that of the record
  // found.
  changeSavedPipeUserTable: (me, id) => change(me, 'leads', () => ({ selectedPipeId: me.wants(Pipelines, id)._id })),
  changeSavedPlanningPipeUserTable: (me, id) =>
    change(me, 'projects', () => ({ selectedPipeId: me.wants(PlanningPipelines, id)._id })),
})

export const tableFeeds = feeds(tablePublications, {
  listTotal: (me, kind, search) => ({ list_total: followedTotal(me, kind, search) }),
  // As long as no kind is given, the list of fields is empty.
  fieldsSettingsData: (me, kind) => ({ users_settings_fields: kind ? customFieldsOf(me, kind) : [] }),
})
