import type { ListSpec } from 'client/record/list/listSpec'
import type { TaskRow } from 'model/tasks/taskMethods'
import { type ReactNode, useState } from 'react'
import { taskList } from './list'
import { TaskActionsContext, useTaskDialogs } from './useTaskDialogs'

/** Tasks have no page: wherever they are listed, the dialogs that they open stand beside the list. */
export function WithTaskList({ children }: { children(list: ListSpec<TaskRow>): ReactNode }) {
  const { actions, dialogs } = useTaskDialogs()
  const [list] = useState(() => taskList(actions))
  return (
    <TaskActionsContext value={actions}>
      {children(list)}
      {dialogs}
    </TaskActionsContext>
  )
}
