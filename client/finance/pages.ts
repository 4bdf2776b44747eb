/*
 * Table of the finance pages, each with a dynamic import, so that its code can be loaded apart
 * from the rest. The import must name a component which that module exports.
 */
import { page } from 'client/platform/pages'

/**
 * The pages that a list also refers to are made once up here, so that the list entry and the table
 * share one object. The list of reports refers to report, not to editReport.
 */
const editExpense = page(() => import('./ExpenseEdit'), 'ExpenseEdit')
const editIncome = page(() => import('./IncomeEdit'), 'IncomeEdit')
const report = page(() => import('./Report'), 'Report')

export const financePages = {
  expenses: page(() => import('./ExpenseList'), 'ExpenseList', editExpense),
  addExpense: page(() => import('./ExpenseAdd'), 'ExpenseAdd'),
  editExpense,
  incomes: page(() => import('./IncomeList'), 'IncomeList', editIncome),
  addIncome: page(() => import('./IncomeAdd'), 'IncomeAdd'),
  editIncome,
  reports: page(() => import('./ReportList'), 'ReportList', report),
  addReport: page(() => import('./ReportAdd'), 'ReportAdd'),
  editReport: page(() => import('./ReportEdit'), 'ReportEdit'),
  report,
}
