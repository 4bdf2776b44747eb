/*
 * Checks task reminders, the border between people's notifications, the count of missed call-backs
 * and the trimming of old notifications. The demo's own tasks are replaced once by five known ones
 * of the seller. The first test takes rights away from his group and nothing here gives them back,
 * so a later test cannot count on the seller seeing contacts or tasks.
 */
import { demoTenant } from 'backend/demo/people'
import { Tasks } from 'backend/tasks/kinds'
import { openDemo } from 'backend/testing'
import { taskPeriods } from 'model/activity/notifications'
import { clean } from 'model/platform/schema'
import { TaskRecord } from 'model/tasks/tasks'
import { beforeAll, expect, test } from 'vitest'
import { Notifications } from './kinds'
import { forgetOldNotifications, notificationFeeds } from './notifications'

const { backend, personOf, callAs, publishTo, refuse } = await openDemo()
const { store } = backend
const tasks = store.table(Tasks, demoTenant)
const seller = personOf('seller')
/**
 * A second ago has already passed, so such a task is also among the overdue ones.
 */
const justNow = new Date(Date.now() - 1000)
const inDays = (days: number) => new Date(Date.now() + days * 86_400_000)

beforeAll(() => {
  const put = (task: object) =>
    store.database.put(tasks, clean(TaskRecord, { mission: 'Call', responsibleUser: seller.id, ...task }))
  store.database.transaction(() => {
    // The demo's tasks have to go first, or they would turn up in the lists compared below.
    for (const { _id } of tasks.find()) store.database.remove(tasks, _id)
    put({ _id: 'now', deadline: justNow })
    // Forty days are longer than any month, so this task is outside today, this week and this
    // month and shows only among the overdue.
    put({ _id: 'late', deadline: inDays(-40) })
    put({ _id: 'done', deadline: justNow, done: true })
    // Neither passed nor within the month, so it is in none of the four lists.
    put({ _id: 'later', deadline: inDays(40) })
    put({ _id: 'ofContact', deadline: justNow, contact_id: 'someContact' })
  })
})

/**
 * One list of ids for each period, in the order of taskPeriods. The ids are sorted by name, so the
 * order of deadlines is not checked here.
 */
const due = () =>
  taskPeriods.map(period =>
    notificationFeeds
      .notifyTask(seller, period)
      .notify_task.map(({ _id }) => _id)
      .sort(),
  )

test('reminders are the open tasks of a period, as far as the group may see what they hang on', () => {
  expect(due()).toEqual([
    ['now', 'ofContact'],
    ['now', 'ofContact'],
    ['now', 'ofContact'],
    ['late', 'now', 'ofContact'],
  ])
  // Only the task that hangs on a contact disappears; those without an owner need no right but
  // that to tasks.
  refuse('sellers', 'contacts', 'show')
  expect(due()).toEqual([['now'], ['now'], ['now'], ['late', 'now']])
  refuse('sellers', 'tasks', 'show')
  expect(due()).toEqual([[], [], [], []])
})

test("a colleague's notifications cannot be read or deleted", () => {
  const notifications = store.table(Notifications, demoTenant)
  const foreign = { _id: 'foreign', userId: 'demoUserdemo', lng_key: 'x', read: false, createdAt: new Date() }
  store.database.transaction(() => store.database.put(notifications, foreign))
  for (const name of ['readNotifyDiv', 'deleteNotify']) expect(() => callAs('seller', name, 'foreign')).toThrow()
  // This call does not throw, as it works on the seller's own notifications; the foreign one must
  // come through unchanged.
  callAs('seller', 'removeAllNotify')
  expect(notifications.get('foreign')).toEqual(foreign)
})

test.each([
  ['demo', 3],
  ['newcomer', 0],
])('%s hears of %i missed call-backs, as far as the rights go', (username, count) =>
  expect(publishTo(username, 'totalMissedCallbacks').totalMissedCallbacks).toMatchObject([{ count }]),
)

test('each person keeps the newest thousand', () => {
  const notifications = store.table(Notifications, demoTenant)
  const now = Date.now()
  // Each is a millisecond older than the one before, so old0 is the newest and old1000 the first
  // beyond the thousand.
  const told = (index: number) => ({
    _id: `old${index}`,
    userId: 'demoUsernewcomer',
    lng_key: 'x',
    read: false,
    createdAt: new Date(now - index),
  })
  store.database.transaction(() => {
    for (let index = 0; index < 1_003; index++) store.database.put(notifications, told(index))
  })
  // What the demo held besides these 1,003, so that the check below counts the newcomer's alone.
  const others = notifications.size - 1_003
  forgetOldNotifications(backend)
  expect(notifications.size - others).toBe(1_000)
  expect([999, 1_000].map(index => notifications.get(`old${index}`)?._id)).toEqual(['old999', undefined])
})
