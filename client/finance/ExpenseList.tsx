/*
 * Shows the shared list page for records with the expense list's spec.
 */
import { RecordListPage } from 'client/record/list/RecordListPage'
import { expenseList } from './list'

export const ExpenseList = () => <RecordListPage spec={expenseList} />
