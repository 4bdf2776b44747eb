import { ActionIcon } from '@mantine/core'
import { IconCircle, IconCircleCheck, IconClock } from '@tabler/icons-react'
import { now } from 'client/platform/clock'
import { connection } from 'client/platform/connection'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { useMeant } from 'client/ui/useMeant'
import { observer } from 'mobx-react-lite'
import type { TaskRecord } from 'model/tasks/tasks'
import styles from './TaskMark.module.css'

export type TaskState = 'open' | 'late' | 'done'

/** Late tasks have begun, and nobody has said that they are done. Use it inside an `observer`: time goes on. */
export const stateOf = ({ done, deadline }: Pick<TaskRecord, 'done' | 'deadline'>): TaskState =>
  done ? 'done' : deadline.valueOf() < now() ? 'late' : 'open'

const icons = { open: IconCircle, late: IconClock, done: IconCircleCheck }

interface TaskMarkProps {
  task: Pick<TaskRecord, '_id' | 'mission' | 'done' | 'deadline'>
  /** What it is known by while the task is open, and once it is done. */
  classes?: [open: string, done: string]
  size?: number
}

/** How a task stands; a click ticks it off, or takes that back. */
export const TaskMark = observer(function TaskMark({
  task,
  classes = ['doneTask', 'unDoneTask'],
  size = 18,
}: TaskMarkProps) {
  const { _id, mission, done } = task
  const { busy, save } = useSave()
  const isMeant = useMeant(done)
  const state = stateOf(task)
  const Icon = icons[state]
  const text = t(done ? 'users.qaytar' : 'users.bitir')
  return (
    <ActionIcon
      id={_id}
      data-id={_id}
      data-state={state}
      className={`${styles.mark} ${classes[done ? 1 : 0]}`}
      title={text}
      aria-label={`${text}: ${mission}`}
      aria-busy={busy}
      data-once
      onClick={event => {
        event.stopPropagation()
        if (!isMeant()) return
        void save(done ? 'taskStatusUnDone' : 'taskStatusDone', [_id], {
          after: () => connection.correct(_id, { done: !done, finishedAt: done ? undefined : new Date() }),
        })
      }}
    >
      <Icon size={size} />
    </ActionIcon>
  )
})
