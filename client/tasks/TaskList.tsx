import { call, useSubscription } from 'client/platform/connection'
import { can } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { useOpenEditor } from 'client/record/card/openEditors'
import { useGrowingList } from 'client/record/list/useGrowingList'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { EmptyState } from 'client/ui/EmptyState'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import { profilePagination } from 'model/platform/codes'
import type { OwnerKind } from 'model/record/recordKinds'
import type { OpenTask } from 'model/tasks/taskMethods'
import { useState } from 'react'
import { cardEditOf } from './names'
import { TaskForm } from './TaskForm'
import { TaskItem } from './TaskItem'
import styles from './TaskList.module.css'
import { taskSources } from './taskSources'
import type { TaskFormOptions } from './useTaskForm'

interface TaskListProps {
  /** Whose tasks: those of a record, or of a person by his user name. */
  kind: OwnerKind | 'person'
  id: string
}

/** The tasks of a record or a person, the newest first. Each page shows so many more. */
export const TaskList = observer(function TaskList({ kind, id }: TaskListProps) {
  const { list, count } = taskSources[kind]
  // As they were when their forms were opened.
  const [edited, setEdited] = useState<OpenTask[]>([])
  const [unwanted, setUnwanted] = useState<OpenTask>()
  const { save } = useSave()
  useSubscription('tags')
  useSubscription('thisComaniesResponsibleUsers')
  const { feed, pager } = useGrowingList({
    step: profilePagination.TaskLimit,
    useNewest: limit => useSubscription(list, id, limit),
    count: () => call(count, id),
    choice: [kind, id],
  })
  const tasks = feed.docs as OpenTask[]

  if (!feed.ready) return <SkeletonRows count={4} />
  // Newer tasks may push one off the page, or a colleague delete it, but what is typed in its form stays.
  const missing = edited.filter(({ _id }) => !tasks.some(task => task._id === _id))
  const shown = [...tasks, ...missing].sort((a, b) => b.createdAt.valueOf() - a.createdAt.valueOf())
  return (
    <>
      {shown.length === 0 && <EmptyState text={t('tapsiriq_yoxdur')} />}
      <ul>
        {shown.map(task => {
          const before = edited.find(({ _id }) => _id === task._id)
          return (
            <li key={task._id} className={styles.task} data-edited={!!before || undefined}>
              {before ? (
                <TaskEdit
                  task={before}
                  owner={kind === 'person' ? undefined : { kind, id }}
                  isFirst={before === edited[0]}
                  onClose={() => setEdited(edited => edited.filter(task => task !== before))}
                />
              ) : (
                <TaskItem
                  task={task}
                  showsTarget={kind === 'person'}
                  onEdit={() => setEdited([...edited, task])}
                  onDelete={() => setUnwanted(task)}
                />
              )}
            </li>
          )
        })}
      </ul>
      {pager && <div className={`table-pagination_profile_task ${styles.pages}`}>{pager}</div>}
      {can('tasks', 'delete') && (
        <ConfirmDialog
          id="myModalDeleteTask"
          opened={tasks.some(({ _id }) => _id === unwanted?._id)}
          onClose={() => setUnwanted(undefined)}
          title={t('contact.task_delete_title')}
          confirmClass="delete_contact_task"
          onConfirm={() => unwanted && save('deleteTaskContact', [unwanted._id], { done: 'task.task_delete' })}
        >
          {t('contact.task_delete')}
        </ConfirmDialog>
      )}
    </>
  )
})

interface TaskEditProps {
  task: OpenTask
  owner: TaskFormOptions['owner']
  isFirst: boolean
  onClose(): void
}

function TaskEdit({ task, owner, isFirst, onClose }: TaskEditProps) {
  const [names] = useState(() => cardEditOf(task._id, isFirst))
  return (
    <TaskForm
      task={task}
      owner={owner}
      names={names}
      onSaved={onClose}
      onCancel={onClose}
      guard={isTyped => <OpenEditor isTyped={isTyped} />}
    />
  )
}

/** A card is not left without a question while a task is half written. */
export function OpenEditor({ isTyped }: { isTyped(): boolean }) {
  useOpenEditor(isTyped)
  return null
}
