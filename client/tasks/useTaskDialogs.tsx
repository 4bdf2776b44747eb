/*
 * Keeps the state of the dialogs that add, edit and delete tasks, and returns the actions that
 * open them together with the dialogs to draw. TaskActionsContext carries the actions to buttons
 * further down, such as NewTaskButton. Each form dialog hands its content a guard, through which
 * the form tells the dialog how to find out whether something is typed. A deletion is confirmed in
 * a dialog of its own, which can be opened from the edit form and closes that form once the task
 * is deleted.
 */
import { Button } from '@mantine/core'
import { IconExternalLink, IconPlus } from '@tabler/icons-react'
import { useSubscription } from 'client/platform/connection'
import { can } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { QuietDelete } from 'client/ui/DeleteButton'
import { Dialog, type DialogProps } from 'client/ui/Dialog'
import { EmptyState } from 'client/ui/EmptyState'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { useLast } from 'client/ui/useLast'
import { useLeaving } from 'client/ui/useLeaving'
import { observer } from 'mobx-react-lite'
import { ownersOf } from 'model/activity/notes'
import { recordKinds } from 'model/record/recordKinds'
import type { ConnectedRecord, OpenTask } from 'model/tasks/taskMethods'
import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { pageAdd, pageEdit } from './names'
import { TaskForm } from './TaskForm'
import styles from './useTaskDialogs.module.css'

type Unwanted = Pick<OpenTask, '_id' | 'mission'>

export interface TaskActions {
  add(): void
  open(id: string): void
  remove(task: Unwanted): void
}

/** Opens the dialogs of the page, for what stands deep in its table or calendar. */
export const TaskActionsContext = createContext<TaskActions | undefined>(undefined)

export function NewTaskButton({ variant }: { variant: 'filled' | 'default' }) {
  // Outside a provider the context holds undefined, and a click on the button then does nothing.
  const actions = useContext(TaskActionsContext)
  return (
    <span className="buttonAddTask">
      <Button variant={variant} leftSection={<IconPlus />} onClick={actions?.add}>
        {t('menu.new')}
      </Button>
    </span>
  )
}

/** An answer that comes late closes the dialog of its own task, not that of another one. */
const without = (id: string | undefined) => (now: string | undefined) => (now === id ? undefined : now)

/** The dialogs in which the page adds, edits and deletes tasks. */
export function useTaskDialogs() {
  const [isAdding, setAdding] = useState(false)
  const [editedId, setEdited] = useState<string>()
  const [unwanted, setUnwanted] = useState<Unwanted>()
  const { save } = useSave()
  // "New" in the top bar leads here, also from here. Neither a reload nor a step back means it again.
  const location = useLocation()
  const navigate = useNavigate()
  useEffect(() => {
    if (!location.state?.add) return
    setAdding(true)
    // The history entry is replaced by the same location without the wish to add, keeping the rest
    // of its state. The effect runs again for the new location and ends at the check above.
    void navigate(location, { replace: true, state: { ...location.state, add: undefined }, preventScrollReset: true })
  }, [location])
  // Held in state so that the object stays the same on every render and does not make the readers
  // of the context redraw. It can stay that old because its functions use only state setters and
  // ask for rights at the moment of the call.
  const [actions] = useState<TaskActions>(() => ({
    add: () => setAdding(true),
    open: id => can('tasks', 'edit') && setEdited(id),
    remove: setUnwanted,
  }))
  // The add dialog takes staysOpen from the form as its next state, so it closes after a plain
  // save and waits for another task otherwise. The edit form is keyed by the id of its task: going
  // from one task to another builds a new form instead of keeping the values of the first.
  return {
    actions,
    dialogs: (
      <>
        <TaskDialog
          id="myModalAdd"
          title={t('task.taskAdd')}
          opened={isAdding && can('tasks', 'add') === true}
          onClose={() => setAdding(false)}
        >
          {guard => <TaskForm names={pageAdd} canContinue guard={guard} onSaved={staysOpen => setAdding(staysOpen)} />}
        </TaskDialog>
        <TaskDialog
          id="myModalEdit"
          title={t('task.taskEdit')}
          opened={editedId !== undefined}
          onClose={() => setEdited(undefined)}
        >
          {guard =>
            editedId && (
              <EditTask
                key={editedId}
                id={editedId}
                guard={guard}
                onClose={() => setEdited(without(editedId))}
                onDelete={setUnwanted}
              />
            )
          }
        </TaskDialog>
        <ConfirmDialog
          id="myModalDelete"
          confirmClass="deleteTaskConfirm"
          title={t('contact.task_delete_title')}
          name={useLast(unwanted)?.mission}
          opened={unwanted !== undefined}
          onClose={() => setUnwanted(undefined)}
          onConfirm={() =>
            unwanted &&
            save('deleteTask', [unwanted._id], {
              done: 'task.task_delete',
              // If the deletion began in the edit dialog of this task, that dialog would otherwise
              // stay open on a deleted record. If the table or calendar asked for it, editedId is
              // undefined or belongs to another task and keeps its value.
              after: () => setEdited(without(unwanted._id)),
            })
          }
        >
          {t('contact.task_delete')}
        </ConfirmDialog>
      </>
    ),
  }
}

