import { takeFiles } from 'backend/files/attachments'
import type { Guarded } from 'backend/platform/kinds'
import { checkLinks } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { seesOwner } from 'backend/platform/owners'
import { recordTables } from 'backend/platform/recordTables'
import { happened } from 'backend/record/happened'
import { mergedChanges } from 'backend/record/mergedChanges'
import { store } from 'backend/record/newRecords'
import { withTags } from 'backend/record/tags'
import { CallError } from 'live/CallError'
import type { Document } from 'live/selector'
import { type Owned, owner, ownersOf } from 'model/activity/notes'
import { showDate } from 'model/platform/dates'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean } from 'model/platform/schema'
import { placeOf, tidyRule } from 'model/tasks/recurrence'
import type { TaskChanges } from 'model/tasks/taskMethods'
import { TaskRecord, type WrittenTask } from 'model/tasks/tasks'
import { Tasks } from './kinds'

export function addTask(me: Me, typed: WrittenTask): true {
  me.needs('tasks', 'add')
  const known = me.table(Tasks).get(typed._id)
  const task = { ...typed, ...repetition(typed), ...belonging(me, typed), ...completion(typed.done), author: me.id }
  store(me, Tasks, clean(TaskRecord, task))
  const stored = me.wants(Tasks, typed._id)
  takeFiles(me, Tasks, known, stored)
  if (!known) happened(me, { type: 'task', action: 'add', record: stored })
  return true
}

/** What others have done meanwhile to lists that the person tells as he has `seen` them stays. */
export function editTask(me: Me, id: string, sent: TaskChanges, seen: TaskChanges = {}): true {
  const before = me.needs('tasks', 'edit').wants(Tasks, id)
  const changes: TaskChanges = mergedChanges({ ...before }, { ...seen }, withTags(me, { ...sent }))
  checkLinks(me, Tasks, changes, before)
  const isMoved = ['deadline', 'recurring', 'recurDetails'].some(name => name in changes)
  const after: TaskRecord = {
    ...before,
    ...changes,
    ...(isMoved && repetition({ ...before, ...changes }, before)),
    // One that ended goes on anew.
    ...(changes.recurring && !before.recurring && { isFollowed: undefined }),
    ...(ownersOf(changes).length > 0 && belonging(me, changes)),
    ...(changes.done !== undefined && changes.done !== before.done && completion(changes.done)),
    updatedDate: new Date(),
  }
  takeFiles(me, Tasks, before, after)
  me.change(Tasks, id, after)
  happened(me, { type: 'task', action: 'edit', record: after })
  return true
}

/** Another start or length, from a calendar. The rule of a repeating task stays. */
export function moveTask(me: Me, id: string, changes: Partial<Pick<TaskRecord, 'deadline' | 'task_time'>>): true {
  me.needs('tasks', 'edit').change(Tasks, id, { ...changes, updatedDate: new Date() })
  happened(me, { type: 'task', action: 'edit', record: me.wants(Tasks, id) })
  return true
}

/** Whoever sees a task may tick it off, or take that back. */
export function finishTask(me: Me, id: string, done: boolean): true {
  const task = me.wants(Tasks, id)
  if (task.done === done) return true
  me.change(Tasks, id, { done, ...completion(done) })
  happened(me, { type: 'task', action: done ? 'done_task' : 'undone_task', record: task })
  return true
}

const completion = (done: boolean) => ({ finishedAt: done ? new Date() : undefined })

type Repeating = Pick<TaskRecord, 'deadline' | 'recurring' | 'recurDetails'>

/**
 * A task that begins to repeat stands on a day that its rule names. One that was moved since stays until the rule
 * changes.
 */
function repetition({ deadline, recurring, recurDetails }: Repeating, before?: Repeating): Partial<TaskRecord> {
  if (!recurring || !recurDetails) return { recurring: false, recurDetails: undefined }
  const byClock = { ...recurDetails, time: showDate(deadline, 'HH:mm'), timezone: 'Asia/Baku' }
  const rule = tidyRule(byClock, deadline)
  const first = placeOf(rule, deadline, before?.recurring ? before.recurDetails : undefined)
  if (!first) throw new CallError('task.endsBeforeStart')
  return { recurring, recurDetails: rule, deadline: first }
}

const noOwner = Object.fromEntries(Object.keys(owner).map(field => [field, undefined])) as Owned

/** A task belongs to one record, which the person sees, and is for the same group. */
function belonging(me: Me, named: Owned): Owned & Guarded {
  const [target, ...others] = ownersOf(named)
  if (!target || others.length > 0 || !seesOwner(me, target.kind, target.id))
    throw new CallError(TolvanErrorReasons.noObjectFound)
  const { groupId } = me.wants<Document & Guarded>(recordTables[target.kind], target.id)
  const fields = Object.entries(named).filter(([field, id]) => field in owner && id)
  return { ...noOwner, ...Object.fromEntries(fields), groupId }
}
