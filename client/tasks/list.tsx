/*
 * Describes the list of tasks for the shared list page: where the rows and their count come from,
 * how each cell is drawn, and which view can replace the table. The caller passes in the actions
 * open and remove, and the cells call them with the task clicked, so no dialog is kept here. The
 * rights are asked while a cell is drawn, not when the list is built.
 */
import { ActionIcon } from '@mantine/core'
import { IconCalendar, IconPencil, IconRepeat, IconTrash } from '@tabler/icons-react'
import { useSubscription } from 'client/platform/connection'
import { login } from 'client/platform/login'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { nameButton, textCell } from 'client/record/list/cells'
import type { ListSpec } from 'client/record/list/listSpec'
import { observer } from 'mobx-react-lite'
import type { CountRecord } from 'model/accounts/frame'
import { displayTableDateTime } from 'model/platform/dates'
import type { TaskRow } from 'model/tasks/taskMethods'
import { AssigneeFilter } from './AssigneeFilter'
import { CalendarPage } from './CalendarPage'
import styles from './list.module.css'
import { taskSearch } from './search'
import { stateOf, TaskMark, type TaskState } from './TaskMark'
import { TaskTarget } from './TaskTarget'
import { taskTypeName } from './taskTypes'
import { NewTaskButton, type TaskActions } from './useTaskDialogs'

/**
 * The satisfies check makes a new TaskState fail to compile until it has a text, while as const
 * keeps the keys as literal types.
 */
const stateTexts = {
  open: 'contact.bitmemis',
  late: 'contact.vaxtiKecmis',
  done: 'contact.bitmis',
} as const satisfies Record<TaskState, string>

/**
 * A component of its own because stateOf reads the clock: as an observer it can turn from open to
 * late without the row being drawn anew.
 */
const State = observer(function State({ task }: { task: TaskRow }) {
  const state = stateOf(task)
  return (
    <span className={styles.state} data-state={state}>
      {t(stateTexts[state])}
    </span>
  )
})

/** The list of tasks, and the calendar in its place. It begins with one's own. */
export const taskList = ({ open, remove }: TaskActions): ListSpec<TaskRow> => ({
  kind: 'task',
  search: taskSearch,
  title: 'task.task',
  noneYet: 'task.noneYet',
  // The arguments of the page go unchanged to the subscription, and only the fields that the list
  // needs are handed on, with docs typed as task rows.
  useRows(...page) {
    const feed = useSubscription('getTask', ...page)
    const { docs, ready, isChanging, error, moves, keepStill } = feed
    // The number in the heading arrives as a document in open_task_count, beside the tasks
    // themselves. Until there is one, the heading stays undefined.
    const heading = feed.documents<CountRecord>('open_task_count')[0]?.count
    return { docs: docs as TaskRow[], ready, isChanging, error, moves, keepStill, heading }
  },
  countMethod: 'getSearchTaskCount',
  // A function, so that the user is read when the list starts and not when it is built. A null
  // userId becomes undefined, which leaves the filter without a person.
  start: () => ({ responsibleUser: login.userId ?? undefined }),
  New: NewTaskButton,
  // Tasks have no page to go to, so opening a row calls the action with the id.
  open: ({ _id }) => open(_id),
  Filter: AssigneeFilter,
  views: {
    inWords: true,
    table: { buttonId: 'table_show', label: 'lead.list', method: 'updateListViewTask' },
    other: {
      buttonId: 'calendar_show',
      label: 'lead.calendar',
      icon: IconCalendar,
      method: 'updateListCalendarViewTask',
      // The calendar is offered without a condition.
      isOffered: () => true,
      View: CalendarPage,
    },
  },
  cells: {
    // The classes differ from the defaults of TaskMark, which the cards use, so a mark in the
    // table can be told from one on a card.
    action: task => (
      <span className={styles.mark}>
        <TaskMark task={task} classes={['doneTaskTable', 'unDoneTaskTable']} />
      </span>
    ),
    // Without the right to edit, the mission is plain text and the pencil is missing; with it,
    // both the name and the pencil open the same task. remove gets the mission along with the id,
    // unlike open, which needs the id alone.
    mission: ({ _id, mission }) => (
      <span className={styles.name}>
        {can('tasks', 'edit') ? nameButton(mission, () => open(_id)) : textCell(mission)}
        <span className={styles.tools}>
          {can('tasks', 'edit') && (
            <ActionIcon
              className="edit_task"
              data-id={_id}
              title={t('users.edit')}
              aria-label={`${t('users.edit')}: ${mission}`}
              onClick={() => open(_id)}
            >
              <IconPencil />
            </ActionIcon>
          )}
          {can('tasks', 'delete') && (
            <ActionIcon
              className="deleteTask"
              data-id={_id}
              title={t('users.delete')}
              aria-label={`${t('users.delete')}: ${mission}`}
              onClick={() => remove({ _id, mission })}
            >
              <IconTrash />
            </ActionIcon>
          )}
        </span>
      </span>
    ),
    // The repeat icon has a label because nothing else in the cell says that the task recurs.
    tasktype: ({ tasktype, recurring }) => (
      <span className={styles.type}>
        {taskTypeName(tasktype)}
        {recurring && <IconRepeat size={14} aria-label={t('recurring')} />}
      </span>
    ),
    deadline: ({ deadline }) => textCell(displayTableDateTime(deadline)),
    done: task => <State task={task} />,
    teyinati: task => <TaskTarget task={task} />,
    finishedAtDate: ({ finishedAt }) => textCell(displayTableDateTime(finishedAt)),
  },
  fields: [],
  // Empty parts are dropped before joining, so a task without teyinati shows its date alone, with
  // no dot after it. The mark is larger here than the default, 22 instead of 18.
  phoneItem: task => ({
    about: [displayTableDateTime(task.deadline), task.teyinati].filter(Boolean).join(' · '),
    mark: <TaskMark task={task} size={22} />,
  }),
})
