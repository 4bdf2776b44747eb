import { RecordListPage } from 'client/record/list/RecordListPage'
import { useState } from 'react'
import { taskList } from './list'
import { TaskActionsContext, useTaskDialogs } from './useTaskDialogs'

/** The tasks of the company: a table or a calendar, and the dialogs for both. */
export function Tasks() {
  const { actions, dialogs } = useTaskDialogs()
  const [spec] = useState(() => taskList(actions))
  return (
    <TaskActionsContext value={actions}>
      <RecordListPage spec={spec} />
      {dialogs}
    </TaskActionsContext>
  )
}
