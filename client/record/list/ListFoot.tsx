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
  view: Pick<TableView, 'table' | 'rowsPerPage'> & { showRows(rows: number): void }
  search: Pick<ListSearch, 'turnTo'>
  page: number
  total: number
}

/** How many rows a page has, and the way to the others. */
export const ListFoot = observer(function ListFoot({ view, search, page, total }: ListFootProps) {
  const { rowsPerPage } = view
  const first = (page - 1) * rowsPerPage + 1
  const last = Math.min(total, page * rowsPerPage)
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
            search.turnTo(1)
          }}
        />
      </div>
      <span className={styles.word}>{t('table.atThePage')}</span>
      <div className={styles.pages}>
        {/* Read out after each search and each turned page. */}
        <span role="status" className={styles.range}>
          {total > 0 &&
            t('table.range', {
              from: numberText(first),
              to: numberText(last),
              total: numberText(total),
            })}
        </span>
        {total > 0 && <Pager page={page} pages={pageCount(total, rowsPerPage)} onTurn={next => search.turnTo(next)} />}
      </div>
    </>
  )
})

interface PhonePagerProps {
  search: Pick<ListSearch, 'turnTo'>
  page: number
  pages: number
}

/** Comes after the last row: a phone needs its height for rows. */
export const PhonePager = ({ search, page, pages }: PhonePagerProps) =>
  pages > 1 && (
    <div className={styles.phonePager}>
      <Pager page={page} pages={pages} onTurn={next => search.turnTo(next)} />
    </div>
  )
