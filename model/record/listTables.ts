import type { TableColumn, TableSettings, UserSettings } from 'model/accounts/users'
import type { ColumnRow } from './columnRows'
import type { KindFacts } from './kindFacts'
import { columnsOf, type RecordKind, recordKinds } from './recordKinds'

/** The name of a list in the methods that change its settings. */
export type TableKey = (typeof recordKinds)[RecordKind]['table']

const kinds = Object.values<KindFacts>(recordKinds)
export const tableKeys = kinds.map(({ table }) => table) as TableKey[]

const kindOf = (table: TableKey) => kinds.find(kind => kind.table === table)!

/** What a list says of a column by its key. A custom field has none: its definition names it. */
export const columnOf = (kind: RecordKind, key: string): ColumnRow | undefined =>
  columnsOf(kind).find(({ field }) => field === key)

/** How many rows a page may have. Lists of money are read through like an account, so theirs may be longer. */
export const rowsPerPageChoices = (table: TableKey) =>
  table === 'expense' || table === 'income' ? [10, 25, 50, 100] : [10, 25, 50]

const usualWidth = 187

const firstSettings = new Map(
  kinds.map(({ table, columns, firstTable }): [string, TableSettings] => [
    table,
    {
      rowsPerPage: 25,
      ...firstTable,
      fields: columns.map(({ title: _, isFixed: __, ...column }, order) => ({
        order,
        hide: false,
        width: usualWidth,
        ...column,
      })),
    },
  ]),
)

/** How a person finds a list: as everybody does at first, but for what he has changed. */
export function tableSettings(settings: UserSettings, table: TableKey): TableSettings {
  const first = firstSettings.get(table)!
  const own = settings[kindOf(table).settings as keyof UserSettings] as Partial<TableSettings> | undefined
  const fields = own?.fields ?? first.fields
  return {
    ...first,
    ...own,
    fields: fields.map(column => (isFixed(table, columnKey(column)) ? { ...column, hide: false } : column)),
  }
}

export const isFixed = (table: TableKey, key: string) =>
  kindOf(table).columns.some(({ field, isFixed }) => isFixed && field === key)

// What a person changes

export const columnKey = ({ field = '' }: TableColumn) => field

/**
 * The stored columns, with one for each field that the company has of its own now: new ones wait at the end until the
 * person wants to see them, as do new columns of the list. Those of deleted fields are gone.
 */
export function withOwnFields(table: TableKey, columns: TableColumn[], own: readonly { _id: string }[]): TableColumn[] {
  const possible = [...kindOf(table).columns, ...own.map(({ _id }) => ({ field: _id, width: usualWidth }))]
  const keys = new Set(columns.map(columnKey))
  const last = Math.max(0, ...columns.map(({ order }, index) => order ?? index))
  return [
    ...columns.filter(column => possible.some(({ field }) => field === columnKey(column))),
    ...possible
      .filter(({ field }) => !keys.has(field))
      .map(({ field, width = usualWidth }, index) => ({ field, hide: true, width, order: last + index + 1 })),
  ]
}

/** Sorts them by rising `order`; columns without one keep their place in the list. */
export const columnsInOrder = (columns: TableColumn[]): TableColumn[] =>
  columns
    .map((column, index) => ({ column, order: column.order ?? index }))
    .sort((a, b) => a.order - b.order)
    .map(({ column }) => column)

/** The columns with one of them moved to another place, as a drag in the column chooser leaves them. */
export function moveColumn(columns: TableColumn[], key: string, to: number): TableColumn[] {
  const moved = columns.filter(column => columnKey(column) === key)
  const others = columnsInOrder(columns).filter(column => columnKey(column) !== key)
  return others.toSpliced(to, 0, ...moved).map((column, index) => ({ ...column, order: index + 1 }))
}

export const leastColumnWidth = 80

/** The columns with the widths that they are drawn with, by their keys. */
export const resizeColumns = (columns: TableColumn[], widths: Record<string, number>): TableColumn[] =>
  columns.map(column => {
    const width = widths[columnKey(column)]
    return width === undefined ? column : { ...column, width: Math.max(leastColumnWidth, Math.round(width)) }
  })

/** Whether the person has pulled at an edge. From then on each column is as wide as he left it. */
export function areResized(table: TableKey, columns: TableColumn[]): boolean {
  const first = new Map(firstSettings.get(table)!.fields.map(column => [columnKey(column), column.width]))
  return columns.some(column => column.width !== (first.get(columnKey(column)) ?? usualWidth))
}

/** The last column that is still shown cannot be hidden. */
export const isLastShown = (columns: TableColumn[], key: string) =>
  columns.every(column => column.hide || columnKey(column) === key)

export const hideColumn = (columns: TableColumn[], key: string, hide: boolean): TableColumn[] =>
  hide && isLastShown(columns, key) ? columns : change(columns, key, { hide })

const change = (columns: TableColumn[], key: string, changes: TableColumn) =>
  columns.map(column => (columnKey(column) === key ? { ...column, ...changes } : column))

/** The list to store after some columns changed: those that the person may not see keep their settings. */
export function mergeColumns(stored: TableColumn[], changed: TableColumn[]): TableColumn[] {
  const byKey = new Map(changed.map(column => [columnKey(column), column]))
  return stored.map(column => byKey.get(columnKey(column)) ?? column)
}

/** A click on a header sorts ascending first, then turns round. */
export const nextDirection = ({ sortBy, sortDirection }: Partial<TableSettings>, clicked: string): 1 | -1 =>
  sortBy === clicked && sortDirection === 1 ? -1 : 1

export const pageCount = (total: number, rowsPerPage: number) => Math.ceil(total / rowsPerPage)
