/*
 * Shows the tasks of one record or one person as a growing list, in which an entry turns into a
 * form while it is edited. The kind selects the subscription and the counting method,
 * useGrowingList turns them into a feed and a pager, and EditableList decides for each entry
 * whether TaskEdit or TaskItem is drawn. Saving and cancelling both end in onClose, which gives
 * the place back to the item.
 */
import { call, useSubscription } from 'client/platform/connection'
import { can } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { OpenEditor } from 'client/record/card/openEditors'
import { EditableList } from 'client/record/list/EditableList'
import { useGrowingList } from 'client/record/list/useGrowingList'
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
  /**
   * Must fit the kind: a record's id for an OwnerKind, the user name for a person.
   */
  id: string
}

/** The tasks of a record or a person, the newest first. Each page shows so many more. */
export const TaskList = observer(function TaskList({ kind, id }: TaskListProps) {
  // One entry holds both names, so that the list and its count ask about the same kind of owner.
  const { list, count } = taskSources[kind]
  const { save } = useSave()
  useSubscription('tags')
  useSubscription('thisComaniesResponsibleUsers')
  const { feed, pager } = useGrowingList({
    step: profilePagination.TaskLimit,
    // This callback calls a hook, so useGrowingList has to run it on each render and in the same
    // order.
    useNewest: limit => useSubscription(list, id, limit),
    count: () => call(count, id),
    choice: [kind, id],
  })
  return (
    <EditableList
      feed={feed as { ready: boolean; docs: OpenTask[] }}
      pager={pager}
      pagerClass="table-pagination_profile_task"
      empty={t('tapsiriq_yoxdur')}
      draw={(task, { before, isFirst, onClose, ...open }) => (
        <div className={styles.task}>
          {before ? (
            <TaskEdit
              task={before}
              owner={kind === 'person' ? undefined : { kind, id }}
              isFirst={isFirst}
              onClose={onClose}
            />
          ) : (
            <TaskItem task={task} showsTarget={kind === 'person'} {...open} />
          )}
        </div>
      )}
      removal={
        !!can('tasks', 'delete') && {
          id: 'myModalDeleteTask',
          title: t('contact.task_delete_title'),
          confirmClass: 'delete_contact_task',
          children: t('contact.task_delete'),
          // This id hides the owner's id from the outer scope: it is the one that the list hands
          // in for the entry to be deleted.
          onConfirm: id => save('deleteTaskContact', [id], { done: 'task.task_delete' }),
        }
      }
    />
  )
})

interface TaskEditProps {
  task: OpenTask
  /**
   * Undefined in a person's list, where the tasks may belong to different records.
   */
  owner: TaskFormOptions['owner']
  isFirst: boolean
  onClose(): void
}

/**
 * Wraps TaskForm for use inside a card: OpenEditor is handed in as guard and receives the form's
 * isTyped.
 */
function TaskEdit({ task, owner, isFirst, onClose }: TaskEditProps) {
  // Fixed when the form opens. If a form above it closes and isFirst changes, the ids of the
  // fields stay as they were instead of changing under the person who is typing.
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
