/*
 * Turns a list's spec, its search and the person's column settings into a table of one page.
 * useRecordTable settles the columns first, then lets usePageOfRows fetch rows and total, and
 * returns a state that RecordTable takes as props beside the spec. The search is shared: it holds
 * the page, the ticks and the criteria, and rows and count are written back to it, so they outlast
 * a single fetch. columnsOf and titleOfColumn translate column settings into what ListTable draws.
 */
import { VisuallyHidden } from '@mantine/core'
import { useAnswer } from 'client/platform/answer'
import { call, useSubscription } from 'client/platform/connection'
import { useWidth } from 'client/platform/device'
import { currentRights } from 'client/platform/rights'
import { go } from 'client/platform/route'
import { t, textOf } from 'client/platform/texts'
import { useCustomFields } from 'client/record/customFields'
import { observer } from 'mobx-react-lite'
import { visibleColumns } from 'model/accounts/rights'
import type { TableColumn } from 'model/accounts/users'
import type { ColumnRow } from 'model/record/columnRows'
import type { CustomFieldDefinition } from 'model/record/customFields'
import { columnKey, columnOf, pageCount } from 'model/record/listTables'
import { isMoney, nameOf, type RecordKind, recordKinds } from 'model/record/recordKinds'
import type { MouseEvent, ReactNode } from 'react'
import { type AnyRow, nameButton, nameCell, sharedCell } from './cells'
import { PhonePager } from './ListFoot'
import { type ListColumn, type ListRows, ListTable } from './ListTable'
import type { ListSearch } from './listSearch'
import type { ListSpec, OpenList } from './listSpec'
import { ChooseAll, RowBox } from './selection'
import { type TableView, useTableSettings } from './tableSettings'

/** Columns that are the same for everybody: nobody sorts by them, pulls at them or takes one away. */
export interface FixedColumns extends Pick<TableView, 'sort' | 'rowsPerPage' | 'showRows'> {
  /**
   * Being the same for everybody does not lift the rights: useRecordTable still takes out those
   * that the person may not see.
   */
  columns: ColumnRow[]
}

interface TableState<Row extends AnyRow> {
  view: TableView
  isFixed: boolean
  rows: ListRows<Row>
  page: number
  list: OpenList
  /** How many records fit; nothing until it is known. */
  total: number | undefined
  /** The number beside the title. */
  heading: number | undefined
  /** What they add up to. */
  sums?: ReactNode
  titleOf(column: TableColumn): string
}

/**
 * One page of records of any kind, as the person likes his table, unless it has fixed columns. The search says which, and
 * where he is in it.
 */
export function useRecordTable<Row extends AnyRow>(
  spec: ListSpec<Row>,
  search: ListSearch,
  fixed?: FixedColumns,
): TableState<Row> {
  const { module, table } = recordKinds[spec.kind]
  const own = useCustomFields(spec.kind)
  // No form of tasks has the company's own fields, so their columns would stay empty.
  const definitions = spec.kind === 'task' ? [] : own.definitions
  // Until the custom fields have arrived this passes undefined instead of an empty list, which
  // would read as "there are none".
  const arranged = useTableSettings(table, module, own.ready ? definitions : undefined)
  // The fixed part is spread last, so its sort and rowsPerPage win over the person's own; whatever
  // it does not name stays as arranged.
  const view = fixed
    ? { ...arranged, ...fixed, columns: visibleColumns(currentRights(), module, fixed.columns) }
    : arranged
  const { rows, total, heading, sums, page } = usePageOfRows(spec, search, view)
  // What the tools around the table work with. An unknown total becomes 0 here, so whoever must
  // tell "not counted yet" from "none" has to read the total returned beside it.
  const list: OpenList = {
    search,
    sort: view.sort,
    total: total ?? 0,
    rows: rows.docs,
    definitions,
    fields: visibleColumns(currentRights(), module, spec.fields),
  }
  return {
    view,
    isFixed: !!fixed,
    rows,
    page,
    list,
    total,
    heading,
    sums,
    titleOf: column => titleOfColumn(spec.kind, column, definitions),
  }
}

interface RecordTableProps<Row extends AnyRow> extends TableState<Row> {
  spec: ListSpec<Row>
  /** Leaves out all other columns, ticks too. */
  only?: readonly string[]
  /** Stands in place of the rows when there are none. */
  empty: ReactNode
  onReset?(): void
}

export const RecordTable = observer(function RecordTable<Row extends AnyRow>(props: RecordTableProps<Row>) {
  const { spec, view, isFixed, rows, page, list, titleOf, only, empty, onReset } = props
  const { search } = list
  // With an open of its own, a kind has no page to lead to: row click, name cell and phone item
  // then call it instead of using path and _id. On a phone, spec.phoneItem is spread last and can
  // override the title and either way of opening.
  const { open } = spec
  const { path } = recordKinds[spec.kind]
  const isPhone = useWidth() === 'narrow'
  return (
    <ListTable
      columns={columnsOf(spec, list, view, titleOf).filter(({ key }) => !only || only.includes(key))}
      rows={rows}
      view={isFixed ? undefined : view}
      onSort={
        isFixed
          ? undefined
          : sortBy => {
              // Ticks go before the order changes, since afterwards the page may hold other rows
              // than the ticked ones.
              search.untick()
              view.turn(sortBy)
            }
      }
      onOpen={spec.opensRows ? (open ?? ((row, click) => follow(path + row._id, click))) : undefined}
      search={search}
      pager={isPhone && <PhonePager page={page} rowsPerPage={view.rowsPerPage} total={list.total} search={search} />}
      phoneItem={row => ({
        title: nameOf(spec.kind, row),
        ...(open ? { open: () => open(row) } : { path: path + row._id }),
        ...spec.phoneItem(row),
      })}
      empty={empty}
      onReset={onReset}
    />
  )
})

