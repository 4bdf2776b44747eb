import { useWidth } from 'client/platform/device'
import { useEntryState } from 'client/platform/entryState'
import { t } from 'client/platform/texts'
import type { AnyRow } from 'client/record/list/cells'
import { ListFoot } from 'client/record/list/ListFoot'
import { type ListCriteria, ListSearch } from 'client/record/list/listSearch'
import type { ListSpec } from 'client/record/list/listSpec'
import { type FixedColumns, RecordTable, useRecordTable } from 'client/record/list/RecordTable'
import { EmptyState } from 'client/ui/EmptyState'
import page from 'client/ui/Page.module.css'
import { observer } from 'mobx-react-lite'
import { type Question, searchBehind } from 'model/record/figures'
import styles from './CountedRecords.module.css'

export interface Counted {
  question: Question
  /** The figure itself, which follows every change. */
  total: number | undefined
}

interface CountedRecordsProps<Row extends AnyRow> extends Counted {
  list: ListSpec<Row>
  /** Leaves out all other columns of the person's own list. */
  only?: readonly string[]
  /** In place of those. */
  fixed?: FixedColumns
}

/** The records behind a figure. One reads here: nothing is ticked. */
export const CountedRecords = observer(function CountedRecords<Row extends AnyRow>(props: CountedRecordsProps<Row>) {
  const { question, total, only, fixed } = props
  const criteria = searchBehind(question) as ListCriteria
  // Another question starts on its first page; whoever steps back from a record is where he was.
  const search = useEntryState(`${question.of} ${JSON.stringify(criteria)}`, () => {
    const search = new ListSearch(props.list.search)
    search.criteria = criteria
    return search
  })
  const list: ListSpec<Row> = {
    ...props.list,
    countMethod: undefined,
    useTotals: () => ({ count: total, sums: undefined }),
  }
  const table = useRecordTable(list, search, fixed)
  const isPhone = useWidth() === 'narrow'
  return (
    <div className={styles.whole}>
      <RecordTable {...table} spec={list} only={only} empty={<EmptyState text={t('table.emptyTable')} />} />
      {!isPhone && (
        <footer className={page.foot}>
          <ListFoot view={table.view} page={table.page} total={table.list.total} search={search} />
        </footer>
      )}
    </div>
  )
})
