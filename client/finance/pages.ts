import { page } from 'client/platform/pages'

export const financePages = {
  addExpense: page(() => import('./ExpenseAdd'), 'ExpenseAdd'),
  editExpense: page(() => import('./ExpenseEdit'), 'ExpenseEdit'),
  addIncome: page(() => import('./IncomeAdd'), 'IncomeAdd'),
  editIncome: page(() => import('./IncomeEdit'), 'IncomeEdit'),
}
