import { Button } from '@mantine/core'
import { IconPlus } from '@tabler/icons-react'
import { useAnswer } from 'client/platform/answer'
import { call } from 'client/platform/connection'
import { useWidth } from 'client/platform/device'
import { numberText } from 'client/platform/numbers'
import { can, currentRights } from 'client/platform/rights'
import { t, textOf } from 'client/platform/texts'
import { useCustomFields } from 'client/record/customFields'
import { ExportTool } from 'client/record/export/ExportTool'
import { SavedFilterMenu } from 'client/record/filters/SavedFilterMenu'
import { ImportTool } from 'client/record/import/ImportTool'
import { SearchTool } from 'client/record/search/SearchTool'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { observer } from 'mobx-react-lite'
import { visibleColumns } from 'model/accounts/rights'
import type { TableColumn } from 'model/accounts/users'
import type { CustomFieldDefinition } from 'model/record/customFields'
import { columnOf } from 'model/record/listColumns'
import { columnKey, pageCount, tableKeys } from 'model/record/listTables'
import { nameOf, type RecordKind, recordKinds } from 'model/record/recordKinds'
import { useEffect, useState } from 'react'
import { Link, useNavigationType } from 'react-router'
import { BulkActions } from './BulkActions'
import { ColumnChooser } from './ColumnChooser'
import { type AnyRow, nameCell, sharedCell } from './cells'
import { ListFoot, PhonePager } from './ListFoot'
import { type ListColumn, ListTable } from './ListTable'
import { type ListSearch, openListSearch } from './listSearch'
import type { ListSpec, OpenList } from './listSpec'
import styles from './RecordListPage.module.css'
import { ChooseAll, RowBox } from './selection'
import { type TableView, useTableSettings } from './tableSettings'

/** The list of any kind of record: table, page head with its tools, pages, and what can be done with ticked rows. */
export const RecordListPage = observer(function RecordListPage<Row extends AnyRow>({ spec }: { spec: ListSpec<Row> }) {
  const { module, table, addPath, path } = recordKinds[spec.kind]
  const isStepBack = useNavigationType() === 'POP'
  const [search] = useState(() => openListSearch(spec.kind, isStepBack))
  const { ready, definitions } = useCustomFields(spec.kind)
  const view = useTableSettings(table, module, ready ? definitions : undefined)
  const { rows, total, page } = usePageOfRows(spec, search, view)
  const isPhone = useWidth() === 'narrow'
  useEffect(() => void spec.loadCard(), [])
  const list: OpenList = {
    search,
    sort: view.sort,
    total: total ?? 0,
    rows: rows.docs,
    definitions,
    fields: visibleColumns(currentRights(), module, spec.fields),
  }
  const titleOf = (column: TableColumn) => titleOfColumn(spec.kind, column, definitions)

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
      actions={!isPhone && newRecord('filled')}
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
      <ListTable
        columns={columnsOf(spec, list, view, titleOf)}
        rows={rows}
        view={view}
        onSort={sortBy => {
          search.selection.clear()
          view.turn(sortBy)
        }}
        search={search}
        pager={isPhone && <PhonePager page={page} pages={pageCount(list.total, view.rowsPerPage)} search={search} />}
        phoneItem={row => ({ title: nameOf(spec.kind, row), path: path + row._id, ...spec.phoneItem(row) })}
        empty={
          <EmptyState
            text={t('table.emptyTable')}
            action={
              search.criteria ? (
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

/** One page of the records that fit, and how many fit in all. */
function usePageOfRows<Row extends AnyRow>(spec: ListSpec<Row>, search: ListSearch, view: TableView) {
  const { rowsPerPage, sort } = view
  const { criteria, total } = search
  // Others may have deleted the rows of the page that the person comes back to.
  const page = total === undefined ? search.page : Math.max(1, Math.min(search.page, pageCount(total, rowsPerPage)))
  const feed = spec.useRows(rowsPerPage, (page - 1) * rowsPerPage, sort, criteria)
  const { ready, isChanging, error, moves } = feed
  if (ready || error) search.rows = feed.docs
  const docs = search.rows as Row[]

  useAnswer(
    () => call(spec.countMethod, criteria),
    total => search.count(total),
    [criteria, page, moves],
  )

  const isBeyondLast = docs.length === 0 && total !== 0
  return { rows: { docs, ready: ready && !isBeyondLast, isChanging, error }, total, page }
}

function titleOfColumn(kind: RecordKind, column: TableColumn, definitions: CustomFieldDefinition[]) {
  const key = columnKey(column)
  const title = columnOf(tableKeys[recordKinds[kind].table], key)?.title
  return title ? textOf(title) : (definitions.find(({ _id }) => _id === key)?.name ?? '')
}

function columnsOf<Row extends AnyRow>(
  { kind, cells }: ListSpec<Row>,
  { search: { selection }, rows }: OpenList,
  view: TableView,
  titleOf: (column: TableColumn) => string,
): ListColumn<Row>[] {
  const { filterType, nameField, path, table } = recordKinds[kind]
  const boxClass = `${filterType ?? kind}Check`
  const selectionColumn = {
    key: 'action',
    title: t('choose'),
    width: 48,
    head: <ChooseAll id={`${boxClass}All`} selection={selection} ids={rows.map(row => row._id)} />,
    cell: (row: Row) => <RowBox className={boxClass} selection={selection} id={row._id} name={nameOf(kind, row)} />,
  }
  return view.columns
    .filter(column => !column.hide)
    .map(column => {
      const key = columnKey(column)
      if (key === 'action' && !cells.action) return selectionColumn
      const cell =
        key === nameField ? (row: Row) => nameCell(path + row._id, nameOf(kind, row)) : (cells[key] ?? sharedCell(key))
      return {
        key,
        title: titleOf(column),
        width: column.width ?? 187,
        sortBy: columnOf(tableKeys[table], key)?.sortBy,
        cell,
      }
    })
}
