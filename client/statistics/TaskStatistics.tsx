/*
 * Describes the statistics of tasks: three tabs that ask one feed and differ by status, each with
 * a table of the tasks counted.
 */
import { type Counted, CountedRecords } from 'client/record/figures/CountedRecords'
import { WithTaskList } from 'client/tasks/WithTaskList'
import { StatisticsPage } from './StatisticsPage'
import type { StatisticsSpec } from './statisticsSpec'

const columns = ['mission', 'tasktype', 'deadline', 'done', 'responsibleUser', 'teyinati', 'createdAtDate']

/** What is done is counted by the day on which that happened. */
function TaskRecords(props: Counted) {
  // Makes a new array for completed tasks, so the shared `columns` stay as they are for the other
  // tabs.
  const only = props.question.tab === 'completed' ? [...columns, 'finishedAtDate'] : columns
  return <WithTaskList>{list => <CountedRecords {...props} list={list} only={only} />}</WithTaskList>
}

const tasks = {
  of: 'tasks',
  feed: 'task_statistics',
  groups: ['by_receivers', 'by_authors', 'by_assignee', 'by_types'],
  // `Statistics` calls `records` as a plain function; returning an element makes `TaskRecords` a
  // component of its own for React.
  records: (props: Counted) => <TaskRecords {...props} />,
} as const

/**
 * The first tab has no status, for which `useChoices` asks `all`.
 */
export const taskStatistics = {
  title: 'menu.tasks',
  tabs: [
    { ...tasks, id: 'all', text: 'statistics.all_tasks' },
    { ...tasks, id: 'completed', status: 'completed', text: 'statistics.completed_tasks' },
    { ...tasks, id: 'overdue', status: 'overdue', text: 'statistics.delayed' },
  ],
} as const satisfies StatisticsSpec<'task_statistics'>

/** Tasks that were added, are done or are late. */
export const TaskStatistics = () => <StatisticsPage spec={taskStatistics} />
