import { page } from 'client/platform/pages'

export const financePages = {
  expenses: page(() => import('./ExpenseList'), 'ExpenseList'),
  addExpense: page(() => import('./ExpenseAdd'), 'ExpenseAdd'),
  editExpense: page(() => import('./ExpenseEdit'), 'ExpenseEdit'),
  incomes: page(() => import('./IncomeList'), 'IncomeList'),
  addIncome: page(() => import('./IncomeAdd'), 'IncomeAdd'),
  editIncome: page(() => import('./IncomeEdit'), 'IncomeEdit'),
  reports: page(() => import('./ReportList'), 'ReportList'),
  addReport: page(() => import('./ReportAdd'), 'ReportAdd'),
  editReport: page(() => import('./ReportEdit'), 'ReportEdit'),
  report: page(() => import('./Report'), 'Report'),
}
