import { dealList } from 'client/deals/list'
import { expenseList, incomeList } from 'client/finance/list'
import { centsText } from 'client/platform/numbers'
import type { TextKey } from 'client/platform/texts'
import { projectList } from 'client/projects/list'
import { type AnyRow, textCell } from 'client/record/list/cells'
import type { ListSpec } from 'client/record/list/listSpec'
import { displaySimpleDate } from 'model/platform/dates'
import type { FigureName } from 'model/record/figures'
import type { StagedRow } from 'model/staged/rows'
import type { ReactNode } from 'react'

interface Column {
  key: string
  title: TextKey
  width: number
  isAmount?: boolean
  /** In place of the one that the kind's own list has. */
  cell?(row: AnyRow): ReactNode
}

const fieldOf = (row: AnyRow, key: string) => (row as unknown as Record<string, unknown>)[key]

const day = (key: string, title: TextKey, width = 120): Column => ({
  key,
  title,
  width,
  cell: row => textCell(displaySimpleDate(fieldOf(row, key) as Date | undefined)),
})
/** All of a list is in one currency, which stands beside its sum. */
const amount = (key: string, title: TextKey): Column => ({
  key,
  title,
  width: 110,
  isAmount: true,
  cell: row => fieldOf(row, key) !== undefined && centsText(fieldOf(row, key) as number),
})
const person: Column = { key: 'responsibleUser', title: '_responsibleUser', width: 180 }

const stagedColumns = (name: Column, ...more: Column[]): Column[] => [
  name,
  amount('budget', '_budget'),
  ...more,
  person,
  { key: 'contactSource', title: '_contactSource', width: 150 },
  day('endDay', '_endDay'),
  { key: 'status', title: '_status', width: 130 },
  day('createdAt', '_createdAt'),
]
const moneyColumns: Column[] = [
  { key: 'name', title: '_name', width: 260 },
  amount('amount', '_amount'),
  day('date', '_date'),
  person,
  day('createdAt', '_createdAt'),
]

interface RecordsList {
  list: ListSpec<AnyRow>
  columns: Column[]
  /** Where the kind's own list says something else on a phone. */
  phoneItem?: ListSpec<AnyRow>['phoneItem']
}

const stagedItem = (row: AnyRow) => {
  const { contactSource = '', budget, currency, endDay, createdAt } = row as StagedRow
  return {
    about: contactSource,
    amount: budget !== undefined && `${centsText(budget)} ${currency}`,
    date: displaySimpleDate(endDay ?? createdAt),
  }
}

/** How the records behind a figure are listed. */
export const recordLists: Partial<Record<FigureName, RecordsList>> = {
  deals: {
    list: dealList as unknown as ListSpec<AnyRow>,
    columns: stagedColumns({ key: 'leadname', title: '_leadname', width: 260 }),
    phoneItem: stagedItem,
  },
  projects: {
    list: projectList as unknown as ListSpec<AnyRow>,
    columns: stagedColumns({ key: 'projectname', title: 'projectname', width: 260 }, amount('debt', 'debt')),
    phoneItem: stagedItem,
  },
  incomes: {
    list: incomeList as unknown as ListSpec<AnyRow>,
    columns: [{ key: 'project', title: 'project_name', width: 220 }, ...moneyColumns],
  },
  expenses: { list: expenseList as unknown as ListSpec<AnyRow>, columns: moneyColumns },
}
