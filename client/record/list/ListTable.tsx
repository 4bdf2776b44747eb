import { Button } from '@mantine/core'
import { IconArrowDown, IconArrowUp } from '@tabler/icons-react'
import { useStillRows } from 'client/platform/connection'
import { isDesktop, useWidth } from 'client/platform/device'
import { reasonOf } from 'client/platform/save'
import { language, t } from 'client/platform/texts'
import { Ellipsis } from 'client/ui/Ellipsis'
import { EmptyState } from 'client/ui/EmptyState'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { useDragScroll } from 'client/ui/useDragScroll'
import { useNextEntry } from 'client/ui/useNextEntry'
import type { CallError } from 'live/CallError'
import type { Kept } from 'live/client/Connection'
import type { Document } from 'live/selector'
import { observer } from 'mobx-react-lite'
import { leastColumnWidth } from 'model/record/listTables'
import {
  type FocusEvent,
  type MouseEvent,
  type ReactNode,
  startTransition,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import styles from './ListTable.module.css'
import type { ListSearch } from './listSearch'
import { type PhoneItem, PhoneList } from './PhoneList'
import type { TableView } from './tableSettings'
import { drawnWidths, fittingWidths, totalWidth, useMeasures, type Widths } from './widths'

export interface ListColumn<Row> {
  key: string
  title: string
  width: number
  /** A column without it cannot be sorted. */
  sortBy?: string
  /** Amounts stand below each other at the right. */
  isAmount?: boolean
  /** Stands in place of the title: such a column keeps its width and order. */
  head?: ReactNode
  /** It says which record a row is, and stays in view wherever it stands. */
  isName?: boolean
  cell(row: Row): ReactNode
}

/** What a subscription brought. The earlier rows stay while others are on their way. */
export interface ListRows<Row> {
  docs: Row[]
  ready: boolean
  isChanging: boolean
  error?: CallError
  /** So that each stays under the pointer of whoever works there. */
  keepStill(kept: Kept): void
}

type Arrangement = Pick<TableView, 'sortBy' | 'sortDirection' | 'areResized' | 'resize'>

interface ListTableProps<Row extends Document> {
  /** Those to show, in their order. */
  columns: readonly ListColumn<Row>[]
  rows: ListRows<Row>
  /** Left out: nobody sorts it or pulls its columns. */
  view?: Arrangement
  onSort?(sortBy: string): void
  /** What a click beside the links of a row does. */
  onOpen?(row: Row, click: MouseEvent): void
  /** Styles and outside scripts know a row by these. */
  rowNames?(row: Row): { id?: string; className?: string }
  /** Which page it is, and how far somebody has scrolled there. */
  search: Pick<ListSearch, 'page' | 'scrollTop'>
  /** The row as two lines, where there is no room for a table. */
  phoneItem(row: Row): PhoneItem
  /** Stands in place of the rows when there are none. */
  empty: ReactNode
  /** Takes away a search that can no longer be asked. */
  onReset?(): void
  /** The way to the other pages, where it has no place under the table. */
  pager?: ReactNode
}

/** One page of records. Its rows are plain elements, since they come by the hundred. */
export const ListTable = observer(function ListTable<Row extends Document>(props: ListTableProps<Row>) {
  const { rows, search, phoneItem, empty, onReset, pager } = props
  const area = useRef<HTMLDivElement>(null)
  const dragScroll = useDragScroll()
  const isPhone = useWidth() === 'narrow'
  useStillRows(rows.keepStill)
  const hasRows = rows.docs.length > 0
  const [isScrolledAside, setScrolledAside] = useState(false)
  const isLoading = !rows.ready || rows.isChanging
  // How far it is: the browser would lay out the page to say so.
  const scrolled = useRef(0)
  useLayoutEffect(() => {
    if (hasRows && scrolled.current !== search.scrollTop) area.current!.scrollTop = search.scrollTop
  }, [hasRows, search.page])

  return (
    <div
      ref={area}
      className={`show-loading ${isLoading ? 'data-loading' : ''} ${styles.area}`}
      aria-busy={isLoading}
      data-aside={isScrolledAside || undefined}
      onScroll={({ currentTarget: { scrollTop, scrollLeft } }) => {
        scrolled.current = scrollTop
        if (hasRows) search.scrollTop = scrollTop
        setScrolledAside(scrollLeft > 0)
      }}
      {...dragScroll}
    >
      {isPhone ? (
        <PhoneList rows={rows.docs} item={phoneItem} />
      ) : (
        <WideTable {...props} rows={rows.docs} isAside={isScrolledAside} />
      )}
      {hasRows && pager}
      {!hasRows && !rows.error && !rows.ready && <SkeletonRows count={10} />}
      {/* There before its text, so that it is read out. */}
      <div role="status">
        {!hasRows && (rows.error ? <Refused error={rows.error} onReset={onReset} /> : rows.ready && empty)}
      </div>
    </div>
  )
})

const Refused = observer(function Refused({ error, onReset }: { error: CallError; onReset?(): void }) {
  const reset = error.error === 'search.filterOutdated' ? onReset : undefined
  return (
    <EmptyState
      text={reasonOf(error)}
      action={
        <Button variant="default" onClick={reset ?? (() => window.location.reload())}>
          {t(reset ? 'table.reset' : 'refresh')}
        </Button>
      }
    />
  )
})

interface WideTableProps<Row extends Document>
  extends Pick<ListTableProps<Row>, 'columns' | 'view' | 'onSort' | 'onOpen' | 'rowNames' | 'search'> {
  rows: readonly Row[]
  /** Somebody has scrolled it sideways. */
  isAside: boolean
}

function WideTable<Row extends Document>(props: WideTableProps<Row>) {
  const { columns, rows, view, onSort, onOpen, rowNames, search, isAside } = props
  const table = useRef<HTMLTableElement>(null)
  const [pulled, setPulled] = useState<Widths>()
  // What a cell shows depends on its row and its column alone: a row is drawn again when one of them is another.
  const cells = useMemo(() => columns, [columns.map(({ key }) => key).join()])
  const { room, uncut } = useMeasures(table, isAside, rows, cells)
  const widths =
    pulled || view?.areResized
      ? columns.map(({ key, width }) => pulled?.[key] ?? width)
      : fittingWidths(columns, uncut, room)
  const nextEntry = useNextEntry<HTMLTableSectionElement>()
  const hasTicks = columns[0]?.key === 'action'
  const frozen = (columns.find(({ isName }) => isName) ?? columns[hasTicks ? 1 : 0])?.key
  const frozenPlace = columns.findIndex(({ key }) => key === frozen)

  return (
    <table
      ref={table}
      className={styles.table}
      lang={language.current}
      data-ticks={hasTicks || undefined}
      data-waits={totalWidth(widths.slice(0, frozenPlace + 1)) > room || undefined}
      onFocus={showWhole}
    >
      <colgroup>
        {columns.map(({ key }, index) => (
          <col key={key} style={{ width: widths[index] }} />
        ))}
      </colgroup>
      <thead>
        <tr>
          {columns.map(column => (
            <HeadCell
              key={column.key}
              column={column}
              isFrozen={column.key === frozen}
              view={view}
              onSort={onSort}
              onPull={setPulled}
            />
          ))}
        </tr>
      </thead>
      <tbody {...nextEntry}>
        {rows.length > 0 && (
          // Unless the rest is where somebody comes back to.
          <TableRows
            rows={rows}
            frozen={frozen}
            onOpen={onOpen}
            rowNames={rowNames}
            columns={cells}
            mayWait={search.scrollTop === 0}
          />
        )}
      </tbody>
    </table>
  )
}

/**
 * The name lies over what scrolls under it, also over a link that the keyboard leads to. Every cell inherits its width, so
 * that a table would open more slowly with it.
 */
function showWhole({ currentTarget: table, target }: FocusEvent<HTMLTableElement>) {
  if (!target.matches(':focus-visible')) return
  table.style.setProperty('--frozen-width', `${table.querySelector('th[data-frozen]')!.clientWidth}px`)
  target.scrollIntoView({ block: 'nearest', inline: 'nearest' })
}

interface TableRowsProps<Row extends Document> extends Omit<TableRowProps<Row>, 'row'> {
  rows: readonly Row[]
  /** The rows below the window are drawn a frame later, so that nobody waits for them. */
  mayWait: boolean
}

const rowHeight = 40
/** The heads of page and table, and its foot. */
const aroundRows = 150
/** So many tell how wide the columns have to be. */
const leastRows = 18

function TableRows<Row extends Document>({ rows, mayWait, ...table }: TableRowsProps<Row>) {
  const [drawn, setDrawn] = useState(() =>
    mayWait ? Math.max(leastRows, Math.ceil((window.innerHeight - aroundRows) / rowHeight)) : Number.POSITIVE_INFINITY,
  )
  useEffect(() => {
    const frame = requestAnimationFrame(() => startTransition(() => setDrawn(Number.POSITIVE_INFINITY)))
    return () => cancelAnimationFrame(frame)
  }, [])
  return rows.slice(0, drawn).map(row => <TableRow key={row._id} row={row} {...table} />)
}

interface TableRowProps<Row extends Document> {
  row: Row
  columns: readonly ListColumn<Row>[]
  /** The column that stays in view. */
  frozen: string | undefined
  onOpen: ListTableProps<Row>['onOpen']
  rowNames: ListTableProps<Row>['rowNames']
}

const TableRow = observer(function TableRow<Row extends Document>({
  row,
  columns,
  frozen,
  onOpen,
  rowNames,
}: TableRowProps<Row>) {
  // Links and boxes in the row have their own meaning, and whoever marks text does not want to leave.
  const open = (click: MouseEvent) => {
    const isOwn = (click.target as Element).closest('a, button, input') || !document.getSelection()?.isCollapsed
    if (!isOwn) onOpen?.(row, click)
  }
  return (
    <tr {...rowNames?.(row)} onClick={onOpen && open} data-opens={onOpen && true}>
      {columns.map(column => (
        <td
          key={column.key}
          data-amount={column.isAmount || undefined}
          data-frozen={column.key === frozen || undefined}
          role={column.isName ? 'rowheader' : undefined}
        >
          {column.cell(row)}
        </td>
      ))}
    </tr>
  )
})

interface HeadCellProps {
  column: Omit<ListColumn<never>, 'cell'>
  isFrozen: boolean
  view: Arrangement | undefined
  onSort: ((sortBy: string) => void) | undefined
  /** The widths of all columns while the edge is held; nothing once it is let go. */
  onPull(pulled: Widths | undefined): void
}

const HeadCell = observer(function HeadCell({ column, isFrozen, view, onSort, onPull }: HeadCellProps) {
  const { key, title, sortBy, isAmount, head } = column
  const isSorted = sortBy !== undefined && sortBy === view?.sortBy
  const isAscending = view?.sortDirection === 1
  const Arrow = isAscending ? IconArrowUp : IconArrowDown
  return (
    <th
      scope="col"
      data-id={sortBy}
      data-field={key}
      data-amount={isAmount || undefined}
      data-frozen={isFrozen || undefined}
      aria-sort={isSorted ? (isAscending ? 'ascending' : 'descending') : undefined}
    >
      {head ??
        (sortBy && onSort ? (
          <button type="button" className={styles.sort} onClick={() => onSort(sortBy)}>
            <Ellipsis>{title}</Ellipsis>
            {isSorted && (
              <Arrow
                id="sort-direction"
                className={isAscending ? 'fa-sort-amount-asc' : 'fa-sort-amount-desc'}
                size={14}
                aria-hidden
              />
            )}
          </button>
        ) : (
          <Ellipsis className={styles.title}>{title}</Ellipsis>
        ))}
      {!head && view && isDesktop() && (
        <Grip column={key} onPull={onPull} onRelease={widths => void view.resize(widths)} />
      )}
    </th>
  )
})

interface GripProps extends Pick<HeadCellProps, 'onPull'> {
  column: string
  onRelease(widths: Widths): void
}

/** The edge of a column, to be pulled. The others stay as they are drawn, also where they had some of the room left over. */
function Grip({ column, onPull, onRelease }: GripProps) {
  const pull = useRef<{ from: number; drawn: Widths; widths?: Widths }>(undefined)
  return (
    <span
      className={`grip ${styles.grip}`}
      onPointerDown={({ currentTarget, pointerId, clientX }) => {
        currentTarget.setPointerCapture(pointerId)
        pull.current = { from: clientX, drawn: drawnWidths(currentTarget.closest('table')!) }
      }}
      onPointerMove={({ currentTarget, clientX }) => {
        if (!pull.current) return
        // Safari marks the text below, and would drag that the next time.
        getSelection()?.removeAllRanges()
        const { from, drawn } = pull.current
        currentTarget.classList.add('dragging')
        pull.current.widths = { ...drawn, [column]: Math.max(leastColumnWidth, drawn[column]! + clientX - from) }
        onPull(pull.current.widths)
      }}
      onLostPointerCapture={({ currentTarget }) => {
        currentTarget.classList.remove('dragging')
        const widths = pull.current?.widths
        if (widths && widths[column] !== pull.current?.drawn[column]) onRelease(widths)
        pull.current = undefined
        onPull(undefined)
      }}
    />
  )
}
