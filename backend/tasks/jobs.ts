import type { Backend } from 'backend/platform/backend'
import { successor } from 'backend/platform/caretakers'
import { Users } from 'backend/platform/kinds'
import { CompanyMe, Me } from 'backend/platform/me'
import { inPortions, inSteps } from 'backend/platform/portions'
import { ring } from 'backend/record/bell'
import { ownersOf } from 'model/activity/notes'
import { startOfDay } from 'model/platform/dates'
import { newId } from 'model/platform/ids'
import { recordKinds } from 'model/record/recordKinds'
import { nextTime } from 'model/tasks/recurrence'
import { endOf, type TaskRecord } from 'model/tasks/tasks'
import { Tasks } from './kinds'
import { targetName } from './targets'

const day = 24 * 60 * 60 * 1000

/**
 * When a repeating task begins, the next one is made. After a longer pause only that of today follows, or the next one to
 * come: nobody finds a heap of old ones.
 */
export async function repeatTasks(backend: Backend, now = new Date()) {
  for (const me of companies(backend)) {
    const due = await inSteps(() => me.lookUp(Tasks, 'awaitsNext', true).filter(({ deadline }) => deadline <= now))
    await inPortions(me, due, ({ _id }) => {
      const task = me.get(Tasks, _id)
      // Somebody may have changed it since.
      if (!task?.recurring || task.isFollowed || task.deadline > now) return
      const from = Math.max(task.deadline.valueOf(), startOfDay(now).valueOf() - 1)
      const deadline = task.recurDetails && nextTime(task.recurDetails, from)
      // In one transaction with the copy, so that none is made twice.
      me.change(Tasks, task._id, { isFollowed: true })
      const responsibleUser = successor(me, task.responsibleUser, task.author)
      if (deadline) me.insert(Tasks, { ...task, ...unbegun, _id: newId(), responsibleUser, deadline, createdAt: now })
    })
  }
}

const unbegun = { done: false, finishedAt: undefined, updatedDate: undefined, remindedOf: undefined }

/** Tells people what they have to do soon: once for each start, also when the back-end was away at that minute. */
export async function remindOfTasks(backend: Backend, now = new Date()) {
  for (const me of companies(backend)) {
    const near = { start: new Date(now.valueOf() - day), end: new Date(now.valueOf() + day) }
    const due = await inSteps(() => me.between(Tasks, 'deadline', near).filter(task => isToRemind(task, now)))
    await inPortions(me, due, ({ _id }) => {
      const task = me.get(Tasks, _id)
      if (task && isToRemind(task, now)) remind(me, task)
    })
  }
}

function isToRemind(task: TaskRecord, now: Date): boolean {
  const { done, deadline, remindTime, remindedOf, createdAt, updatedDate = createdAt } = task
  if (done || remindTime === null || remindedOf?.valueOf() === deadline.valueOf()) return false
  const isNear = deadline.valueOf() - remindTime * 60_000 <= now.valueOf()
  // Whoever writes down what has begun already knows of it.
  return isNear && endOf(task) > now && updatedDate < deadline
}

function remind(me: Me, task: TaskRecord) {
  const { _id, mission, deadline, remindTime, responsibleUser = '' } = task
  me.change(Tasks, _id, { remindedOf: deadline })
  const assignee = me.get(Users, responsibleUser) && new Me(me.backend, responsibleUser)
  if (!assignee?.maySee(Tasks, task)) return
  const [target] = ownersOf(task)
  ring(me, responsibleUser, {
    lng_key: `taskReminder.${target ? recordKinds[target.kind].filterType : 'own'}`,
    type: 'task',
    action: 'deadline',
    kind: target?.kind,
    main_link: target?.id,
    object: targetName(assignee, task),
    task: mission,
    starts: deadline,
    remindTime: remindTime ?? undefined,
  })
}

const companies = (backend: Backend) =>
  backend.tenants.map(tenant => new CompanyMe(backend, tenant, '', { tasks: ['show'] }))
