/*
 * Lists the records that a figure has counted. The question behind the figure becomes search
 * criteria, a `ListSearch` carries them, and the usual table of the list shows the result in a few
 * columns. The search is kept in the entry state, so that the place in the list outlives a visit
 * to a record. `listed` wraps all this into a component for a tab.
 */
import { useWidth } from 'client/platform/device'
import { useEntryState } from 'client/platform/entryState'
import { t } from 'client/platform/texts'
import type { AnyRow } from 'client/record/list/cells'
import { ListFoot } from 'client/record/list/ListFoot'
import { type ListCriteria, ListSearch } from 'client/record/list/listSearch'
import type { ListSpec } from 'client/record/list/listSpec'
import { RecordTable, useRecordTable } from 'client/record/list/RecordTable'
import { EmptyState } from 'client/ui/EmptyState'
import page from 'client/ui/Page.module.css'
import { observer } from 'mobx-react-lite'
import { searchBehind } from 'model/record/figures'
import { questionOf } from 'model/statistics/statistics'
import { useMemo } from 'react'
import styles from './CountedRecords.module.css'
import type { CountedProps } from './statisticsSpec'

interface CountedRecordsProps<Row extends AnyRow> extends CountedProps {
  list: ListSpec<Row>
  /**
   * Passed to the table as `only`, so they have to be names of columns that `list` has.
   */
  columns: readonly string[]
}

/** The records behind a figure. */
export const CountedRecords = observer(function CountedRecords<Row extends AnyRow>(props: CountedRecordsProps<Row>) {
  const { of, query, total, columns } = props
  // A new object on each render, which is why its JSON text and not the object itself tells
  // questions apart below.
  const criteria = searchBehind(questionOf(of, query)) as ListCriteria
  // Another question starts on its first page; whoever steps back from a record is where he was.
  const left = useEntryState(`${of} ${JSON.stringify(criteria)}`, () => ({}) as { search?: ListSearch })
  // `left` changes with the question, so it is enough as a dependency; with `criteria` there, each
  // render would make a new search. The former search is handed to the new one before it is
  // replaced, and the criteria are set afterwards so that those of the present question count.
  const search = useMemo(() => {
    const search = new ListSearch(props.list.search, left.search)
    search.criteria = criteria
    left.search = search
    return search
  }, [left])
  // The figure already knows how many records there are, so the list's own totals are replaced by
  // that number and no sums.
  const list = { ...props.list, useTotals: () => ({ count: total, sums: undefined }) }
  const table = useRecordTable(list, search)
  // A narrow screen goes without the foot.
  const isPhone = useWidth() === 'narrow'
  return (
    <div className={styles.whole}>
      <RecordTable {...table} spec={list} only={columns} empty={<EmptyState text={t('table.emptyTable')} />} />
      {!isPhone && (
        <div className={page.foot}>
          <ListFoot view={table.view} page={table.page} total={table.list.total} search={search} />
        </div>
      )}
    </div>
  )
})

/** For a tab: its records, in these columns of their usual list. */
export const listed =
  <Row extends AnyRow>(list: ListSpec<Row>, ...columns: string[]) =>
  (props: CountedProps) => <CountedRecords key={list.kind} {...props} list={list} columns={columns} />
