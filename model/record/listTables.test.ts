/*
 * Checks how a person's stored table settings combine with the columns a list starts with: moving,
 * hiding, resizing, sorting and adding the company's own fields. The cases pass plain column
 * arrays through the functions and compare the outcome, mostly as keys in display order.
 */
import { type TableColumn, type TableSettings, UserSettings } from 'model/accounts/users'
import { clean } from 'model/platform/schema'
import { describe, expect, test } from 'vitest'
import {
  columnKey,
  columnsInOrder,
  hideColumn,
  mergeColumns,
  moveColumn,
  nextDirection,
  resizeColumns,
  tableKeys,
  tableSettings,
  withOwnFields,
} from './listTables'

/**
 * Sorts before joining, so the cases test the order that is shown, whatever the place in the
 * array.
 */
const keys = (columns: TableColumn[]) => columnsInOrder(columns).map(columnKey).join(' ')
const columns = (...names: string[]): TableColumn[] => names.map((field, order) => ({ field, order, width: 100 }))

/**
 * Settings of a person who has stored nothing for any table.
 */
const unchanged = clean(UserSettings, { notifications: {} })

test.each(tableKeys)('%s starts with columns that can be told apart and sorted', table => {
  const { fields, sortBy } = tableSettings(unchanged, table)
  const names = fields.map(columnKey)
  expect(new Set(names).size).toBe(names.length)
  expect(columnsInOrder(fields)).toEqual(fields)
  // The column sorted by at first must be one that the list can sort by.
  if (sortBy) expect(fields.map(column => column.sortBy)).toContain(sortBy)
})

test('of a list a person keeps what he has changed, and finds the rest as everybody does', () => {
  const fields = columns('name', 'phones')
  // The list is asked for as "contacts", but its settings are stored under `contactsTable`.
  expect(tableSettings({ ...unchanged, contactsTable: { fields } }, 'contacts')).toEqual({
    rowsPerPage: 25,
    sortBy: 'createdAt',
    sortDirection: -1,
    fields,
  })
  expect(tableSettings({ ...unchanged, leadsTable: { rowsPerPage: 50 } }, 'leads')).toEqual({
    ...tableSettings(unchanged, 'leads'),
    rowsPerPage: 50,
  })
})

describe('moving a column', () => {
  test.each([
    ['d', 0, 'd a b c'],
    ['a', 2, 'b c a d'],
    ['b', 1, 'a b c d'],
  ])('%s to place %i gives %s', (key, index, order) => {
    expect(keys(moveColumn(columns('a', 'b', 'c', 'd'), key, index))).toBe(order)
  })

  // Stored columns may lack `order`; their place in the array then counts, so "date" moved to
  // place 1 lands between the other two.
  test('works in tables that had no order yet', () => {
    const stored: TableColumn[] = [{ field: 'action' }, { field: 'amount' }, { field: 'date' }]
    expect(keys(mergeColumns(stored, moveColumn(stored, 'date', 1)))).toBe('action date amount')
  })

  test('leaves the columns that the person may not see as they are', () => {
    const stored = columns('action', 'name', 'phones', 'post')
    const visible = (columns: TableColumn[]) => columns.filter(column => column.field !== 'phones')
    // The index counts visible columns only: "post" goes to the front of action, name, post.
    // Merging then brings "phones" back with the order it had.
    const merged = mergeColumns(stored, moveColumn(visible(stored), 'post', 0))
    expect(merged).toHaveLength(4)
    expect(merged.find(column => column.field === 'phones')).toEqual(stored[2])
    expect(keys(visible(merged))).toBe('post action name')
  })
})

// A width of 50 is raised to 80 and a fraction is rounded. Column "a", for which no width is
// given, keeps its 100.
test.each([
  [50, 80],
  [218.4, 218],
])('a column drawn %d wide becomes %d', (width, stored) => {
  expect(resizeColumns(columns('a', 'b'), { b: width }).map(column => column.width)).toEqual([100, stored])
})

test('the last shown column stays', () => {
  const one = hideColumn(columns('a', 'b'), 'a', true)
  expect(one.map(column => !column.hide)).toEqual([false, true])
  // With "a" hidden, "b" is the only one left, so hiding it changes nothing; showing "a" again
  // still works.
  expect(hideColumn(one, 'b', true)).toEqual(one)
  expect(hideColumn(one, 'a', false).every(column => !column.hide)).toBe(true)
})

// Only a column already sorted upwards turns to -1. A first click, or one on another column than
// the sorted one, starts at 1.
test.each<[Partial<TableSettings>, number]>([
  [{}, 1],
  [{ sortBy: 'name', sortDirection: 1 }, -1],
  [{ sortBy: 'name', sortDirection: -1 }, 1],
  [{ sortBy: 'date', sortDirection: 1 }, 1],
])('a click on the name sorts %o by %i', (settings, direction) =>
  expect(nextDirection(settings, 'name')).toBe(direction),
)

test("columns follow the company's own fields, and keep what the person did with them", () => {
  const city = { _id: 'city' }
  const [first, ...others] = tableSettings(unchanged, 'contacts').fields
  // "city" was put in front with order -1, and "deleted" stands for a field that no longer has a
  // definition.
  const arranged = [{ field: 'city', order: -1, width: 99 }, { field: 'deleted' }, first!, ...others]
  const columns = withOwnFields('contacts', arranged, [city, { _id: 'hobby' }])
  expect(columnsInOrder(columns)[0]).toEqual(arranged[0])
  expect(columnsInOrder(columns).at(-1)).toMatchObject({ field: 'hobby', hide: true })
  // The list's own columns are `others` and `first`; "city" and "hobby" make it three more, so
  // "deleted" has been dropped.
  expect(columns).toHaveLength(others.length + 3)
})

test.each(tableKeys)("a new field of the company's own is the last column of %s", table => {
  const columns = withOwnFields(table, tableSettings(unchanged, table).fields, [{ _id: 'city' }])
  expect(columnsInOrder(columns).at(-1)?.field).toBe('city')
})
