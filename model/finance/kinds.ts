import { type ColumnRow, selection } from 'model/record/columnRows'
import type { KindFacts } from 'model/record/recordKinds'

/** What both sides know of expenses, incomes and the reports that hold them. */
export const expenseKind = {
  module: 'expenses',
  nameField: 'name',
  path: '/expenses/edit/',
  listPath: '/expenses/all',
  addPath: '/expenses/add',
  table: 'expense',
  customFields: undefined,
  filterType: undefined,
} as const satisfies KindFacts

export const incomeKind = {
  module: 'incomes',
  nameField: 'name',
  path: '/incomes/edit/',
  listPath: '/incomes/all',
  addPath: '/incomes/add',
  table: 'income',
  customFields: undefined,
  filterType: undefined,
} as const satisfies KindFacts

export const reportKind = {
  module: 'reports',
  nameField: 'title',
  path: '/report/',
  listPath: '/report/all',
  addPath: '/report/add',
  table: 'report',
  customFields: undefined,
  filterType: undefined,
} as const satisfies KindFacts

const moneyColumns = (kind: 'expense' | 'income'): ColumnRow[] => [
  selection,
  { field: 'name', title: `${kind}.name`, sortBy: 'name' },
  { field: 'amount', title: `${kind}.amount`, sortBy: 'amount' },
  { field: 'currency', title: `${kind}.currency`, width: 110 },
  { field: 'category', title: `${kind}.category` },
  ...(kind === 'expense' ? [{ field: 'merchant', title: 'expense.merchant' }] : []),
  { field: 'report', title: `${kind}.report` },
  { field: 'date', title: `${kind}.date`, sortBy: 'date' },
  { field: 'project', title: '_project' },
  { field: 'tags', title: 'contact.tagIds' },
  { field: 'responsibleUser', title: 'contact.responsibleUser' },
  { field: 'groupId', title: 'contact.groupId' },
]

export const expenseColumns = moneyColumns('expense')
export const incomeColumns = moneyColumns('income')

export const reportColumns: ColumnRow[] = [
  selection,
  { field: 'number', title: 'report.number', sortBy: 'number' },
  { field: 'title', title: 'report.title', sortBy: 'title' },
  { field: 'startDate', title: 'report.startDate', sortBy: 'startDate' },
  { field: 'endDate', title: 'report.endDate', sortBy: 'endDate' },
  { field: 'tags', title: 'contact.tagIds' },
  { field: 'responsibleUser', title: 'contact.responsibleUser' },
  { field: 'groupId', title: 'contact.groupId' },
]
