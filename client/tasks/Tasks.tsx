import { RecordListPage } from 'client/record/list/RecordListPage'
import { WithTaskList } from './WithTaskList'

/** The tasks of the company: a table or a calendar. */
export const Tasks = () => <WithTaskList>{list => <RecordListPage spec={list} />}</WithTaskList>
