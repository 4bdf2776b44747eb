/*
 * Shows one page of places as a table with its count, a pager and a button for a new one. The page
 * number and the rows per page go to the subscription given as `useRows`; its `moves` tells when
 * the total has to be asked for again. A wide screen has its pager in the foot of the page, a
 * phone has it in the table.
 */
import { Button } from '@mantine/core'
import { IconPlus } from '@tabler/icons-react'
import { useAnswer } from 'client/platform/answer'
import { call } from 'client/platform/connection'
import { useWidth } from 'client/platform/device'
import { numberText } from 'client/platform/numbers'
import { type TextKey, t } from 'client/platform/texts'
import { ListFoot, PhonePager } from 'client/record/list/ListFoot'
import { type ListColumn, type ListRows, ListTable } from 'client/record/list/ListTable'
import type { PhoneItem } from 'client/record/list/PhoneList'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import type { Document } from 'live/selector'
import { observer } from 'mobx-react-lite'
import type { ModuleName } from 'model/accounts/rights'
import type { MethodTaking } from 'model/api'
import { type ReactNode, useState } from 'react'
import { Link } from 'react-router'
import { mayDo } from './placeSpec'

export interface PlaceColumn<Row> {
  key: string
  title: TextKey
  /**
   * Left out or undefined, the table gives it 187.
   */
  width?: number | undefined
  cell(row: Row): ReactNode
}

export interface PlaceListProps<Row extends Document> {
  title: TextKey
  /** Said of an empty list. */
  noneYet?: TextKey
  module: ModuleName
  path: string
  addPath: string
  /** This device keeps the rows per page under this name. */
  keptUnder: string
  columns: PlaceColumn<Row>[]
  /** The subscription that brings one page, counted from 1. */
  useRows(rows: number, page: number): ListRows<Row> & { moves: number }
  countMethod: MethodTaking<[], number>
  phoneItem(row: Row): Omit<PhoneItem, 'path'>
}

/** All stores, branches or suppliers, page by page. */
export const PlaceList = observer(function PlaceList<Row extends Document>(props: PlaceListProps<Row>) {
  const {
    title,
    noneYet = 'noEntries',
    module,
    path,
    addPath,
    keptUnder,
    columns,
    useRows,
    countMethod,
    phoneItem,
  } = props
  // Where nothing is kept, `Number(null)` is 0, and text that is no number gives NaN; both fall
  // back to 10.
  const [rowsPerPage, setRowsPerPage] = useState(() => Number(localStorage.getItem(keptUnder)) || 10)
  const [page, setPage] = useState(1)
  const [total, setTotal] = useState<number>()
  // One object for as long as the list stands. It is changed in place, which draws nothing by
  // itself.
  const [place] = useState(() => ({ page: 1, scrollTop: 0 }))
  const rows = useRows(rowsPerPage, page)
  const isPhone = useWidth() === 'narrow'
  // Until the first answer `total` is undefined: the title then shows no number, while the pagers
  // count with 0.
  useAnswer(() => call(countMethod), setTotal, [rows.moves])

  const search = {
    // Puts the kept place at the top of the new page first; `setPage` then causes the drawing and
    // moves the subscription on.
    turnTo(next: number) {
      Object.assign(place, { page: next, scrollTop: 0 })
      setPage(next)
    },
  }
  const view = {
    rowsPerPage,
    // It can be as long as that of products.
    table: 'product' as const,
    showRows(count: number) {
      localStorage.setItem(keptUnder, String(count))
      setRowsPerPage(count)
    },
  }
  // Without the right this is false, so both the title bar and the empty list go without a button.
  const add = (variant: 'filled' | 'default') =>
    mayDo(module, 'add') && (
      <Button component={Link} to={addPath} variant={variant} leftSection={<IconPlus />}>
        {t('menu.new')}
      </Button>
    )
  return (
    <Page
      form="table"
      title={t(title)}
      total={total === undefined ? '' : numberText(total)}
      actions={add('filled')}
      foot={!isPhone && <ListFoot view={view} page={page} total={total ?? 0} search={search} />}
    >
      <ListTable
        columns={columns.map(
          ({ title, width = 187, ...column }): ListColumn<Row> => ({ ...column, title: t(title), width }),
        )}
        rows={rows}
        search={place}
        pager={isPhone && <PhonePager page={page} rowsPerPage={rowsPerPage} total={total ?? 0} search={search} />}
        phoneItem={row => ({ path: path + row._id, ...phoneItem(row) })}
        empty={<EmptyState text={t(noneYet)} action={add('default')} />}
      />
    </Page>
  )
})
