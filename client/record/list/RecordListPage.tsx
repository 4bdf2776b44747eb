import { Button } from '@mantine/core'
import { IconPlus } from '@tabler/icons-react'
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
import { recordKinds } from 'model/record/recordKinds'
import { useEffect, useState } from 'react'
import { Link, useNavigationType } from 'react-router'
import { BulkActions } from './BulkActions'
import { ColumnChooser } from './ColumnChooser'
import type { AnyRow } from './cells'
import { ListFoot } from './ListFoot'
import { openListSearch } from './listSearch'
import type { ListSpec } from './listSpec'
import styles from './RecordListPage.module.css'
import { RecordTable, useRecordTable } from './RecordTable'

/** The list of any kind of record: table, page head with its tools, pages, and what can be done with ticked rows. */
export const RecordListPage = observer(function RecordListPage<Row extends AnyRow>({ spec }: { spec: ListSpec<Row> }) {
  const { module, addPath } = recordKinds[spec.kind]
  const isStepBack = useNavigationType() === 'POP'
  const [search] = useState(() => openListSearch(spec.kind, isStepBack))
  const table = useRecordTable(spec, search)
  const { list, total, view, page, titleOf } = table
  const isPhone = useWidth() === 'narrow'
  const isSearched = search.isNarrowed || !!search.appliedFilter
  useEffect(() => void spec.loadCard(), [])

  const newRecord = (variant: 'filled' | 'default') =>
    can(module, 'add') && (
      <Button component={Link} to={addPath} variant={variant} leftSection={<IconPlus size={16} stroke={1.75} />}>
        {t('menu.new')}
      </Button>
    )
  return (
    <Page
      form="table"
      className={styles.page}
      title={t(spec.title)}
      total={total === undefined ? '' : numberText(total)}
      actions={
        !isPhone && (
          <>
            <AppliedFilter search={search} />
            {newRecord('filled')}
          </>
        )
      }
      tools={
        <>
          {can('search', 'show') && <SearchTool search={search} />}
          {spec.hasSavedFilters && <SavedFilterMenu search={search} />}
          {spec.exportMethod && can(module, 'export') && <ExportTool method={spec.exportMethod} list={list} />}
          {spec.importType && can(module, 'import') && <ImportTool type={spec.importType} list={list} />}
          {!isPhone && <ColumnChooser view={view} titleOf={titleOf} />}
        </>
      }
      foot={!isPhone && <ListFoot view={view} page={page} total={list.total} search={search} />}
    >
      {isPhone && <AppliedFilter search={search} />}
      <RecordTable
        {...table}
        spec={spec}
        empty={
          <EmptyState
            text={t(isSearched ? 'table.emptyTable' : spec.noneYet)}
            action={
              isSearched ? (
                <Button variant="default" onClick={() => search.reset()}>
                  {t('table.reset')}
                </Button>
              ) : (
                newRecord('default')
              )
            }
          />
        }
      />
      {!isPhone && <BulkActions spec={spec} list={list} />}
    </Page>
  )
})
