import { useWidth } from 'client/platform/device'
import { t } from 'client/platform/texts'
import type { AnyRow } from 'client/record/list/cells'
import { ListFoot } from 'client/record/list/ListFoot'
import { type ListCriteria, ListSearch } from 'client/record/list/listSearch'
import { RecordTable, useRecordTable } from 'client/record/list/RecordTable'
import { EmptyState } from 'client/ui/EmptyState'
import page from 'client/ui/Page.module.css'
import { observer } from 'mobx-react-lite'
import { searchBehind } from 'model/record/figures'
import { questionOf, type StatisticsQuery } from 'model/statistics/statistics'
import { useMemo } from 'react'
import styles from './CountedRecords.module.css'
import type { StatisticsSpec } from './statisticsSpec'

interface CountedRecordsProps<Row extends AnyRow> {
  spec: StatisticsSpec<Row>
  query: StatisticsQuery
  /** The figure itself, which follows every change. */
  total: number | undefined
}

/** The records behind a figure. */
export const CountedRecords = observer(function CountedRecords<Row extends AnyRow>(props: CountedRecordsProps<Row>) {
  const { spec, query, total } = props
  const criteria = searchBehind(questionOf(spec.of, query)) as ListCriteria
  // Another question starts on its first page.
  const search = useMemo(() => {
    const search = new ListSearch(spec.list.search)
    search.criteria = criteria
    return search
  }, [JSON.stringify(criteria)])
  const list = { ...spec.list, useTotals: () => ({ count: total, sums: undefined }) }
  const table = useRecordTable(list, search)
  const isPhone = useWidth() === 'narrow'
  return (
    <div className={styles.whole}>
      <RecordTable {...table} spec={list} only={spec.columns} empty={<EmptyState text={t('table.emptyTable')} />} />
      {!isPhone && (
        <div className={page.foot}>
          <ListFoot view={table.view} page={table.page} total={table.list.total} search={search} />
        </div>
      )}
    </div>
  )
})
