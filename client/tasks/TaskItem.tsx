/*
 * Draws one task in full: the mark that ticks it off, a heading with type icon, mission and state
 * of the day, the edit and delete tools, the facts, the description and the attached files. It
 * keeps no state of its own: the task comes in from the parent, and clicks on the tools go back up
 * through onEdit and onDelete. What a person may do is asked of the rights on each drawing, and a
 * tool without its right is passed as false.
 */
import { IconRepeat } from '@tabler/icons-react'
import { now } from 'client/platform/clock'
import { can } from 'client/platform/rights'
import { language, t } from 'client/platform/texts'
import { AttachedFiles } from 'client/record/AttachedFiles'
import { ofTasks } from 'client/record/attachments'
import { EntryTools } from 'client/record/list/EditableList'
import { personName } from 'client/record/names'
import { TimeAgo } from 'client/ui/TimeAgo'
import { observer } from 'mobx-react-lite'
import { getReadableDateTime, isPastDay, isToday } from 'model/platform/dates'
import type { OpenTask } from 'model/tasks/taskMethods'
import type { ReactNode } from 'react'
import styles from './TaskItem.module.css'
import { TaskMark } from './TaskMark'
import { TaskTarget } from './TaskTarget'
import { taskIcons, taskTypeName } from './taskTypes'

interface TaskItemProps {
  task: OpenTask
  /**
   * Adds the row naming the record that the task belongs to; even then a task without teyinati
   * gets no such row.
   */
  showsTarget: boolean
  /** Its form has just closed. */
  wasEdited: boolean
  /**
   * Opening the form is the parent's business, as is asking before a deletion: the item only
   * reports the click.
   */
  onEdit(): void
  onDelete(): void
}

/** A task with all that is known of it. */
export const TaskItem = observer(function TaskItem({ task, showsTarget, wasEdited, onEdit, onDelete }: TaskItemProps) {
  // An account that no longer yields a name leaves author without one, so the fact below falls
  // back to a text instead of an empty row; responsibleUser has a fallback of its own.
  const { _id, mission, tasktype, deadline, task_time, recurring, description, responsibleUser, author } = task
  // The capital letter matters: JSX takes a lower-case name for an HTML tag. Each tasktype needs
  // an entry in taskIcons, since React throws when asked to draw undefined.
  const TypeIcon = taskIcons[tasktype]
  return (
    <article className={styles.task} data-done={task.done || undefined}>
      <TaskMark task={task} />
      <h3 className={styles.title}>
        <TypeIcon aria-label={taskTypeName(tasktype)} />
        <span>{mission}</span>
        <StateOfDay task={task} />
      </h3>
      <EntryTools
        name={mission}
        edit={
          !!can('tasks', 'edit') && {
            id: _id,
            className: 'editTaskIdSet',
            'data-type': tasktype,
            autoFocus: wasEdited,
            onClick: onEdit,
          }
        }
        remove={!!can('tasks', 'delete') && { className: 'deleteIdSetTask', onClick: onDelete }}
      />
      <div className={styles.content}>
        <dl className={styles.facts}>
          <Fact label={t('startDate')}>{getReadableDateTime(deadline, language.ofDates)}</Fact>
          <Fact label={t('contact.muddet')}>{task_time}</Fact>
          <Fact label={t('contact.cavabdeh')}>{personName(responsibleUser) || t('contact.cavabdeh_sec')}</Fact>
          <Fact label={t('contact.muelif')}>{personName(author) || t('deleted_user')}</Fact>
          <Fact label={t('contact.yaradildi')}>
            <TimeAgo date={task.createdAt} />
          </Fact>
          {task.updatedDate && (
            <Fact label={t('contact.son_deisiklikler')}>
              <TimeAgo date={task.updatedDate} />
            </Fact>
          )}
          {showsTarget && task.teyinati && (
            <Fact label={t('task.teinat')}>
              <TaskTarget task={task} />
            </Fact>
          )}
          {recurring && (
            <Fact label={t('recurring')}>
              <IconRepeat aria-label={t('recurring')} />
            </Fact>
          )}
        </dl>
        {description && <p className={styles.text}>{description}</p>}
        <AttachedFiles place={ofTasks} record={task} />
      </div>
    </article>
  )
})

/**
 * One label and its value; the div around the pair is the grouping that HTML allows inside a dl.
 * The row is drawn even when the children are empty, so optional facts need their condition at the
 * place of use.
 */
const Fact = ({ label, children }: { label: string; children: ReactNode }) => (
  <div>
    <dt>{label}</dt>
    <dd>{children}</dd>
  </div>
)

/** On cards the day counts, not the minute. */
const StateOfDay = observer(function StateOfDay({ task: { done, deadline } }: { task: OpenTask }) {
  // Asked first, so that a finished task is not called late, however old its deadline is.
  if (done) return <span className={styles.done}>{t('contact.bitmis')}</span>
  // Whole days are compared here, whereas stateOf, behind the mark in the same item, compares
  // moments. With a deadline at 09:00 today, at noon the mark is already late while this label
  // still says today.
  if (isPastDay(deadline, now())) return <span className={styles.late}>{t('contact.vaxtiKecmis')}</span>
  // A deadline on a later day gets no label at all.
  return isToday(deadline, now()) ? <span className={styles.today}>{t('contact.bugune')}</span> : null
})
