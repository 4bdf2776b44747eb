/*
 * Lists the records behind a card page by page, with a footer on wide screens and a pager of its
 * own on a phone. The question becomes search criteria, the place tells which page and how many
 * rows, and `useRows` of the matching list asks for that slice. The total is handed in and may
 * change while somebody reads, so the page is fitted to it on every render and never written back.
 * The place belongs to the caller, which lets it outlive this list.
 */
import { useWidth } from 'client/platform/device'
import { currentRights } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { type AnyRow, nameCell, sharedCell } from 'client/record/list/cells'
import { ListFoot, PhonePager } from 'client/record/list/ListFoot'
import { type ListColumn, ListTable } from 'client/record/list/ListTable'
import type { ListCriteria } from 'client/record/list/listSearch'
import { EmptyState } from 'client/ui/EmptyState'
import page from 'client/ui/Page.module.css'
import { makeAutoObservable } from 'mobx'
import { observer } from 'mobx-react-lite'
import { isHidden } from 'model/accounts/rights'
import { figures, type Question, searchBehind } from 'model/record/figures'
import { pageCount } from 'model/record/listTables'
import { nameOf, recordKinds } from 'model/record/recordKinds'
import { recordLists } from './records'

/** Where somebody is among the records of a card. */
export class ListPlace {
  /**
   * Counts from 1; the number of rows to skip is worked out from it.
   */
  page = 1
  scrollTop = 0
  rowsPerPage = 25
  readonly boardPlaces = new Map<string, number>()

  constructor() {
    // The two set to false are not observed, so remembering a scroll position redraws nothing. A
    // change of `page` or `rowsPerPage` does.
    makeAutoObservable(this, { scrollTop: false, boardPlaces: false })
  }

  /**
   * Another page starts at its top. MobX makes the method an action, so observers see both changes
   * at once.
   */
  turnTo(page: number) {
    this.page = page
    this.scrollTop = 0
  }

  /**
   * Leaves `page` as it is, even if there are now fewer pages: with page 5 kept and 3 left, the
   * list shows page 3.
   */
  showRows(rowsPerPage: number) {
    this.rowsPerPage = rowsPerPage
  }
}

interface CardRecordsProps {
  question: Question
  /** The figure itself, which follows every change. */
  total: number | undefined
  place: ListPlace
}

/** The records behind a card, those that were closed or made last before the others. One reads here: nothing is ticked. */
export const CardRecords = observer(function CardRecords({ question, total, place }: CardRecordsProps) {
  const { of } = question
  const { kind } = figures[of]
  // There has to be a list for this kind of question. Its own phone item wins over the general
  // one.
  const { list, columns, phoneItem = list.phoneItem } = recordLists[of]!
  const { module, nameField, path, table } = recordKinds[kind]
  const isPhone = useWidth() === 'narrow'
  // The tab of the question names the date to sort by, so the tab has to exist among those of the
  // figure.
  const { date } = (figures[of].tabs as Record<string, { date: string }>)[question.tab]!
  // An unknown total counts as no records here, but the line below then keeps the page of the
  // place instead of falling back to the first. With a known total of 0 it still yields page 1.
  const pages = pageCount(total ?? 0, place.rowsPerPage)
  // Others may have closed or deleted what stood on the last one.
  const at = Math.max(1, total === undefined ? place.page : Math.min(place.page, pages))
  const { rowsPerPage } = place
  const criteria = searchBehind(question) as ListCriteria
  // Page 3 with 25 rows skips 50. The -1 puts the latest date first.
  const { docs, ready, isChanging, error } = list.useRows(rowsPerPage, (at - 1) * rowsPerPage, { [date]: -1 }, criteria)

  // What is still open has no end, so the `endDay` column is left out there.
  const hasEnd = question.tab !== 'open'
  const shown = columns.filter(({ key }) => !isHidden(currentRights(), module, key) && (hasEnd || key !== 'endDay'))
  // Used where a column brings no cell of its own. A cell of the list comes first, then the name
  // as a link to the record, then the cell shared by all lists.
  const cellOf = (key: string) =>
    key === nameField && !list.cells[key]
      ? (row: AnyRow) => nameCell(path + row._id, nameOf(kind, row))
      : (list.cells[key] ?? sharedCell(key))
  return (
    <>
      <ListTable
        columns={shown.map(
          ({ title, cell, ...column }): ListColumn<AnyRow> => ({
            ...column,
            title: t(title),
            isName: column.key === nameField,
            cell: cell ?? cellOf(column.key),
          }),
        )}
        rows={{ docs, ready, isChanging, error }}
        search={place}
        phoneItem={row => ({ title: nameOf(kind, row), path: path + row._id, ...phoneItem(row) })}
        pager={isPhone && <PhonePager page={at} rowsPerPage={rowsPerPage} total={total ?? 0} search={place} />}
        empty={<EmptyState text={t('table.emptyTable')} />}
      />
      {!isPhone && (
        <footer className={page.foot}>
          <ListFoot
            view={{ table, rowsPerPage, showRows: rows => place.showRows(rows) }}
            page={at}
            total={total ?? 0}
            search={place}
          />
        </footer>
      )}
    </>
  )
})
