/*
 * Runs the task methods, feeds and jobs against a demo backend and checks what is stored and what
 * each person gets to see. The helpers build a task, add it through addTask and read the stored
 * record back, so the rules of writing apply to it. The tests share one database and leave records
 * behind, which is why they look for their own ids or missions and not for totals. The jobs are
 * handed the time as an argument, so that days can pass without waiting.
 */
import { Notifications } from 'backend/activity/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Files } from 'backend/files/kinds'
import { openDemo } from 'backend/testing'
import { clockAt, displayTableDateTime, readDate, startOfDay } from 'model/platform/dates'
import { newId } from 'model/platform/ids'
import type { TaskRecord } from 'model/tasks/tasks'
import { expect, test, vi } from 'vitest'
import { remindOfTasks, repeatTasks } from './jobs'
import { Tasks } from './kinds'

const { backend, callAs, publishTo, personOf } = await openDemo()
const demo = personOf('demo')
const minute = 60_000

/** A contact that only managers see. */
const hidden = demo.transaction(() =>
  demo.insert(Contacts, {
    ...demo.find(Contacts)[0]!,
    _id: 'hiddenContact',
    contactname: 'Nobody Else',
    groupId: 'managers',
    responsibleUser: 'demoUserdemo',
    followers: [],
    author: 'demoUserdemo',
    publicData: false,
  }),
)
/**
 * The usual owner of the tasks below. Its group is 'none', and the seller can edit and finish
 * tasks that belong to it.
 */
const open = demo.find(Contacts, { groupId: 'none' })[0]!

/**
 * The given fields come last and so replace the defaults. Without any, the task is the seller's
 * and starts in an hour.
 */
const task = (fields: object) => ({
  _id: newId(),
  mission: 'Call back',
  contact_id: open._id,
  responsibleUser: 'demoUserseller',
  deadline: new Date(Date.now() + 60 * minute),
  ...fields,
})
/**
 * addTask answers with true and not with the task, so the id is made here first and the record is
 * read back with it. The reader is demo, whoever added the task.
 */
async function add(fields: object, by = 'demo') {
  const sent = task(fields)
  await callAs(by, 'addTask', sent)
  return demo.wants(Tasks, sent._id)
}

test('a task is seen with its record, or by whom it concerns; others only learn that somebody is busy', async () => {
  // Assigned to the manager and tied to the hidden contact, so the seller has neither way to see
  // it. The group 'managers' is not sent: addTask copies it from the contact.
  const { _id, groupId, deadline } = await add({ contact_id: hidden._id, responsibleUser: 'demoUsermanager' })
  // The same hidden contact, but the default assignee is the seller, who therefore sees this task
  // in the calendar.
  const own = await add({ contact_id: hidden._id })
  expect(groupId).toBe('managers')
  const range = [new Date(deadline.valueOf() - minute), new Date(deadline.valueOf() + minute)]
  const seen = publishTo('seller', 'calendar-tasks', ...range, {}) as { calendar_task: TaskRecord[] }
  const ids = seen.calendar_task.map(each => each._id)
  expect([ids.includes(_id), ids.includes(own._id)]).toEqual([false, true])
  // The seller's own task is in this answer, so its owner's name has to be left out there although
  // the task itself is shown.
  expect(JSON.stringify(seen)).not.toContain(hidden.contactname)

  const { busy_time: busy } = publishTo('seller', 'taskResponsibleUser', 'demoUsermanager', ...range, undefined)
  // toEqual allows no further field, so a mission that slipped through would fail here. The length
  // of '01:00' was not sent either; it is filled in when the task is stored.
  expect(busy!.find(time => time._id === _id)).toEqual({ _id, deadline, task_time: '01:00' })
  expect(() => callAs('seller', 'addTask', task({ contact_id: hidden._id }))).toThrow()
})

test('a task stays for those whom its record was for when that was deleted', async () => {
  const closed = { ...hidden, _id: 'closedLater' }
  // The contact is open while the task is added, so the task starts with the group 'none'. It
  // becomes the managers' afterwards, and that later group has to decide once the contact is gone.
  demo.transaction(() => demo.insert(Contacts, { ...closed, groupId: 'none' }))
  // Assigned to demo, so that neither the manager nor the seller sees the task for being its
  // assignee.
  const { _id } = await add({ contact_id: closed._id, responsibleUser: demo.id })
  demo.transaction(() => demo.change(Contacts, closed._id, { groupId: 'managers' }))
  callAs('demo', 'removeContact', closed._id)
  expect(['manager', 'seller'].map(name => !!personOf(name).get(Tasks, _id))).toEqual([true, false])
})

