/*
 * Builds the search forms for expenses, incomes and reports out of shared controls. The two money
 * forms begin with the controls from first, and all three end with those in ofAll; what is
 * particular to a form stands between or before them.
 */
import { group, person } from 'client/record/search/commonControls'
import { amount, choice, days, record, searchForm, tags, text } from 'client/record/search/controls'
import type { MoneyKind } from 'model/finance/money'

/**
 * The same control objects go into all three forms, so a change here reaches each of them.
 */
const ofAll = [
  choice('responsibleUser', 'responsibleUser', 'expense.responsibleUser', person),
  tags('tags', 'tags', 'search.tag'),
  choice('groupId', 'groupIdForCompanyAdd', 'company.kimgorebiler', group),
]

/**
 * A function, since the labels depend on the kind: 'income' gives 'income.name' and 'income.date'.
 * The field names are the same for both kinds.
 */
const first = (kind: MoneyKind) => [
  text('name', 'name', `${kind}.name`, { isName: true }),
  choice('report', 'reports_select', `${kind}.report`, { from: 'report', prompt: ['', 'chooseOne'] }),
  record('lead', 'lead_name', 'menu.lead', { of: 'deal' }),
  days('date', 'date', `${kind}.date`, { names: ['startDate', 'endDate'] }),
  amount('amount', 'amount', `${kind}.amount`),
  choice('currency', 'currency', `${kind}.currency`, { from: 'currency', prompt: ['', 'search.allCurrencies'] }),
]

export const expenseSearch = searchForm('expense', [
  ...first('expense'),
  record('merchant', 'merchant', 'expense.merchant', { of: 'merchant' }),
  choice('category', 'category', 'expense.category', {
    from: 'expenseCategory',
    prompt: ['', 'expense.chooseCategory'],
  }),
  ...ofAll,
])

export const incomeSearch = searchForm('income', [
  ...first('income'),
  choice('category', 'category', 'income.category', { from: 'incomeCategory', prompt: ['', 'income.chooseCategory'] }),
  ...ofAll,
])

/**
 * Two spans of days stand in one form, so each needs its own pair of names; with startDate and
 * endDate for both, as in the money forms, they would collide.
 */
export const reportSearch = searchForm('report', [
  text('title', 'title', 'report.title', { isName: true }),
  days('startDate', 'startDate', 'report.startDate', { names: ['startDateOfFD', 'endDateOfFD'] }),
  days('endDate', 'endDate', 'report.endDate', { names: ['startDateOfSD', 'endDateOfSD'] }),
  ...ofAll,
])
