/*
 * Answers the calls about tasks and feeds the lists, calendars and cards that show them. Calls
 * that write go on to the writing module or to the shared removal of records and files. What is
 * read mostly takes one path: tasks are selected for the person, cut to the fields that the
 * person's rights show, given the name of the record they belong to, and shaped for the client.
 * Calendars and busy times share one search by time, but treat tasks that the person may not see
 * differently.
 */
import { linesOf } from 'backend/files/attachments'
import { forgetFiles } from 'backend/files/files'
import { answers, atMostOne, feeds } from 'backend/platform/answers'
import type { Me } from 'backend/platform/me'
import { ownedBy } from 'backend/platform/owners'
import { recordTables } from 'backend/platform/recordTables'
import { countOf, pageOf, type RecordList } from 'backend/record/lists'
import { removeRecord } from 'backend/record/removal'
import { commonCells, shortened } from 'backend/record/rows'
import { searchTest } from 'backend/record/search'
import type { Document } from 'live/selector'
import { allOf } from 'live/server/tests'
import { visiblePart } from 'model/accounts/rights'
import { ownersOf } from 'model/activity/notes'
import { partOf } from 'model/platform/schema'
import type { Search } from 'model/record/criteria'
import { nameOf, type OwnerKind } from 'model/record/recordKinds'
import { BusyTime, CalendarTask, OpenTask, TaskRow, taskMethods, taskPublications } from 'model/tasks/taskMethods'
import { endOf, type TaskRecord } from 'model/tasks/tasks'
import { Tasks } from './kinds'
import { connectedWith, targetName } from './targets'
import { addTask, editTask, finishTask, moveTask } from './writing'

const taskList: RecordList<'task', TaskRow> = {
  kind: 'task',
  // What is open and due next.
  firstOrder: { done: 1, deadline: 1 },
  // The name and the shortened description are spread last, so that they replace what the task and
  // the common cells bring. A task without an owner that can be found gets no name.
  row(task, names) {
    const [target] = ownersOf(task)
    const record = target && names.of<Document>(recordTables[target.kind], target.id)
    const teyinati = record && nameOf(target.kind, record)
    const description = shortened(task.description)
    return partOf(TaskRow, { ...task, ...commonCells(task, names), description, teyinati })
  },
}

export const taskAnswers = answers(taskMethods, {
  addTask,
  // The card of a record cannot give its task to another one.
  editTask: (me, { contact_id, company_id, lead_id, project_id, ...changes }, id, seen) =>
    editTask(me, id, changes, seen),
  // The kind of the target is not needed: the owner is read from whichever id field is among the
  // changes.
  editTaskMain: (me, changes, id, _target, seen) => editTask(me, id, changes, seen),
  deleteTask: (me, id) => removeRecord(me, 'task', id),
  deleteTaskContact: (me, id) => removeRecord(me, 'task', id),
  taskStatusDone: (me, id) => finishTask(me, id, true),
  taskStatusUnDone: (me, id) => finishTask(me, id, false),
  changeTaskDeadline: (me, id, deadline) => moveTask(me, id, { deadline }),
  changeTaskDuration: (me, id, task_time) => moveTask(me, id, { task_time }),
  getSearchTaskCount: (me, search) => countOf(me, 'task', search),
  getOpenTaskCount: countOpen,
  thisContactTaskCount: (me, id) => ownedBy(me, 'contact', id, Tasks).length,
  thisCompanyTaskCount: (me, id) => ownedBy(me, 'company', id, Tasks).length,
  // What the methods call a lead is a 'deal' among the kinds of records.
  thisLeadTaskCount: (me, id) => ownedBy(me, 'deal', id, Tasks).length,
  thisProjectTaskCount: (me, id) => ownedBy(me, 'project', id, Tasks).length,
  getProfileTaskCount: (me, username) => tasksOf(me, username).length,
  removeThisImageTask: (me, id) => forgetFiles(me, 'task_images', [id]),
  removeThisFileTask: (me, id) => forgetFiles(me, 'task_file', [id]),
})

/**
 * newestOf is called while this table is built, before the constants further down exist, so it has
 * to stay a function declaration. The constants opened and newestFirst are reached only when a
 * feed runs.
 */
