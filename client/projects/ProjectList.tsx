/*
 * Shows the list page of projects as projectList describes it.
 */
import { RecordListPage } from 'client/record/list/RecordListPage'
import { projectList } from './list'

export const ProjectList = () => <RecordListPage spec={projectList} />