/**
 * Takes the form's check for typed content and returns what the form has to render for that check
 * to take effect.
 */
type Guard = (isTyped: () => boolean) => ReactNode

interface TaskDialogProps extends Omit<DialogProps, 'children'> {
  children(guard: Guard): ReactNode
}

/** Its form goes when it is closed, so typed text is not lost without a question. The page may have other forms. */
const TaskDialog = observer(function TaskDialog({ onClose, children, ...dialog }: TaskDialogProps) {
  // A ref and not state, because the form hands over its check while it is being rendered, when
  // setting state would ask for yet another render. Until a form has done so, nothing counts as
  // typed.
  const isFormTyped = useRef<() => boolean>(() => false)
  // The ref is read inside the function, so each question goes to the check that was handed over
  // last and not to the one of the first render.
  const { leave, question } = useLeaving(() => isFormTyped.current(), onClose)
  return (
    <Dialog {...dialog} size={980} onClose={leave}>
      {children(isTyped => {
        // One check serves two places: the ref answers when this dialog is closed, and LeaveGuard
        // gets the same function.
        isFormTyped.current = isTyped
        return <LeaveGuard isTyped={isTyped} />
      })}
      {question}
    </Dialog>
  )
})

interface EditTaskProps {
  id: string
  guard: Guard
  onClose(): void
  onDelete(task: Unwanted): void
}

const EditTask = observer(function EditTask({ id, guard, onClose, onDelete }: EditTaskProps) {
  const feed = useSubscription('editedTaskData', id)
  // useTaskForm turns the tag ids of the task into names once, on its first render. The form must
  // therefore not appear before the tags have arrived.
  const tags = useSubscription('tags')
  // As it was when the form was opened.
  const opened = useRef<OpenTask>(undefined)
  // The document is taken once and then kept: later changes from the server do not replace what
  // somebody is editing, and the form stays if the task is deleted meanwhile. As long as no
  // document was found, the next render looks again.
  if (feed.ready && tags.ready) opened.current ??= feed.documents<OpenTask>('edited_task')[0]
  const task = opened.current
  // A missing task means that it is gone only after both subscriptions are ready; before that it
  // is still loading.
  if (!task) return feed.ready && tags.ready ? <EmptyState text={t('recordIsGone')} /> : <SkeletonRows count={8} />
  return (
    <TaskForm
      task={task}
      names={pageEdit}
      guard={guard}
      onSaved={onClose}
      connected={<Connected task={task} records={feed.documents<ConnectedRecord>('connected_records')} />}
      buttons={
        can('tasks', 'delete') && <QuietDelete onClick={() => onDelete(task)}>{t('settings.delete')}</QuietDelete>
      }
    />
  )
})

/** The way to the record of the task, and to those that it has to do with. */
function Connected({ task, records }: { task: OpenTask; records: ConnectedRecord[] }) {
  const [target] = ownersOf(task)
  // Without an owner, or without the owner's name, the whole list is left out, including the
  // connected records.
  if (!target || !task.teyinati) return null
  // The owner of the task comes first and takes its name from the task itself; the connected
  // records follow, labelled as a company or else as a contact.
  const lines = [
    { _id: target.id, kind: target.kind, name: task.teyinati, label: t('task.teinat') },
    ...records.map(record => ({
      ...record,
      label: t(record.kind === 'company' ? 'task.bagli_sirket' : 'task.bagli_elaqe'),
    })),
  ]
  return (
    <ul className={styles.connected}>
      {lines.map(({ _id, kind, name, label }) => (
        <li key={_id}>
          {label}:{' '}
          <a href={recordKinds[kind].path + _id} target="_blank" rel="noopener" title={t('openInNewTab')}>
            {name} <IconExternalLink size={14} aria-hidden />
          </a>
        </li>
      ))}
    </ul>
  )
}
