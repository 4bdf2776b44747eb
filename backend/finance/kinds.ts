/*
 * Declares the record kinds of finance, which other code uses to name the table it reads or
 * changes. Expenses and incomes are guarded and belong to projects, sharing one rule for further
 * keys; reports are guarded without it, and categories and merchants take no options.
 */
import { type Guarded, kind } from 'backend/platform/kinds'
import type {
  ExpenseRecord,
  FinanceCategoryRecord,
  IncomeRecord,
  MerchantRecord,
  ReportRecord,
} from 'model/finance/finance'

/** Money of projects, by the people who see it even where the project is hidden. */
const moneyKeys = {
  // Money outside a project gets no keys from here; with one, it gets its responsible user and its
  // author.
  ownOfProject: ({ project, responsibleUser, author }: Guarded & { project?: string }) =>
    project ? [responsibleUser, author] : [],
}

export const Expenses = kind<ExpenseRecord>('expense', {
  guarded: true,
  ofProject: true,
  keys: moneyKeys,
  together: [['project', 'amount', 'currency']],
})
export const Incomes = kind<IncomeRecord>('income', {
  guarded: true,
  ofProject: true,
  keys: moneyKeys,
  together: [['project', 'amount', 'currency', 'type', 'groupId']],
})
export const Reports = kind<ReportRecord>('report', { guarded: true })
export const ExpenseCategories = kind<FinanceCategoryRecord>('expense_category')
export const IncomeCategories = kind<FinanceCategoryRecord>('income_category')
export const Merchants = kind<MerchantRecord>('merchant')
