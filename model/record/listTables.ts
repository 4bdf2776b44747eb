import type { TableColumn, TableSettings, TableSettingsKey } from 'model/accounts/users'
import type { ColumnRow } from 'model/record/columnRows'
import { listColumns } from './listColumns'

/** The name of a list in the methods that change its settings, and where the user document keeps them. */
export const tableKeys = {
  contacts: 'contactsTable',
  companies: 'companyTable',
  leads: 'leadsTable',
  projects: 'projectsTable',
  task: 'taskTable',
  product: 'productTable',
  expense: 'expenseTable',
  income: 'incomeTable',
  report: 'reportTable',
} satisfies Record<string, TableSettingsKey>
export type TableKey = keyof typeof tableKeys

/** How many rows a page may have. Lists of money are read through like an account, so theirs may be longer. */
export const rowsPerPageChoices = (table: TableKey) =>
  table === 'expense' || table === 'income' ? [10, 25, 50, 100] : [10, 25, 50]

// What a new person starts with

const wide = (rows: ColumnRow[], width = 252): TableColumn[] =>
  rows.map(({ title, ...column }, order) => ({ order, hide: false, width, ...column }))

const newestFirst = { sortBy: 'createdAt', sortDirection: -1 } as const

/** Every user document carries all nine from its creation: the lists read them without a fallback. */
export const defaultTableSettings = (): Record<TableSettingsKey, TableSettings> => ({
  contactsTable: { rowsPerPage: 25, ...newestFirst, fields: wide(listColumns.contactsTable, 187) },
  companyTable: { rowsPerPage: 25, ...newestFirst, fields: wide(listColumns.companyTable, 187) },
  leadsTable: { rowsPerPage: 10, listView: true, pipeView: false, fields: wide(listColumns.leadsTable) },
  projectsTable: { rowsPerPage: 25, listView: true, pipeView: false, fields: wide(listColumns.projectsTable) },
  taskTable: {
    rowsPerPage: 25,
    sortBy: 'deadline',
    sortDirection: -1,
    listView: true,
    calendarView: false,
    fields: wide(listColumns.taskTable, 187),
  },
  productTable: { rowsPerPage: 25, fields: wide(listColumns.productTable, 187) },
  expenseTable: { rowsPerPage: 100, fields: wide(listColumns.expenseTable, 187) },
  incomeTable: { rowsPerPage: 100, fields: wide(listColumns.incomeTable, 187) },
  reportTable: { rowsPerPage: 10, fields: wide(listColumns.reportTable, 187) },
})

// What a person changes

export const columnKey = ({ field = '' }: TableColumn) => field

const ownFieldWidth = 187

/**
 * The stored columns, with one for each field that the company has of its own now: new ones wait at the end until the
 * person wants to see them, those of deleted fields are gone.
 */
export function withOwnFields(table: TableKey, columns: TableColumn[], own: readonly { _id: string }[]): TableColumn[] {
  const keys = columns.map(columnKey)
  const possible = new Set([...listColumns[tableKeys[table]].map(({ field }) => field), ...own.map(({ _id }) => _id)])
  const added = own.filter(({ _id }) => !keys.includes(_id))
  return [
    ...columns.filter(column => possible.has(columnKey(column))),
    ...added.map(({ _id }, place) => ({
      field: _id,
      hide: true,
      width: ownFieldWidth,
      order: keys.length + place + 1,
    })),
  ]
}

/** By rising `order`; columns without one keep their place in the list. */
export const inOrder = (columns: TableColumn[]): TableColumn[] =>
  columns
    .map((column, place) => ({ column, order: column.order ?? place }))
    .sort((a, b) => a.order - b.order)
    .map(({ column }) => column)

/** The columns with one of them moved to another place, as a drag in the column chooser leaves them. */
export function moveColumn(columns: TableColumn[], key: string, place: number): TableColumn[] {
  const moved = columns.filter(column => columnKey(column) === key)
  const others = inOrder(columns).filter(column => columnKey(column) !== key)
  return others.toSpliced(place, 0, ...moved).map((column, index) => ({ ...column, order: index + 1 }))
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
  const first = new Map(
    defaultTableSettings()[tableKeys[table]].fields.map(column => [columnKey(column), column.width]),
  )
  return columns.some(column => column.width !== (first.get(columnKey(column)) ?? ownFieldWidth))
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