test('an edit keeps what it does not touch, and a task belongs to one record', async () => {
  const { _id, deadline, createdAt } = await add({ recurring: false })
  // editTask drops company_id before it writes, so the new mission is kept and the task stays with
  // its contact.
  await callAs('seller', 'editTask', { mission: 'Other', company_id: 'demoCompany1' }, _id)
  expect(demo.wants(Tasks, _id)).toMatchObject({ mission: 'Other', contact_id: open._id, deadline, createdAt })
  // editTaskMain does let the owner through. The task then takes the group of its new contact,
  // while the author remains whoever added it.
  await callAs('demo', 'editTaskMain', { contact_id: hidden._id }, _id, 'contact')
  expect(demo.wants(Tasks, _id)).toMatchObject({ contact_id: hidden._id, groupId: 'managers', author: 'demoUserdemo' })
})

test('done and undone keep the time of completion', async () => {
  const { _id } = await add({})
  await callAs('seller', 'taskStatusDone', _id)
  expect(demo.wants(Tasks, _id).finishedAt).toBeInstanceOf(Date)
  await callAs('seller', 'taskStatusUnDone', _id)
  // Undoing clears the time, so a task that is open again does not look finished.
  expect(demo.wants(Tasks, _id).finishedAt).toBeUndefined()
})

/**
 * The hour and time zone here are placeholders that must not survive: writing replaces them with
 * the hour of the deadline and its own zone. Hence '11:00' and not '09:00' in the check below.
 */
const rule = (fields: object) => ({ time: '09:00', timezone: 'Europe/London', weekDays: [], ...fields })

test('a task for Fridays that is added on a Wednesday stands on Friday; an edit of its text leaves it there', async () => {
  const wednesday = readDate('23.12.2026 11:00')!
  const friday = '25.12.2026 11:00'
  const { _id, deadline, recurDetails } = await add({
    deadline: wednesday,
    recurring: true,
    recurDetails: rule({ freq: 'week', weekDays: [5] }),
  })
  expect([displayTableDateTime(deadline), recurDetails?.time]).toEqual([friday, '11:00'])
  // Neither the deadline nor the rule is among the changes, so the place of the task is not worked
  // out again.
  await callAs('demo', 'editTask', { description: 'Bring samples' }, _id)
  expect(displayTableDateTime(demo.wants(Tasks, _id).deadline)).toBe(friday)

  // Somebody has moved this one: another hour leaves it on its new day, another rule does not.
  const moved = readDate('26.12.2026 15:00')!
  // A move from the calendar does not consult the rule, so a task for Fridays may stand on this
  // Saturday.
  await callAs('demo', 'changeTaskDeadline', _id, moved)
  const rhythm = { recurring: true, recurDetails: demo.wants(Tasks, _id).recurDetails }
  // The rule is sent back as it was stored. Its hour is rewritten from 11:00 to 16:00, which does
  // not count as another rule, so the task stays on Saturday.
  await callAs('demo', 'editTask', { ...rhythm, deadline: readDate('26.12.2026 16:00') }, _id)
  expect(displayTableDateTime(demo.wants(Tasks, _id).deadline)).toBe('26.12.2026 16:00')
  // Another weekday is another rule: counted from Saturday the 26th at 15:00, the next Monday is
  // the 28th, at the same hour.
  const monday = { ...rhythm.recurDetails, weekDays: [1] }
  await callAs('demo', 'editTask', { recurring: true, recurDetails: monday, deadline: moved }, _id)
  expect(displayTableDateTime(demo.wants(Tasks, _id).deadline)).toBe('28.12.2026 15:00')

  // The rule ends 48 hours before the deadline, so it has no day left to offer and addTask refuses
  // the task.
  const ended = rule({ freq: 'day', ends: new Date(wednesday.valueOf() - 48 * 60 * minute) })
  await expect(add({ deadline: wednesday, recurring: true, recurDetails: ended })).rejects.toThrow()
})

