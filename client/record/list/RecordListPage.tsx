/*
 * Opens the search of a list once and decides what is drawn with it: the table, or another view
 * that the spec offers. The saved setting chooses between them, unless the address held a type on
 * arrival, which brings up the table whatever is saved. Either view gets the same search object,
 * so switching does not open a new one. For the table, one call of useRecordTable supplies the
 * rows, and its list goes to the export, import and bulk tools, so they work on the same search
 * and sort as the table below them.
 */
import { Button } from '@mantine/core'
import { IconPlus } from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { useWidth } from 'client/platform/device'
import { numberText } from 'client/platform/numbers'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { ExportTool } from 'client/record/export/ExportTool'
import { AppliedFilter } from 'client/record/filters/AppliedFilter'
import { SavedFilterMenu } from 'client/record/filters/SavedFilterMenu'
import { ImportTool } from 'client/record/import/ImportTool'
import { SearchTool } from 'client/record/search/SearchTool'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { observer } from 'mobx-react-lite'
import { smsActive } from 'model/accounts/userHelpers'
import { recordKinds } from 'model/record/recordKinds'
import { type ReactNode, useState } from 'react'
import { Link, useNavigationType, useSearchParams } from 'react-router'
import { BulkActions } from './BulkActions'
import { ColumnChooser } from './ColumnChooser'
import type { AnyRow } from './cells'
import { ListFoot } from './ListFoot'
import { type ListSearch, openListSearch } from './listSearch'
import type { ListSpec } from './listSpec'
import styles from './RecordListPage.module.css'
import { RecordTable, useRecordTable } from './RecordTable'
import { useTableSettings } from './tableSettings'
import { ViewSwitch } from './ViewSwitch'

/** The page of any kind of record: its table, or what the person wants to see in its place. */
export const RecordListPage = observer(function RecordListPage<Row extends AnyRow>({ spec }: { spec: ListSpec<Row> }) {
  const { kind, views, start, New } = spec
  const { module, addPath, filterType, table } = recordKinds[kind]
  const isStepBack = useNavigationType() === 'POP'
  const [query] = useSearchParams()
  // Dashboards lead to the records that they have counted, which stand in the table.
  const [isLed, setLed] = useState(query.has('type'))
  // Runs on the first render alone, so later changes of the address neither reopen the search nor
  // replace its criteria. A step back is passed on, because openListSearch needs to know whether
  // the person returns or arrives anew.
  const [search] = useState(() => openListSearch(spec.search, isStepBack, { criteria: start?.(query), isLed }))
  const { isTable, showTable } = useTableSettings(table, module)
  const isNarrow = useWidth() === 'narrow'
  // Undefined when the spec has no views or does not offer the other one at this width. Then there
  // is no switch, and the table shows even if the setting says otherwise.
  const offered = views?.other.isOffered(isNarrow) ? views : undefined
  const Other = isTable || isLed ? undefined : offered?.other.View

  // Gives false without the right to add, so whoever places the result draws nothing. An empty
  // list can show both variants at once, in the head and in place of the rows; the id goes to the
  // filled one alone, as it must be unique in the document.
  const newRecord = (variant: 'filled' | 'default') =>
    can(module, 'add') &&
    (New ? (
      <New variant={variant} />
    ) : (
      <Button
        component={Link}
        id={variant === 'filled' ? `${filterType ?? kind}AddListPage` : undefined}
        to={addPath}
        variant={variant}
        leftSection={<IconPlus />}
      >
        {t('menu.new')}
      </Button>
    ))
  // The switch shows what is on screen, not what is saved: with isLed set it stands on the table
  // although the setting may name the other view.
  const viewSwitch = offered && (
    <ViewSwitch
      views={offered}
      isTable={!Other}
      onChange={(isTable, method) => {
        // Without this, choosing the other view would change the setting while isLed went on
        // holding the table in place.
        setLed(false)
        showTable(isTable, method)
      }}
    />
  )
  if (Other) return <Other search={search} newRecord={newRecord('filled')} viewSwitch={viewSwitch} />
  // A component of its own, so that the hooks that fetch the rows and the total do not run while
  // the other view is shown.
  return <TablePage spec={spec} search={search} newRecord={newRecord} viewSwitch={viewSwitch} />
})

interface TablePageProps<Row extends AnyRow> {
  spec: ListSpec<Row>
  search: ListSearch
  newRecord(variant: 'filled' | 'default'): ReactNode
  viewSwitch: ReactNode
}

/** Table, page head with its tools, pages, and what can be done with ticked rows. */
const TablePage = observer(function TablePage<Row extends AnyRow>(props: TablePageProps<Row>) {
  const { spec, search, newRecord, viewSwitch } = props
  const { module, filterType } = recordKinds[spec.kind]
  const table = useRecordTable(spec, search)
  const { list, heading, sums, view, page, titleOf } = table
  const isPhone = useWidth() === 'narrow'
  // Decides what an empty table says: with criteria or a saved filter it offers to reset them,
  // otherwise to add the first record.
  const isSearched = search.isNarrowed || !!search.appliedFilter
  const reset = () => search.reset()

  return (
    <Page
      form="table"
      className={styles.page}
      title={t(spec.title)}
      total={heading === undefined ? '' : numberText(heading)}
      actions={
        isPhone ? (
          newRecord('filled')
        ) : (
          <>
            <AppliedFilter search={search} />
            {newRecord('filled')}
            {sums}
          </>
        )
      }
      tools={
        <>
          {spec.Filter && <spec.Filter search={search} />}
          {can('search', 'show') && <SearchTool search={search} />}
          {filterType && <SavedFilterMenu search={search} />}
          {spec.exportMethod && can(module, 'export') && <ExportTool method={spec.exportMethod} list={list} />}
          {spec.importType && can(module, 'import') && <ImportTool type={spec.importType} list={list} />}
          {spec.SmsToAll && smsActive(currentUser()!) && <spec.SmsToAll list={list} />}
          {!isPhone && <ColumnChooser view={view} titleOf={titleOf} />}
          {viewSwitch}
        </>
      }
      foot={!isPhone && <ListFoot view={view} page={page} total={list.total} search={search} />}
    >
      {isPhone && <AppliedFilter search={search} />}
      {isPhone && sums}
      {!isPhone && <BulkActions spec={spec} list={list} />}
      <RecordTable
        {...table}
        spec={spec}
        onReset={reset}
        empty={
          <EmptyState
            text={t(isSearched ? 'table.emptyTable' : spec.noneYet)}
            action={
              isSearched ? (
                <Button variant="default" onClick={reset}>
                  {t('table.reset')}
                </Button>
              ) : (
                newRecord('default')
              )
            }
          />
        }
      />
    </Page>
  )
})
