/*
 * Describes expenses, incomes and reports as constant objects of one shape: rights, paths, table
 * columns and search criteria. Expenses and incomes get their columns from one function, called
 * once per kind while the module loads, and reports have a list of their own. The check against
 * KindFacts keeps the literal types, so code that reads a kind still sees its exact strings.
 */
import type { MoneyKind } from 'model/finance/money'
import { type ColumnRow, selection } from 'model/record/columnRows'
import type { KindFacts } from 'model/record/kindFacts'
import { expenseCriteria, incomeCriteria, reportCriteria } from './criteria'

/**
 * The kind becomes the prefix of most titles: 'expense' gives 'expense.amount', 'income' gives
 * 'income.amount'. Spreading a list of one or none puts merchant between category and report for
 * expenses and leaves no gap for incomes, so the results have 12 and 11 columns.
 */
const moneyColumns = (kind: MoneyKind): ColumnRow[] => [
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

/**
 * The sums of a report have no column here, since its list rows do not carry them; they come with
 * the balance of a single report.
 */
const reportColumns: ColumnRow[] = [
  selection,
  { field: 'number', title: 'report.number', sortBy: 'number' },
  { field: 'title', title: 'report.title', sortBy: 'title' },
  { field: 'startDate', title: 'report.startDate', sortBy: 'startDate' },
  { field: 'endDate', title: 'report.endDate', sortBy: 'endDate' },
  { field: 'tags', title: 'contact.tagIds' },
  { field: 'responsibleUser', title: 'contact.responsibleUser' },
  { field: 'groupId', title: 'contact.groupId' },
]

/** What both sides know of expenses, incomes and the reports that hold them. */
export const expenseKind = {
  module: 'expenses',
  rights: {
    type: 'expense',
    actions: 'show add edit delete',
    fields: `report merchant category currency amount date image project responsibleUser description tags groupId`,
  },
  nameField: 'name',
  path: '/expenses/edit/',
  listPath: '/expenses/all',
  addPath: '/expenses/add',
  hasCard: false,
  table: 'expense',
  settings: 'expenseTable',
  columns: moneyColumns('expense'),
  firstTable: { rowsPerPage: 100 },
  criteria: expenseCriteria,
  customFields: undefined,
  filterType: undefined,
} as const satisfies KindFacts

/**
 * Incomes have no merchant, and that shows in three places that must agree: the fields under
 * rights, the columns and the criteria.
 */
export const incomeKind = {
  module: 'incomes',
  rights: {
    type: 'income',
    actions: 'show add edit delete',
    fields: 'report category currency amount date image project responsibleUser description tags groupId',
  },
  nameField: 'name',
  path: '/incomes/edit/',
  listPath: '/incomes/all',
  addPath: '/incomes/add',
  hasCard: false,
  table: 'income',
  settings: 'incomeTable',
  columns: moneyColumns('income'),
  firstTable: { rowsPerPage: 100 },
  criteria: incomeCriteria,
  customFields: undefined,
  filterType: undefined,
} as const satisfies KindFacts

/**
 * A report is called by its title, so nameField differs from that of money. Among the fields under
 * rights, expense, income and advance are figures of the balance, not stored under these names in
 * the record; if one is missing there, resultOf gives no result.
 */
export const reportKind = {
  module: 'reports',
  rights: {
    type: 'report',
    actions: 'show add edit delete',
    fields: 'number expense income startDate endDate advance responsibleUser description tags groupId',
  },
  nameField: 'title',
  path: '/report/',
  listPath: '/report/all',
  addPath: '/report/add',
  table: 'report',
  settings: 'reportTable',
  columns: reportColumns,
  firstTable: { rowsPerPage: 10 },
  criteria: reportCriteria,
  customFields: undefined,
  filterType: undefined,
} as const satisfies KindFacts
