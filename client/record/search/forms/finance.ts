import { choice, days, tags, text } from 'client/record/search/controls'
import { group, person } from './shared'

const ofAll = [
  choice('responsibleUser', 'responsibleUser', 'expense.responsibleUser', person),
  tags('tags', 'tags', 'task.addTag'),
  choice('groupId', 'groupIdForCompanyAdd', 'company.kimgorebiler', group),
]

export const expenseForm = [
  text('name', 'name', 'expense.name', { isName: true }),
  days('date', 'date', 'expense.date', { names: ['startDate', 'endDate'] }),
  ...ofAll,
]

export const incomeForm = [
  text('name', 'name', 'income.name', { isName: true }),
  days('date', 'date', 'income.date', { names: ['startDate', 'endDate'] }),
  ...ofAll,
]

export const reportForm = [
  text('title', 'title', 'report.title', { isName: true }),
  days('startDate', 'startDate', 'report.startDate', { names: ['startDateOfFD', 'endDateOfFD'] }),
  days('endDate', 'endDate', 'report.endDate', { names: ['startDateOfSD', 'endDateOfSD'] }),
  ...ofAll,
]