/** Opens the page as a link does. */
function follow(path: string, { ctrlKey, metaKey }: MouseEvent) {
  // A row is no link, so the browser would not open a new tab for Ctrl or Cmd by itself.
  if (ctrlKey || metaKey) window.open(path)
  else go(path)
}

/** One page of the records that fit, and how many fit in all. */
function usePageOfRows<Row extends AnyRow>(spec: ListSpec<Row>, search: ListSearch, view: TableView) {
  const { rowsPerPage, sort } = view
  const { criteria } = search
  // useTotals is a hook, so a spec must either have it or lack it for as long as the list is
  // mounted.
  const totals = spec.useTotals?.(criteria)
  // If the spec has totals, their count is taken even while undefined; the search's own total is
  // not used as a stopgap.
  const total = totals ? totals.count : search.total
  // Others may have deleted the rows of the page that the person comes back to.
  const page = total === undefined ? search.page : Math.max(1, Math.min(search.page, pageCount(total, rowsPerPage)))
  // The page used may be lower than search.page, which stays as it is. With 45 records, 20 to a
  // page, page 5 becomes 3 and 40 rows are skipped. With no records Math.max keeps page 1, so the
  // skip is never negative.
  const feed = spec.useRows(rowsPerPage, (page - 1) * rowsPerPage, sort, criteria)
  const { ready, isChanging, error, moves, keepStill } = feed
  // While the next rows are on their way, search.rows keeps the previous ones, so docs does not
  // drop to nothing between two pages.
  if (ready || error) search.rows = feed.docs
  const docs = search.rows as Row[]

  const { countMethod } = spec
  const followed = useSubscription(!!countMethod && 'listTotal', spec.kind, criteria)
  const { ready: isKnown, isChanging: isOld } = followed
  const count = followed.docs[0]?.count
  // Waits until the subscription has answered for the present criteria. A count that it brings is
  // used, 0 included; otherwise countMethod is called. Page and moves are among the dependencies
  // so that turning a page or a change in the rows asks again. An undefined answer leaves the
  // search's total alone.
  useAnswer(
    async () => (isKnown && !isOld && countMethod ? (count ?? call(countMethod, criteria)) : undefined),
    total => total !== undefined && search.count(total),
    [criteria, page, moves, isKnown, isOld, count],
  )

  // No rows though the total is not 0, or not known yet, means that the page may lie past the end.
  // It then counts as not ready, so that the list is not called empty. If record 21 of 21 is
  // deleted on page 2 of 20 each, this holds until the total says 20 and the page falls back to 1.
  const isBeyondLast = docs.length === 0 && total !== 0
  const counted = error ? undefined : total
  return {
    rows: { docs, ready: ready && !isBeyondLast, isChanging, error, keepStill },
    page,
    total: counted,
    heading: feed.heading ?? counted,
    sums: totals?.sums,
  }
}

function titleOfColumn(
  kind: RecordKind,
  column: TableColumn & { title?: string },
  definitions: CustomFieldDefinition[],
) {
  // A title on the column itself goes first, then the one listed for the kind, then the name of
  // the custom field whose _id is the key. A column unknown to all three gets an empty title.
  const key = columnKey(column)
  const title = column.title ?? columnOf(kind, key)?.title
  return title ? textOf(title) : (definitions.find(({ _id }) => _id === key)?.name ?? '')
}

function columnsOf<Row extends AnyRow>(
  { kind, cells, amounts = [], open }: ListSpec<Row>,
  { search: { selection }, rows }: OpenList,
  view: TableView,
  titleOf: (column: TableColumn) => string,
): ListColumn<Row>[] {
  const { filterType, nameField, path } = recordKinds[kind]
  // The head's box adds "All" to it: a kind "task" without a filterType would give "taskCheck" and
  // "taskCheckAll".
  const boxClass = isMoney(kind) ? 'check' : `${filterType ?? kind}Check`
  const selectionColumn = {
    key: 'action',
    title: t('choose'),
    width: 48,
    head: <ChooseAll id={`${boxClass}All`} selection={selection} ids={rows.map(row => row._id)} />,
    cell: (row: Row) => <RowBox className={boxClass} selection={selection} id={row._id} name={nameOf(kind, row)} />,
  }
  return view.columns
    .filter(column => !column.hide)
    .map(column => {
      const key = columnKey(column)
      // The action column holds the tick boxes unless the spec draws its own cell for it; then it
      // goes on below as an ordinary column, with its title hidden from sight but left for screen
      // readers.
      if (key === 'action' && !cells.action) return selectionColumn
      // The spec's own cell wins, even for the name. Without one, the name becomes a button or a
      // link, and other keys fall to sharedCell.
      const cell =
        cells[key] ??
        (key !== nameField
          ? sharedCell(key)
          : (row: Row) =>
              open ? nameButton(nameOf(kind, row), () => open(row)) : nameCell(path + row._id, nameOf(kind, row)))
      const sortBy = columnOf(kind, key)?.sortBy
      const title = key === 'action' ? '' : titleOf(column)
      return {
        key,
        title,
        width: column.width ?? 187,
        sortBy,
        cell,
        ...(key === 'action' && { head: <VisuallyHidden>{t('contact.bitmis')}</VisuallyHidden> }),
        isAmount: amounts.includes(key),
        isName: key === nameField,
      }
    })
}
