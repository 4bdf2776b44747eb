/*
 * Shows the list page of expense reports as reportList describes it.
 */
import { RecordListPage } from 'client/record/list/RecordListPage'
import { reportList } from './list'

export const ReportList = () => <RecordListPage spec={reportList} />