test('each repetition is made once, and after a pause no heap of them; who deletes the last one ends it', async () => {
  const mission = 'Write the report'
  const start = startOfDay(Date.now())
  // Noon, counted in days from today: later(0) is 12 hours after midnight and later(9) is 228
  // hours after it.
  const later = (days: number) => new Date(start.valueOf() + (days * 24 + 12) * 60 * minute)
  await add({ mission, deadline: later(0), recurring: true, recurDetails: rule({ freq: 'day' }) })
  // Whole days since midnight, so noon on day 9 counts as 9. The list follows the order in which
  // the tasks are found.
  const days = () => demo.find(Tasks, { mission }).map(({ deadline }) => clockAt(deadline).diff(clockAt(start), 'day'))

  // One millisecond before the deadline is still too early for the next one.
  await repeatTasks(backend, new Date(later(0).valueOf() - 1))
  expect(days()).toEqual([0])
  await repeatTasks(backend, later(0))
  // The first task now has a follower and the follower is not due yet, so a second run at the same
  // moment adds nothing.
  await repeatTasks(backend, later(0))
  expect(days()).toEqual([0, 1])
  // Eight days were missed. Days 2 to 8 are skipped and a single task is made for day 9, which is
  // itself due at this moment and gets its follower in the next run.
  await repeatTasks(backend, later(9))
  expect(days()).toEqual([0, 1, 9])
  await repeatTasks(backend, later(9))
  expect(days()).toEqual([0, 1, 9, 10])
  // The last one found is day 10. Day 9 has already been followed, so nothing is left that could
  // make another.
  await callAs('demo', 'deleteTask', demo.find(Tasks, { mission }).at(-1)!._id)
  await repeatTasks(backend, later(30))
  expect(days()).toEqual([0, 1, 9])
})

test('the assignee is reminded once of each start, and not of what is done or over', async () => {
  const reminders = () => demo.find(Notifications, { lng_key: 'taskReminder.contact', userId: 'demoUserseller' })
  const { _id, deadline } = await add({ mission: 'Soon', remindTime: 10 })
  // Done and otherwise alike, this one would show up in told() if finished tasks were reminded of.
  await callAs('seller', 'taskStatusDone', (await add({ mission: 'Done', remindTime: 10 }))._id)
  // A moment so many minutes before the first deadline; a negative number lies after it.
  const before = (minutes: number) => new Date(deadline.valueOf() - minutes * minute)
  const told = () => reminders().filter(({ task }) => task === 'Soon' || task === 'Done')

  await remindOfTasks(backend, before(11))
  expect(told()).toEqual([])
  // The reminder is due from 10 minutes ahead. Both 9 and 5 minutes fall within that, and the
  // second run must not tell again.
  await remindOfTasks(backend, before(9))
  await remindOfTasks(backend, before(5))
  expect(told()).toMatchObject([{ task: 'Soon', object: open.contactname, main_link: open._id, starts: deadline }])
  await callAs('demo', 'changeTaskDeadline', _id, new Date(deadline.valueOf() + 60 * minute))
  // The start is now an hour later, so 55 minutes after the old one is 5 minutes before the new
  // one. Another start earns another reminder.
  await remindOfTasks(backend, before(-55))
  expect(told()).toHaveLength(2)
  await add({ mission: 'Done', remindTime: 10, deadline: before(0) })
  // Two hours after the first deadline both tasks have begun, including the moved one, so the
  // count stays at two.
  await remindOfTasks(backend, before(-120))
  expect(told()).toHaveLength(2)
})

test('a file goes with the last repetition that names it', async () => {
  const file = { _id: newId(), collection: 'task_file', name: 'plan.pdf', size: 1, versions: {}, temp: true } as const
  demo.transaction(() =>
    demo.insert(Files, { ...file, company_id: demo.tenantId, user_id: demo.id, createdAt: new Date() }),
  )
  const first = await add({
    deadline: new Date(),
    recurring: true,
    recurDetails: rule({ freq: 'day' }),
    files: [file._id],
  })
  // The follower takes over the file id, so that two tasks name one file.
  await repeatTasks(backend, new Date(first.deadline.valueOf() + 1))
  const [one, other] = demo.lookUp(Tasks, 'files', file._id)
  await callAs('demo', 'deleteTask', one!._id)
  // Deleting a task may take a file along only when no other task names it.
  expect(demo.get(Files, file._id)).toBeDefined()
  await callAs('demo', 'deleteTask', other!._id)
  expect(demo.get(Files, file._id)).toBeUndefined()
})

test('others are served while reminders look through thousands of tasks whose order was forgotten', async () => {
  const table = demo.table(Tasks)
  const [known] = table.find()
  demo.transaction(() => {
    for (let index = 0; index < 5_000; index++) demo.insert(Tasks, { ...known!, _id: `many${index}` })
  })
  for (let time = 0; time < 2; time++) table.forgetOrders()
  let isServed = false
  // This runs only when the event loop gets a turn. Awaiting promises that are already settled
  // would not let it in, so the flag shows whether the job really makes way for others.
  setImmediate(() => {
    isServed = true
  })
  // However quick this machine is.
  let time = 0
  vi.spyOn(performance, 'now').mockImplementation(() => (time += 10))
  // Nothing is due then, which would let others in, too.
  await remindOfTasks(backend, new Date(0))
  vi.restoreAllMocks()
  expect(isServed).toBe(true)
})
