import { dealList } from 'client/deals/list'
import { expenseList, incomeList } from 'client/finance/list'
import { useEntryState } from 'client/platform/entryState'
import { centsText } from 'client/platform/numbers'
import { projectList } from 'client/projects/list'
import { type Counted, CountedRecords } from 'client/record/figures/CountedRecords'
import { type AnyRow, textCell } from 'client/record/list/cells'
import type { ListSpec } from 'client/record/list/listSpec'
import { stateText } from 'client/staged/list'
import { observable } from 'mobx'
import { observer } from 'mobx-react-lite'
import type { CardQuestion } from 'model/dashboards/cards'
import type { ExpenseRow } from 'model/finance/financeMethods'
import { displaySimpleDate } from 'model/platform/dates'
import type { ColumnRow } from 'model/record/columnRows'
import { figures } from 'model/record/figures'
import { isMoney } from 'model/record/recordKinds'
import { openFirst, type StagedRow } from 'model/staged/rows'
import type { ReactNode } from 'react'

interface CardRecordsProps<Row extends AnyRow> extends Counted {
  list: ListSpec<Row>
  columns: ColumnRow[]
}

/** What comes first in the list behind a card. */
function orderOf({ of, tab }: Counted['question']): string {
  if (isMoney(figures[of].kind)) return 'date'
  return tab === 'latest' ? 'createdAt' : openFirst
}

/** The same columns and order for everybody. */
const CardRecords = observer(function CardRecords<Row extends AnyRow>(props: CardRecordsProps<Row>) {
  const { columns, ...counted } = props
  const { question } = counted
  const page = useEntryState('rows of a page', () => observable({ rows: 25 }))
  const fixed = {
    // What is open has no such day yet.
    columns: columns.filter(({ field }) => question.tab !== 'open' || field !== 'endDay'),
    sort: { [orderOf(question)]: -1 as const },
    rowsPerPage: page.rows,
    showRows(rows: number) {
      page.rows = rows
    },
  }
  const list: ListSpec<Row> = {
    ...props.list,
    opensRows: false,
    cells: { ...props.list.cells, createdAt: ({ createdAt }) => dayCell(createdAt) },
  }
  return <CountedRecords {...counted} list={list} fixed={fixed} />
})

const listed =
  <Row extends AnyRow>(list: ListSpec<Row>, columns: ColumnRow[]) =>
  (counted: Counted) => <CardRecords {...counted} list={list} columns={columns} />

/** All of a list is in one currency, which stands beside its sum. */
const amountCell = (amount: number | undefined) => amount !== undefined && centsText(amount)
const dayCell = (day: Date | null | undefined) => textCell(displaySimpleDate(day))

const person = { field: 'responsibleUser', title: '_responsibleUser', width: 180 }
const added = { field: 'createdAt', title: '_createdAt', width: 120 }

const staged = <Row extends StagedRow>(list: ListSpec<Row>): ListSpec<Row> => ({
  ...list,
  cells: {
    ...list.cells,
    budget: ({ budget }) => amountCell(budget),
    debt: ({ debt }) => amountCell(debt),
    endDay: ({ endDay }) => dayCell(endDay),
  },
  phoneItem: ({ status, contactSource, budget, currency, endDay, createdAt }) => ({
    about: [status !== undefined && stateText(status), contactSource].filter(Boolean).join(' · '),
    amount: budget !== undefined && `${centsText(budget)} ${currency}`,
    date: displaySimpleDate(endDay ?? createdAt),
  }),
})
const stagedColumns = (name: ColumnRow, ...more: ColumnRow[]): ColumnRow[] => [
  { width: 260, ...name },
  { field: 'budget', title: '_budget', width: 110 },
  ...more,
  person,
  { field: 'contactSource', title: '_contactSource', width: 150 },
  { field: 'endDay', title: '_endDay', width: 120 },
  { field: 'status', title: '_status', width: 130 },
  added,
]

const money = <Row extends ExpenseRow>(list: ListSpec<Row>): ListSpec<Row> => ({
  ...list,
  cells: { ...list.cells, amount: ({ amount }) => amountCell(amount) },
})
const moneyColumns: ColumnRow[] = [
  { field: 'name', title: '_name', width: 260 },
  { field: 'amount', title: '_amount', width: 110 },
  { field: 'date', title: '_date', width: 120 },
  person,
  added,
]

/** Lists what a card has counted. */
export const recordsBehind: Record<CardQuestion['of'], (counted: Counted) => ReactNode> = {
  deals: listed(staged(dealList), stagedColumns({ field: 'leadname', title: '_leadname' })),
  expenses: listed(money(expenseList), moneyColumns),
  incomes: listed(money(incomeList), [{ field: 'project', title: 'project_name', width: 220 }, ...moneyColumns]),
  projects: listed(
    staged(projectList),
    stagedColumns({ field: 'projectname', title: 'projectname' }, { field: 'debt', title: 'debt', width: 110 }),
  ),
}
