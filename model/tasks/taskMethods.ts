import { CountRecord } from 'model/accounts/frame'
import { ownersOf } from 'model/activity/notes'
import { AttachedFile } from 'model/files/fileRecords'
import { done, method, publication, sharedArgs } from 'model/platform/contract'
import { changesOf, Id, OptionalId, optionalText, record, text } from 'model/platform/schema'
import { searchOf } from 'model/record/criteria'
import { pageArgs, rowNames } from 'model/record/lists'
import { z } from 'zod'
import { Duration, TaskRecord, WrittenTask } from './tasks'

const NewTask = WrittenTask.refine(task => ownersOf(task).length === 1)

const TaskChanges = changesOf(WrittenTask)
export type TaskChanges = z.infer<typeof TaskChanges>

/** The name of the record that a task belongs to, as far as the person may see it. */
const teyinati = optionalText()

const shown = {
  _id: true,
  contact_id: true,
  company_id: true,
  lead_id: true,
  project_id: true,
  mission: true,
  tasktype: true,
  deadline: true,
  task_time: true,
  done: true,
  recurring: true,
} as const

/** A task as the list shows it. */
export const TaskRow = TaskRecord.pick({ ...shown, description: true, createdAt: true, finishedAt: true }).extend({
  ...rowNames,
  teyinati,
})
export type TaskRow = z.infer<typeof TaskRow>

export const CalendarTask = TaskRecord.pick(shown).extend({ teyinati })
export type CalendarTask = z.infer<typeof CalendarTask>

/** A task as it is read in full and edited. */
export const OpenTask = TaskRecord.omit({ groupId: true, isFollowed: true, remindedOf: true }).extend({ teyinati })
export type OpenTask = z.infer<typeof OpenTask>

/** Whom the record of a task has to do with. */
export const ConnectedRecord = record({ _id: Id, kind: z.enum(['contact', 'company']), name: text() })
export type ConnectedRecord = z.infer<typeof ConnectedRecord>

/** Time that somebody has no more. Of a task that the person who asks may not see, nothing else is told. */
export const BusyTime = record({ _id: Id, deadline: z.date(), task_time: Duration, mission: optionalText() })
export type BusyTime = z.infer<typeof BusyTime>

const byId = method([Id], done)
const count = method([Id], z.number())
const countOf = method([searchOf('task').optional()], z.number())
const newest = sharedArgs(Id, z.number().int().min(1))
const attached = { task_images: AttachedFile, task_file: AttachedFile }

export const taskMethods = {
  /** A task with the same id is the same form sent again. */
  addTask: method([NewTask], done),
  /** The touched fields, and the task as the person saw it when he began: what others do to its lists meanwhile stays. */
  editTask: method([TaskChanges, Id, TaskChanges.optional()], done),
  /** The same where the record that it belongs to can be chosen anew. */
  editTaskMain: method([TaskChanges, Id, text(), TaskChanges.optional()], done),
  deleteTask: byId,
  deleteTaskContact: byId,
  taskStatusDone: byId,
  taskStatusUnDone: byId,
  changeTaskDeadline: method([Id, z.date()], done),
  changeTaskDuration: method([Id, Duration], done),
  getSearchTaskCount: countOf,
  getOpenTaskCount: countOf,
  thisContactTaskCount: count,
  thisCompanyTaskCount: count,
  thisLeadTaskCount: count,
  thisProjectTaskCount: count,
  /** Takes the user name of the person. */
  getProfileTaskCount: count,
  // An upload that a form gave up. One that a task took stays.
  removeThisImageTask: method([Id], z.void()),
  removeThisFileTask: method([Id], z.void()),
}

export const taskPublications = {
  /** Also says how many of all that fit are still open. */
  getTask: publication(pageArgs('task'), { all_task: TaskRow, open_task_count: CountRecord }),
  'calendar-tasks': publication([z.date(), z.date(), searchOf('task').optional()], { calendar_task: CalendarTask }),
  /** The tasks of one person. */
  'calendar-tasks-profile': publication([z.date(), z.date(), Id], { calendar_task: CalendarTask }),
  /** Somebody's tasks between two moments, but for one that is being edited. */
  taskResponsibleUser: publication([Id, z.date(), z.date(), OptionalId], { busy_time: BusyTime }),
  editedTaskData: publication([Id], { edited_task: OpenTask, connected_records: ConnectedRecord, ...attached }),
  thisContactTasks: publication(newest, { this_contact_task: OpenTask, ...attached }),
  thisCompanyTasks: publication(newest, { this_company_task: OpenTask, ...attached }),
  thisLeadTasks: publication(newest, { this_lead_task: OpenTask, ...attached }),
  thisProjectTasks: publication(newest, { this_project_task: OpenTask, ...attached }),
  /** Of a person, by his user name. */
  thisUserCompanyAnalysis: publication(newest, { profile_data_task: OpenTask, ...attached }),
}
