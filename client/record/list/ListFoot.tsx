/*
 * Tells which rows of a search are in view and leads to the other pages, in one form for under the
 * table and a smaller one for phones. Both take the page and the total from outside and only ask
 * `search` to turn, so the new range appears when those values come back changed. Pages count from
 * 1, and both forms share the same sum for the range.
 */
import { VisuallyHidden } from '@mantine/core'
import { numberText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { Pager } from 'client/ui/Pager'
import { Segments } from 'client/ui/Segments'
import { observer } from 'mobx-react-lite'
import { pageCount, rowsPerPageChoices } from 'model/record/listTables'
import styles from './ListFoot.module.css'
import type { ListSearch } from './listSearch'
import type { TableView } from './tableSettings'

interface ListFootProps {
  /**
   * `showRows` is asked for apart from the picked parts, so any object that offers it with this
   * signature will do.
   */
  view: Pick<TableView, 'table' | 'rowsPerPage'> & { showRows(rows: number): void }
  search: Pick<ListSearch, 'turnTo'>
  page: number
  total: number
}

/** How many rows a page has, and the way to the others. */
export const ListFoot = observer(function ListFoot({ view, search, page, total }: ListFootProps) {
  const { rowsPerPage } = view
  return (
    <>
      <span className={styles.word}>{t('table.show')}</span>
      <div id="search-limit">
        <Segments
          label={t('table.show')}
          value={rowsPerPage}
          options={rowsPerPageChoices(view.table).map(value => ({ value, label: value }))}
          onChange={rows => {
            view.showRows(rows)
            // The old page may not exist at the new size: page 6 of 120 rows is the last with 20 a
            // page, but with 50 it would begin at row 251.
            search.turnTo(1)
          }}
        />
      </div>
      <span className={styles.word}>{t('table.atThePage')}</span>
      <div className={styles.pages}>
        <span role="status" className={styles.range}>
          {rangeOf({ page, rowsPerPage, total })}
        </span>
        {total > 0 && <Pager page={page} pages={pageCount(total, rowsPerPage)} onTurn={next => search.turnTo(next)} />}
      </div>
    </>
  )
})

/** Which rows one sees, of how many. It is read out after each search and each turned page. */
function rangeOf({ page, rowsPerPage, total }: { page: number; rowsPerPage: number; total: number }) {
  // Without this, an empty result would read as rows 1 to 0.
  if (total === 0) return ''
  const from = (page - 1) * rowsPerPage + 1
  // The last page is seldom full. Page 3 of 120 rows with 50 a page begins at 2 * 50 + 1 = 101 and
  // ends at 120, not 150.
  const to = Math.min(total, page * rowsPerPage)
  return t('table.range', { from: numberText(from), to: numberText(to), total: numberText(total) })
}

interface PhonePagerProps {
  search: Pick<ListSearch, 'turnTo'>
  page: number
  /**
   * Passed in directly, as there is no choice of page size here and so no need for a view.
   */
  rowsPerPage: number
  total: number
}

/** Comes after the last row: a phone needs its height for rows. */
export const PhonePager = observer(function PhonePager({ search, page, rowsPerPage, total }: PhonePagerProps) {
  const pages = pageCount(total, rowsPerPage)
  // The range is drawn even when there is just one page, so that a screen reader still hears the
  // result of a search; only the pager is left out then.
  return (
    <>
      <VisuallyHidden role="status">{rangeOf({ page, rowsPerPage, total })}</VisuallyHidden>
      {pages > 1 && (
        <div className={styles.phonePager}>
          <Pager page={page} pages={pages} onTurn={next => search.turnTo(next)} />
        </div>
      )}
    </>
  )
})
