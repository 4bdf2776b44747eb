/*
 * Hands the income list's description to the general list page.
 */
import { RecordListPage } from 'client/record/list/RecordListPage'
import { incomeList } from './list'

export const IncomeList = () => <RecordListPage spec={incomeList} />
