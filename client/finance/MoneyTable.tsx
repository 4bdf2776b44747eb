/*
 * Shows the expenses or incomes of one report in pages, and lets ticked ones be taken out of it.
 * Report, dates and page go into the subscriptions; the rows that come back are matched with a set
 * of ticked ids. Once some are ticked, the head of the table turns into a bar with the button for
 * taking out. That button freezes the ids in `useOpened`, the dialog saves with them, and the
 * ticks are cleared after the save.
 */
import { ActionIcon, Button } from '@mantine/core'
import { IconLogout, IconX } from '@tabler/icons-react'
import { showAlert } from 'client/platform/alerts'
import { useStillRows, useSubscription } from 'client/platform/connection'
import { centsText } from 'client/platform/numbers'
import { can, canSee } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { useOpened } from 'client/record/entries/useOpened'
import { ChooseAll, RowBox, tickedOf } from 'client/record/list/selection'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { type DateRange, DateRangeField } from 'client/ui/DateRangeField'
import { Ellipsis } from 'client/ui/Ellipsis'
import { Pager } from 'client/ui/Pager'
import { Panel } from 'client/ui/Panel'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observable } from 'mobx'
import { observer } from 'mobx-react-lite'
import type { ExpenseRow, IncomeRow } from 'model/finance/financeMethods'
import type { MoneyKind } from 'model/finance/money'
import { displaySimpleDate, getDateIntervalQuery } from 'model/platform/dates'
import { pageCount } from 'model/record/listTables'
import { recordKinds } from 'model/record/recordKinds'
import { useState } from 'react'
import { Link } from 'react-router'
import styles from './MoneyTable.module.css'

type MoneyRow = ExpenseRow | IncomeRow

/**
 * Used for the number of pages as well as for the limit and offset of the rows, which must agree
 * or rows would be skipped or shown twice.
 */
const rowsPerPage = 10

/**
 * Both kinds can stand on one page, so their element ids and box classes differ. `as const` keeps
 * method names and text keys as literal types instead of plain strings.
 */
const tables = {
  expense: {
    title: 'settings.expenses',
    takeOut: 'changeExpensesReport',
    takenOut: 'report.expenseTakenOut',
    box: 'check',
    ids: { all: 'checkAll', range: 'search-daterange-exp', dialog: 'deleteButtonModal', confirm: 'removeExpenses' },
  },
  income: {
    title: 'menu.incomes',
    takeOut: 'changeIncomesReport',
    takenOut: 'report.incomeTakenOut',
    box: 'checkIncome',
    ids: {
      all: 'checkAllIncome',
      range: 'search-daterange-inc',
      dialog: 'deleteButtonModalIncome',
      confirm: 'removeIncomes',
    },
  },
} as const

/**
 * A key does more than pick the cell: it is the field name asked of `canSee`, the class in the
 * stylesheet and the end of the heading's text key, as in `expense.amount`. A new column needs all
 * of these.
 */
const cells = {
  // Compared with `undefined` so that an amount of 0 is still written out. A missing one gives
  // `false`, which React draws as an empty cell.
  amount: ({ amount }: MoneyRow) => amount !== undefined && centsText(amount),
  currency: ({ currency }: MoneyRow) => currency,
  category: ({ category }: MoneyRow) => <Ellipsis>{category}</Ellipsis>,
  date: ({ date }: MoneyRow) => displaySimpleDate(date),
}
/**
 * The order of the keys above is the order of the columns.
 */
const columns = Object.keys(cells) as (keyof typeof cells)[]

interface MoneyTableProps {
  kind: MoneyKind
  report: string
}

