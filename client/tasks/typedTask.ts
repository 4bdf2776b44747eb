import { t } from 'client/platform/texts'
import type { PickedOwner } from 'client/record/fields/OwnerPicker'
import { dateText, dayOf, tidyDate } from 'client/ui/dateText'
import { tidyTime } from 'client/ui/timeText'
import { ownersOf } from 'model/activity/notes'
import { TaskRemindTimes, type TaskType, taskProps } from 'model/platform/codes'
import { clockAt, endOfDay, momentOf, readDate, showDate } from 'model/platform/dates'
import { recordKinds } from 'model/record/recordKinds'
import { placeOf, tidyRule } from 'model/tasks/recurrence'
import type { OpenTask } from 'model/tasks/taskMethods'
import type { Recurrence, WrittenTask } from 'model/tasks/tasks'

/** What stands in the fields for a repetition. */
export interface TypedRule extends Pick<Recurrence, 'freq' | 'weekDays' | 'day' | 'month'> {
  ends: string
}

/** What stands in the form for a task. */
export interface TypedTask {
  tasktype: TaskType
  mission: string
  target: PickedOwner
  date: string
  time: string
  task_time: string
  recurring: boolean
  rule: TypedRule
  responsibleUser: string
  /** Minutes; empty for no reminder. */
  remindTime: string
  description: string
  tags: string[]
  done: boolean
}

export function newTask(responsibleUser: string, target: PickedOwner, now = new Date()): TypedTask {
  const start = firstHour(now)
  return {
    tasktype: 'topic',
    mission: '',
    target,
    description: '',
    tags: [],
    done: false,
    responsibleUser,
    date: dateText(start),
    time: showDate(start, 'HH:mm'),
    task_time: '01:00',
    recurring: false,
    rule: { freq: 'day', weekDays: [], ends: '' },
    remindTime: `${TaskRemindTimes['10m']}`,
  }
}

/** Nine o'clock, or the next full hour: nobody plans what is over. */
function firstHour(now: Date): Date {
  const nine = clockAt(now).startOf('day').hour(9)
  return momentOf(clockAt(now) <= nine ? nine : clockAt(now).startOf('hour').add(1, 'hour'))
}

export function typedOf(task: OpenTask, tags: string[]): TypedTask {
  const { deadline, recurDetails, remindTime, responsibleUser = '', description = '', teyinati = '' } = task
  const [target] = ownersOf(task)
  const { freq = 'day', weekDays = [], day, month, ends } = recurDetails ?? {}
  return {
    tasktype: task.tasktype,
    mission: task.mission,
    task_time: task.task_time,
    done: task.done,
    responsibleUser,
    description,
    tags,
    remindTime: `${remindTime ?? ''}`,
    target: target ? { kind: target.kind, record: { id: target.id, name: teyinati } } : { record: null },
    date: dateText(deadline),
    time: showDate(deadline, 'HH:mm'),
    recurring: task.recurring,
    rule: { freq, weekDays, day, month, ends: dateText(ends) },
  }
}

/** The rule as it will be stored, of a task that would begin at this moment. */
export function ruleOf({ ends, ...rule }: TypedRule, start: Date): Recurrence {
  const last = dayOf(ends)
  const typed = { ...rule, time: showDate(start, 'HH:mm') || '00:00', timezone: 'Asia/Baku' }
  return tidyRule({ ...typed, ...(last && { ends: endOfDay(last) }) }, start)
}

const typedStart = ({ date, time }: TypedTask) => readDate(`${tidyDate(date)} ${tidyTime(time) || '00:00'}`)

/**
 * When the task begins; nothing where that cannot be told. One that begins to repeat stands on the first day that its rule
 * names, from the typed date on. It may have been moved since: it stays there until somebody changes the rule.
 */
export function startOf(task: TypedTask, before?: TypedTask): Date | undefined {
  const { recurring, rule } = task
  const typed = typedStart(task)
  if (!recurring || !typed) return typed
  const known = before?.recurring ? before.rule : undefined
  return placeOf(ruleOf(rule, typed), typed, known, known ? Date.now() : Math.max(typed.valueOf(), Date.now()))
}

const unknown = new Date(Number.NaN)

/** What the fields mean to the record, but for tags and files. An empty name becomes the word for the type. */
export function taskMeant(typed: TypedTask, before?: TypedTask) {
  const { target, rule, mission, remindTime, recurring, ...same } = typed
  const start = startOf(typed, before)
  const { kind, record } = target
  const deadline = start ?? typedStart(typed) ?? unknown
  const repetition = recurring ? ruleOf(rule, deadline) : undefined
  return {
    ...same,
    recurring,
    mission: mission.trim() || t(taskProps[typed.tasktype].text),
    remindTime: remindTime ? Number(remindTime) : null,
    ...(kind && record && { [recordKinds[kind].ownerField]: record.id }),
    // One that never belonged to anything may stay so.
    target: record?.id ?? (before && !before.target.record ? 'none' : undefined),
    deadline,
    // Without a start the end comes too early.
    recurDetails: repetition && (start ? repetition : { ...repetition, ends: unknown }),
  }
}

const ofStart = ['deadline', 'recurring', 'recurDetails'] as const

/** Which fields of the record each field of the form speaks of: an edit sends only what somebody has touched. */
export const storedAs: Record<keyof TypedTask, readonly (keyof WrittenTask)[]> = {
  tasktype: ['tasktype'],
  mission: ['mission'],
  target: ['contact_id', 'company_id', 'lead_id', 'project_id'],
  date: ofStart,
  time: ofStart,
  recurring: ofStart,
  rule: ofStart,
  task_time: ['task_time'],
  responsibleUser: ['responsibleUser'],
  remindTime: ['remindTime'],
  description: ['description'],
  tags: ['tagIds'],
  done: ['done'],
}
