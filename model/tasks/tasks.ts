import { owner } from 'model/activity/notes'
import { recurFreq, TaskRemindTimes, taskTypes } from 'model/platform/codes'
import {
  CreatedAt,
  GroupId,
  Ids,
  list,
  longest,
  OptionalId,
  OwnId,
  optionalText,
  record,
  text,
} from 'model/platform/schema'
import { z } from 'zod'

/** "09:30" */
const Clock = text({ pattern: /^([01]\d|2[0-3]):[0-5]\d$/ })
/** Quarters of an hour, one at least: "00:15" to "23:45". */
export const Duration = text({ pattern: /^(?!00:00)([01]\d|2[0-3]):(00|15|30|45)$/ })

const minutesOf = (clock: string) => Number(clock.slice(0, 2)) * 60 + Number(clock.slice(3))

/** When a task is over that begins at its `deadline`. */
export const endOf = ({ deadline, task_time }: Pick<TaskRecord, 'deadline' | 'task_time'>) =>
  new Date(deadline.valueOf() + minutesOf(task_time) * 60_000)

export const Recurrence = record({
  freq: z.enum(recurFreq),
  /** The day of the month, for months and years. */
  day: optionalText(),
  /** Yearly tasks have it; January is 1. */
  month: z.int().min(1).max(12).optional(),
  time: Clock,
  timezone: text(),
  /** 0 is Sunday. */
  weekDays: list(z.int().min(0).max(6)).default(() => []),
  /** Without it the task comes back for ever. */
  ends: z.date().optional(),
})
export type Recurrence = z.infer<typeof Recurrence>

export const TaskRecord = record({
  _id: OwnId,
  ...owner,
  tasktype: z.enum(taskTypes).default('topic'),
  /** The title. */
  mission: text(),
  /** When it begins. */
  deadline: z.date(),
  /** How long it takes. */
  task_time: Duration.default('01:00'),
  description: optionalText({ max: longest.note }),
  responsibleUser: OptionalId,
  done: z.boolean().default(false),
  tagIds: Ids.default(() => []),
  images: Ids.default(() => []),
  files: Ids.default(() => []),
  groupId: GroupId,
  recurring: z.boolean().default(false),
  recurDetails: Recurrence.optional(),
  /** Minutes before it begins. */
  remindTime: z.literal(Object.values(TaskRemindTimes)).nullable().default(null),
  author: OptionalId,
  createdAt: CreatedAt,
  updatedDate: z.date().optional(),
  /** When it was done; the back-end keeps it beside `done`. */
  finishedAt: z.date().optional(),
  /** It repeats, and the next one is there already. */
  isFollowed: z.boolean().optional(),
  /** The start of which the assignee was reminded: another one is another reminder. */
  remindedOf: z.date().optional(),
})
export type TaskRecord = z.infer<typeof TaskRecord>

/** What a form says of a task. Who made it, when, and which group sees it is not for the form to say. */
export const WrittenTask = TaskRecord.omit({
  groupId: true,
  author: true,
  createdAt: true,
  updatedDate: true,
  finishedAt: true,
  isFollowed: true,
  remindedOf: true,
})
export type WrittenTask = z.infer<typeof WrittenTask>
