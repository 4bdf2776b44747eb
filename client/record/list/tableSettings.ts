/*
 * Lays changes that are still being saved over a person's stored settings for one list, and
 * returns the result with the functions that change it. Each of those functions goes through
 * `change`, which shows the new value, waits for the server call and drops the overlay once no
 * save is running. The columns are worked out anew from that merged state on each render.
 */
import { currentUser } from 'client/platform/account'
import { showAlert } from 'client/platform/alerts'
import { call } from 'client/platform/connection'
import { currentRights } from 'client/platform/rights'
import { reasonOf } from 'client/platform/save'
import { CallError } from 'live/CallError'
import type { Sort } from 'live/selector'
import { type ModuleName, visibleColumns } from 'model/accounts/rights'
import type { TableColumn, TableSettings } from 'model/accounts/users'
import type { MethodTaking } from 'model/api'
import {
  areResized,
  columnKey,
  columnsInOrder,
  hideColumn,
  isFixed,
  isLastShown,
  mergeColumns,
  moveColumn,
  nextDirection,
  resizeColumns,
  type TableKey,
  tableSettings,
  withOwnFields,
} from 'model/record/listTables'
import { useRef, useState } from 'react'

/**
 * How the signed-in person likes one list: the columns that the rights leave, sort and rows per page. A change shows at
 * once, and is taken back when it could not be stored. Use it inside an `observer`.
 */
export function useTableSettings(table: TableKey, module: ModuleName, ownFields?: readonly { _id: string }[]) {
  const stored = tableSettings(currentUser()!.settings, table)
  const [unsaved, setUnsaved] = useState<Partial<TableSettings>>({})
  const underWay = useRef(0)
  const settings: TableSettings = { ...stored, ...unsaved }
  const { rowsPerPage, sortBy, sortDirection = 1 } = settings
  const fields = ownFields ? withOwnFields(table, settings.fields, ownFields) : settings.fields
  const columns = columnsInOrder(visibleColumns(currentRights(), module, fields))

  async function change(changes: Partial<TableSettings>, save: () => Promise<unknown>) {
    setUnsaved(earlier => ({ ...earlier, ...changes }))
    underWay.current++
    try {
      await save()
    } catch (error) {
      // Other errors go on to whoever holds the promise; the overlay is cleared in either case.
      if (!(error instanceof CallError)) throw error
      showAlert('danger', reasonOf(error))
    } finally {
      // With two saves under way, the first to end leaves 1 and clears nothing, so the later
      // change doesn't jump back. After a failure, this is what takes the change back.
      if (--underWay.current === 0) setUnsaved({})
    }
  }

  function changeColumns(changed: TableColumn[]) {
    // `changed` comes from the columns that the rights leave, so it is merged into `fields` before
    // the list is stored.
    const all = mergeColumns(fields, changed)
    return change({ fields: all }, () => call('updateColumns', table, all))
  }

  const mustStay = (key: string) => isFixed(table, key) || isLastShown(columns, key)

  return {
    table,
    /** The table itself is wanted, not what can stand in its place. */
    isTable: settings.listView !== false,
    showTable: (listView: boolean, method: MethodTaking<[], true>) => void change({ listView }, () => call(method)),
    columns,
    rowsPerPage,
    sortBy,
    sortDirection,
    sort: (sortBy ? { [sortBy]: sortDirection } : {}) as Sort,
    mustStay,
    move: (key: string, index: number) => changeColumns(moveColumn(columns, key, index)),
    areResized: areResized(table, columns),
    resize: (widths: Record<string, number>) => changeColumns(resizeColumns(columns, widths)),
    toggle(key: string) {
      const wasShown = !columns.find(column => columnKey(column) === key)?.hide
      // Only hiding is refused: a hidden column can be shown again whatever `mustStay` says.
      if (wasShown && mustStay(key)) return
      const changed = mergeColumns(fields, hideColumn(columns, key, wasShown))
      void change({ fields: changed }, () => call('changeFieldSetting', table, key, wasShown))
    },
    turn(sortBy: string) {
      // Reckoned from the merged settings, so a second click before the first is stored goes on
      // from what the screen shows.
      const sortDirection = nextDirection(settings, sortBy)
      void change({ sortBy, sortDirection }, () => call('setSortSettings', table, sortBy, sortDirection))
    },
    showRows(rowsPerPage: number) {
      void change({ rowsPerPage }, () => call('changeRowsPerPage', table, rowsPerPage))
    },
  }
}

export type TableView = ReturnType<typeof useTableSettings>