/** The expenses or incomes of a report, the newest first. Dates leave out rows of the table alone. */
export const MoneyTable = observer(function MoneyTable({ kind, report }: MoneyTableProps) {
  const { title, box, ids } = tables[kind]
  // Two empty strings stand for no dates. The text for an empty table depends on this: with a date
  // set it says that nothing matches, without one that there is nothing yet.
  const [range, setRange] = useState<DateRange>(['', ''])
  // The page that was asked for, which can lie beyond the last one; `page` below is the one shown.
  const [asked, setPage] = useState(1)
  // The set is changed in place and MobX redraws what reads it, so no setter is needed. `useState`
  // keeps the same set for as long as the table is mounted.
  const [selection] = useState(() => observable.set<string>())
  // The question is about what was ticked then, whatever colleagues do to the report.
  const { opened, open } = useOpened<string[]>()
  // Shared by the count and the rows, so the pager counts the same records that the table lists.
  const search = { report, date: getDateIntervalQuery(...range) }
  const [totals] = useSubscription(`${kind}Count`, search).docs
  // A count that has not arrived is taken as 0, and the bound below is then 1. If page 3 was asked
  // for and 2 pages are left, page 2 is shown, while `asked` stays 3.
  const pages = pageCount(totals?.count ?? 0, rowsPerPage)
  // Others may have taken out the rows of the last page.
  const page = Math.min(asked, Math.max(1, pages))
  // The last two numbers are limit and offset: page 3 asks for 10 rows after the first (3 - 1) *
  // 10 = 20.
  const { docs, ready, keepStill } = useSubscription(`all.${kind}s`, search, rowsPerPage, (page - 1) * rowsPerPage, {
    date: -1,
  })
  useStillRows(keepStill)
  const rows: MoneyRow[] = docs
  // The name is not among `columns`, so it is drawn whatever `canSee` says. That is also why the
  // bar over ticked rows spans `shown.length + 1` columns.
  const shown = columns.filter(column => canSee(recordKinds[kind].module, column))
  // Governs the column of boxes, the ticks and the dialog together. If the right is withdrawn
  // while the dialog is open, the dialog goes as well.
  const mayTakeOut = !!can('reports', 'edit')
  const ticked = mayTakeOut ? tickedOf(rows, selection) : []

  const turn = (page: number) => {
    // Ticks do not outlast a change of page: otherwise ids of rows that are out of sight would
    // stay in the set.
    selection.clear()
    setPage(page)
  }
  return (
    <Panel
      isFlush
      title={t(title)}
      actions={
        <div className={styles.range}>
          <DateRangeField
            id={ids.range}
            value={range}
            onChange={range => {
              setRange(range)
              // Other dates can mean fewer pages and other rows, so the table starts again at the
              // first page, and `turn` drops the ticks on the way.
              turn(1)
            }}
          />
        </div>
      }
    >
      {rows.length > 0 ? (
        <table className={styles.table} data-ticked={ticked.length > 0 || undefined}>
          {/* The head has other cells while rows are ticked. */}
          <colgroup>
            {mayTakeOut && <col className={styles.box} />}
            <col />
            {shown.map(column => (
              <col key={column} className={styles[column]} />
            ))}
          </colgroup>
          <thead>
            <tr>
              {mayTakeOut && (
                <th scope="col" className={styles.box}>
                  <ChooseAll id={ids.all} selection={selection} ids={rows.map(({ _id }) => _id)} />
                </th>
              )}
              {ticked.length > 0 ? (
                <th colSpan={shown.length + 1}>
                  <Ticked
                    count={ticked.length}
                    onClear={() => selection.clear()}
                    onTakeOut={() => open('remove', ticked)}
                  />
                </th>
              ) : (
                <>
                  <th scope="col" className={styles.name}>
                    {t(`${kind}.name`)}
                  </th>
                  {shown.map(column => (
                    <th key={column} scope="col" className={styles[column]}>
                      {t(`${kind}.${column}`)}
                    </th>
                  ))}
                </>
              )}
            </tr>
          </thead>
          <tbody>
            {rows.map(row => (
              <tr key={row._id} className={styles.row}>
                {mayTakeOut && (
                  <td className={styles.box}>
                    <RowBox className={box} selection={selection} id={row._id} name={row.name ?? ''} />
                  </td>
                )}
                <td className={styles.name}>
                  {can(recordKinds[kind].module, 'edit') ? (
                    <Link to={recordKinds[kind].path + row._id}>
                      <Ellipsis>{row.name}</Ellipsis>
                    </Link>
                  ) : (
                    <Ellipsis>{row.name}</Ellipsis>
                  )}
                </td>
                {shown.map(column => (
                  <td key={column} className={styles[column]}>
                    {cells[column](row)}
                  </td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      ) : ready ? (
        <p className={styles.empty}>{t(range.some(Boolean) ? 'table.emptyTable' : `${kind}.noneYet`)}</p>
      ) : (
        <SkeletonRows count={3} />
      )}
      {pages > 1 && (
        <div className={styles.pager}>
          <Pager page={page} pages={pages} onTurn={turn} />
        </div>
      )}
      {opened?.entry && mayTakeOut && (
        <TakeOutDialog
          {...opened.dialog}
          kind={kind}
          report={report}
          ids={opened.entry}
          onDone={() => selection.clear()}
        />
      )}
    </Panel>
  )
})

interface TickedProps {
  count: number
  onClear(): void
  onTakeOut(): void
}

/** Stands in place of the column names while rows are ticked: two tables share the page. */
const Ticked = observer(function Ticked({ count, onClear, onTakeOut }: TickedProps) {
  return (
    <div className={styles.ticked}>
      <b>{t('table.selected', { count })}</b>
      <ActionIcon aria-label={t('table.clearSelection')} title={t('table.clearSelection')} onClick={onClear}>
        <IconX />
      </ActionIcon>
      <Button variant="subtle" color="gray" size="xs" leftSection={<IconLogout />} onClick={onTakeOut}>
        {t('report.takeOut')}
      </Button>
    </div>
  )
})

interface TakeOutDialogProps extends MoneyTableProps {
  /**
   * The frozen ids from the moment of asking. Clearing the ticks leaves them alone, so the count
   * in the title holds while the dialog closes.
   */
  ids: string[]
  opened: boolean
  onClose(): void
  onDone(): void
}

/** Outlives the ticks, so that the focus has a place to go on from. */
const TakeOutDialog = observer(function TakeOutDialog({
  kind,
  report,
  ids,
  opened,
  onClose,
  onDone,
}: TakeOutDialogProps) {
  // `ids` already means the records here, so the element ids of the table go by `names`.
  const { takeOut, takenOut, ids: names } = tables[kind]
  const { save } = useSave()
  const go = () =>
    save(takeOut, [ids, report], {
      // The message reports the count that the save hands back, whereas the question counted the
      // ids sent. Ticks are cleared here and not on closing, so someone who cancels keeps them.
      after(count) {
        showAlert('success', t(takenOut, { count }))
        onDone()
      },
    })
  return (
    <ConfirmDialog
      id={names.dialog}
      confirmId={names.confirm}
      opened={opened}
      onClose={onClose}
      title={t('report.takeOutQuestion', { count: ids.length })}
      confirm={t('report.takeOut')}
      isHarmless
      onConfirm={go}
    >
      {t('report.staysElsewhere')}
    </ConfirmDialog>
  )
})