export const taskFeeds = feeds(taskPublications, {
  // The fourth argument of a page is its search, so the count covers the open tasks that match it,
  // not just those on the page.
  getTask: (me, ...page) => ({
    all_task: pageOf(me, taskList, ...page),
    open_task_count: [{ _id: 'open', count: countOpen(me, page[3]) }],
  }),
  'calendar-tasks': (me, ...asked) => ({
    calendar_task: me.shared(Tasks, JSON.stringify(['calendar', ...asked]), () => {
      // The range and the search are all part of the key, because each alters the result. A key
      // without one of them would give two different calendars the same tasks.
      const [start, end, search] = asked
      return inCalendar(me, start, end, searchTest(me, 'task', search))
    }),
  }),
  'calendar-tasks-profile': (me, start, end, responsibleUser) => ({
    calendar_task: inCalendar(me, start, end, task => task.responsibleUser === responsibleUser),
  }),
  // Somebody's time is taken even by tasks that the asker may not see, so these stay in the list.
  // The mission is split off first and put back only for a task that may be seen. The exception
  // leaves out one task, so that it need not clash with itself.
  taskResponsibleUser: (me, userId, start, end, exceptId) => ({
    busy_time: busyBetween(me.needs('tasks', 'show'), start, end)
      .filter(({ _id, responsibleUser }) => responsibleUser === userId && _id !== exceptId)
      .map(({ mission, ...task }) => partOf(BusyTime, me.maySee(Tasks, task) ? { ...task, mission } : task)),
  }),
  // A task that is not found gives empty lists and no error.
  editedTaskData(me, id) {
    const task = me.get(Tasks, id)
    return { ...opened(me, 'edited_task', atMostOne(task)), connected_records: task ? connectedWith(me, task) : [] }
  },
  thisContactTasks: newestOf('contact', 'this_contact_task'),
  thisCompanyTasks: newestOf('company', 'this_company_task'),
  thisLeadTasks: newestOf('deal', 'this_lead_task'),
  thisProjectTasks: newestOf('project', 'this_project_task'),
  thisUserCompanyAnalysis: (me, username, limit) =>
    opened(me, 'profile_data_task', newestFirst(tasksOf(me, username)).slice(0, limit)),
})

/**
 * Both tests have to hold. A task without a value for done counts as open.
 */
function countOpen(me: Me, search: Search): number {
  const isOpen = ({ done }: TaskRecord) => !done
  return me.needs('tasks', 'show').count(Tasks, allOf([isOpen, searchTest(me, 'task', search)]))
}

/** A task is shorter than a day. */
const longestTask = 24 * 60 * 60 * 1000
/** A month with the weeks at its ends. */
const longestRange = 62 * longestTask

/**
 * The table is searched by start, yet a task that began earlier may reach into the range. So the
 * search begins a day before it, and the filter drops what had ended by then. For a range from
 * midnight, an hour's task from 23:30 is kept and one from 22:00 is not.
 */
function busyBetween(me: Me, start: Date, end: Date): TaskRecord[] {
  // However long a range is asked for, 62 days are looked at: from 1 January to 31 December means
  // up to 4 March in a common year.
  const last = Math.min(end.valueOf(), start.valueOf() + longestRange)
  const begun = me.table(Tasks).between('deadline', start.valueOf() - longestTask, last)
  return begun.filter(task => endOf(task) > start && task.deadline.valueOf() < last)
}

/**
 * Tasks are narrowed by time, then by the caller's test, then to what the person sees. The name is
 * looked up from the whole task, since the visible part may lack the field that names its owner.
 */
function inCalendar(me: Me, start: Date, end: Date, fits: (task: TaskRecord) => boolean = () => true) {
  const tasks = busyBetween(me.needs('tasks', 'show'), start, end)
  return me
    .seen(Tasks, tasks.filter(fits))
    .map(task => partOf(CalendarTask, { ...visiblePart(me.rights, 'tasks', task), teyinati: targetName(me, task) }))
}

/**
 * Sorts the given array in place and returns that same array.
 */
const newestFirst = (tasks: TaskRecord[]) => tasks.sort((a, b) => b.createdAt.valueOf() - a.createdAt.valueOf())

/** The newest tasks of a record under the name that its card expects. */
function newestOf<Name extends string>(record: OwnerKind, list: Name) {
  // The limit is applied after sorting; the other way round, the newest tasks could be cut off.
  return (me: Me, id: string, limit: number) =>
    opened(me, list, newestFirst(ownedBy(me, record, id, Tasks)).slice(0, limit))
}

/**
 * Tasks hold the id of their assignee and not the username, so the person is looked up first. An
 * unknown username gives no tasks.
 */
function tasksOf(me: Me, username: string): TaskRecord[] {
  const person = me.colleague(username)
  return person ? me.lookUp(Tasks, 'responsibleUser', person._id) : []
}

/** Tasks to read and to edit, with what is attached to them. */
const opened = <Name extends string>(me: Me, list: Name, tasks: TaskRecord[]) => ({
  ...({
    [list]: tasks.map(task =>
      partOf(OpenTask, { ...visiblePart(me.rights, 'tasks', task), teyinati: targetName(me, task) }),
    ),
  } as Record<Name, OpenTask[]>),
  task_images: tasks.flatMap(({ images }) => linesOf(me, 'task_images', images)),
  task_file: tasks.flatMap(({ files }) => linesOf(me, 'task_file', files)),
})
