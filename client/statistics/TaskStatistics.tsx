import { taskList } from 'client/tasks/list'
import { TaskActionsContext, useTaskDialogs } from 'client/tasks/useTaskDialogs'
import { useState } from 'react'
import { CountedRecords } from './CountedRecords'
import { StatisticsPage } from './StatisticsPage'
import type { CountedProps, StatisticsSpec } from './statisticsSpec'

const columns = ['mission', 'tasktype', 'deadline', 'done', 'responsibleUser', 'teyinati', 'createdAtDate']

/** They open in the dialogs of their own page. */
function TaskRecords(props: CountedProps) {
  const { actions, dialogs } = useTaskDialogs()
  const [list] = useState(() => taskList(actions))
  return (
    <TaskActionsContext value={actions}>
      <CountedRecords {...props} list={list} columns={columns} />
      {dialogs}
    </TaskActionsContext>
  )
}

const tasks = {
  of: 'tasks',
  feed: 'task_statistics',
  groups: ['by_receivers', 'by_authors', 'by_assignee', 'by_types'],
  records: (props: CountedProps) => <TaskRecords {...props} />,
} as const

export const taskStatistics: StatisticsSpec = {
  title: 'menu.tasks',
  tabs: [
    { ...tasks, id: 'all', text: 'statistics.all_tasks' },
    { ...tasks, id: 'completed', status: 'completed', text: 'statistics.completed_tasks' },
    { ...tasks, id: 'overdue', status: 'overdue', text: 'statistics.delayed' },
  ],
}

/** Tasks that were added, are done or are late. */
export const TaskStatistics = () => <StatisticsPage spec={taskStatistics} />
