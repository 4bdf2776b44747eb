/*
 * Builds the search controls for expenses, incomes and reports from shared pieces. `first` gives
 * expenses and incomes the controls that they have in common, and `ofAll` closes all three forms,
 * so a change in either piece reaches every form that spreads it.
 */
import { amount, choice, days, record, tags, text } from 'client/record/search/controls'
import { group, person } from './shared'

/**
 * The person is labelled with the text of expenses in all three forms.
 */
const ofAll = [
  choice('responsibleUser', 'responsibleUser', 'expense.responsibleUser', person),
  tags('tags', 'tags', 'task.addTag'),
  choice('groupId', 'groupIdForCompanyAdd', 'company.kimgorebiler', group),
]

/**
 * Only the text keys follow the kind: `first('income')` labels the amount 'income.amount', while
 * its key and field name remain 'amount'.
 */
const first = (kind: 'expense' | 'income') => [
  text('name', 'name', `${kind}.name`, { isName: true }),
  choice('report', 'reports_select', `${kind}.report`, { from: 'report', prompt: ['', 'chooseOne'] }),
  record('lead', 'lead_name', 'menu.lead', { of: 'deal' }),
  days('date', 'date', `${kind}.date`, { names: ['startDate', 'endDate'] }),
  amount('amount', 'amount', `${kind}.amount`),
  choice('currency', 'currency', `${kind}.currency`, { from: 'currency', prompt: ['', 'search.allCurrencies'] }),
]

export const expenseForm = [
  ...first('expense'),
  record('merchant', 'merchant', 'expense.merchant', { of: 'merchant' }),
  choice('category', 'category', 'expense.category', {
    from: 'expenseCategory',
    prompt: ['', 'expense.chooseCategory'],
  }),
  ...ofAll,
]

export const incomeForm = [
  ...first('income'),
  choice('category', 'category', 'income.category', { from: 'incomeCategory', prompt: ['', 'income.chooseCategory'] }),
  ...ofAll,
]

/**
 * The two dates are separate ranges, so each needs a pair of names of its own.
 */
export const reportForm = [
  text('title', 'title', 'report.title', { isName: true }),
  days('startDate', 'startDate', 'report.startDate', { names: ['startDateOfFD', 'endDateOfFD'] }),
  days('endDate', 'endDate', 'report.endDate', { names: ['startDateOfSD', 'endDateOfSD'] }),
  ...ofAll,
]
