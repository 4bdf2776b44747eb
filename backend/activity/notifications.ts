/*
 * Feeds a person his notifications and task reminders, lets him mark notifications as read or
 * delete them, and trims old ones across all tenants. Changes by id first pass a check of
 * ownership, while lists and changes in bulk start from the person's own notifications. Reminders
 * are worked out from his open tasks when they are asked for, and are not among the stored
 * notifications.
 */
import { answers, feeds } from 'backend/platform/answers'
import type { Backend } from 'backend/platform/backend'
import { Users } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { seenRecord } from 'backend/platform/recordTables'
import { Tasks } from 'backend/tasks/kinds'
import { CallError } from 'live/CallError'
import { hasPassed } from 'live/server/reads'
import { ownersOf } from 'model/activity/notes'
import {
  notificationMethods,
  notificationPublications,
  type TaskPeriod,
  type TaskReminderRow,
} from 'model/activity/notifications'
import { dateRangePresets, type Period } from 'model/platform/dates'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { nameOf, recordKinds } from 'model/record/recordKinds'
import type { TaskRecord } from 'model/tasks/tasks'
import { Notifications } from './kinds'

/** The menu counts what is unread among these; all of them stand on the notifications page. */
const mostInMenu = 500
/** So many are kept for each person. What happened before stands in the journal. */
const mostKept = 1_000

export const notificationAnswers = answers(notificationMethods, {
  // The state is the one before the click, sent as text: 'true' makes the notification unread,
  // anything else makes it read.
  readNotify: (me, id, state) => me.change(Notifications, own(me, id), { read: state !== 'true' }),
  readNotifyDiv: (me, id) => me.change(Notifications, own(me, id), { read: true }),
  deleteNotify: (me, id) => me.remove(Notifications, own(me, id)),
  readAllNotify: me => {
    // Those already read are passed over, so they are not written again.
    for (const { _id, read } of ownNotifications(me)) if (!read) me.change(Notifications, _id, { read: true })
    return true
  },
  removeAllNotify: me => {
    for (const { _id } of ownNotifications(me)) me.remove(Notifications, _id)
    return true
  },
  allNotifyCount: me => ownNotifications(me).length,
})

export const notificationFeeds = feeds(notificationPublications, {
  notifyTask: (me, period) => {
    // Made once for the whole list, so that all tasks are measured against the same start and end.
    const isDue = dueIn(period, me.user.profile.language)
    const tasks = me.lookUp(Tasks, 'responsibleUser', me.id).filter(task => !task.done && isDue(task.deadline))
    return { notify_task: newestFirst(tasks, 'deadline').map(task => reminder(me, task)) }
  },
  thisNavbarNotify: me => ({ notify_navbar: newestOf(me, mostInMenu) }),
  allNotify: (me, limit) => ({ notify: newestOf(me, limit) }),
})

/**
 * The owner's id is left out of the rows, as it is the reader's own in each of them.
 */
const newestOf = (me: Me, limit: number) =>
  newestFirst(ownNotifications(me), 'createdAt')
    .slice(0, limit)
    .map(({ userId: _, ...notification }) => notification)

/** They lie in memory, and nobody deletes them all by hand. */
export function forgetOldNotifications({ store, tenants }: Backend) {
  // One transaction covers the trimming of all tenants.
  store.database.transaction(() => {
    for (const tenant of tenants) {
      const notifications = store.table(Notifications, tenant)
      // Users of all tenants lie in one table under the empty name and are found by their company.
      // Of 1,003 notifications the slice holds the three oldest; of a thousand or fewer it is
      // empty.
      for (const { _id } of store.table(Users, '').lookUp('profile.company', tenant))
        for (const old of newestFirst(notifications.lookUp('userId', _id), 'createdAt').slice(mostKept))
          store.database.remove(notifications, old._id)
    }
  })
}

const ownNotifications = (me: Me) => me.lookUp(Notifications, 'userId', me.id)

/** A colleague's notification is as good as none. */
function own(me: Me, id: string) {
  // A missing notification has no userId, so it ends in the same error as a colleague's.
  if (me.get(Notifications, id)?.userId !== me.id) throw new CallError(TolvanErrorReasons.noObjectFound)
  // The id is handed back so that the check can stand as an argument, and thus runs before the
  // change or removal.
  return id
}

/**
 * Sorts the given array itself and returns it, not a copy.
 */
const newestFirst = <Name extends string, Doc extends Record<Name, Date>>(documents: Doc[], field: Name) =>
  documents.sort((a, b) => b[field].getTime() - a[field].getTime())

/**
 * The period 'last' has no preset, as dueIn answers it before looking here.
 */
const presets = { day: 'today', week: 'thisWeek', month: 'thisMonth' } as const

function dueIn(period: TaskPeriod, language = 'az'): (deadline: Date) => boolean {
  // Everything overdue counts, however long ago; there is no earliest day.
  if (period === 'last') return hasPassed
  // The cast holds only as long as dateRangePresets has an entry for each key named in presets.
  const { start, end } = dateRangePresets(language).find(({ key }) => key === presets[period]) as Period
  hasPassed(end)
  // Both ends belong to the period.
  return deadline => deadline >= start && deadline <= end
}

function reminder(me: Me, task: TaskRecord): TaskReminderRow {
  const { _id, mission, deadline: originalDeadline } = task
  // Only the first owner is named, even if the task should have more.
  const [owner] = ownersOf(task)
  if (!owner) return { _id, mission, originalDeadline }
  const { kind, id } = owner
  // Without a record from seenRecord there is no name to show, and teyinati stays undefined.
  const record = seenRecord(me, kind, id)
  return {
    _id,
    mission,
    originalDeadline,
    teyinat_nov: recordKinds[kind].filterType,
    teyinat_link: id,
    teyinati: record && nameOf(kind, record),
  }
}
