/*
 * Browser tests follow tasks through the card of a contact, the list and calendar of `/task`, its
 * dialog and the profile of a user. They prepare or read records through `app`, act in a signed-in
 * page, and compare what is shown with what is stored. `openContact` and `oneTask` set up starting
 * points that several tests share, and `isWithin` tells in which cell of the calendar a task
 * stands. Many dates are derived from the current time, so expectations are computed in the test
 * or kept to the day of the month.
 */
import type { Locator, Page } from '@playwright/test'
import { Contacts } from 'backend/contacts/kinds'
import { Tags } from 'backend/record/kinds'
import { Tasks } from 'backend/tasks/kinds'
import { clockAt, displaySimpleDate, displayTableDateTime, momentOf, readDate, showDate } from 'model/platform/dates'
import { clean } from 'model/platform/schema'
import { TaskRecord } from 'model/tasks/tasks'
import { type App, expect, rows, test, total } from './app'

/**
 * Milliseconds in 24 hours: 24 × 60 × 60 × 1000.
 */
const day = 86_400_000

/**
 * Signs in and opens the card of the first contact whose group is 'none'. The demo data must hold
 * one, otherwise reading its `_id` throws. The returned contact is what was read before the
 * sign-in, not a live view.
 */
async function openContact(app: App) {
  const [contact] = app.find(Contacts, { groupId: 'none' })
  const page = await app.signIn('demo')
  await page.goto(`/contact/${contact!._id}`)
  return { page, contact: contact! }
}

test('a call for tomorrow needs no title, and a tag that was just typed is kept', async ({ app }) => {
  const { page, contact } = await openContact(app)
  const tomorrow = displaySimpleDate(new Date(Date.now() + day))
  await page.getByRole('tab', { name: 'Task', exact: true }).click()
  const form = page.locator('#tab-5')
  await form.getByRole('button', { name: 'Call' }).click()
  await form.getByLabel('Start date').fill(tomorrow)
  // Digits without a colon are enough: 930 is read as 09:30, and as no length is given, the
  // summary ends an hour later.
  await form.getByLabel('Time').fill('930')
  await expect(form.getByRole('complementary')).toContainText('09:30 – 10:30')
  await form.getByLabel('Tags').fill('Expo')
  // Nothing confirms the tag before this press, so the form itself has to take over what is left
  // in the field.
  await form.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(page.getByText('Task added')).toBeVisible()

  await page.getByRole('tab', { name: /^Tasks/ }).click()
  const task = page.locator('#tab-9 article').first()
  await expect(task.getByRole('heading')).toContainText('Call')
  await expect(task).toContainText('Expo')
  // With no title typed, the kind of task that was pressed is stored as its `mission`.
  const [stored] = app.find(Tasks, { contact_id: contact._id, mission: 'Call' })
  expect(displayTableDateTime(stored?.deadline)).toBe(`${tomorrow} 09:30`)
  // The tag is a record of its own and may arrive later than the task, hence the polling. A length
  // of 1 also rules out a duplicate.
  await expect.poll(() => app.find(Tags, { name: 'Expo' }).length).toBe(1)
})

test('two tasks of a card are edited at once: a file belongs to the form that took it, and cancel brings one back', async ({
  app,
}) => {
  const { page, contact } = await openContact(app)
  const [known] = app.find(Tasks)
  // A stored task lends the fields that do not matter here, and the contact is left as the only
  // owner. `age` is in milliseconds: 'one' is made a second younger than 'two', so that their
  // creation times are never equal.
  const task = (_id: string, mission: string, age: number) => ({
    ...known!,
    _id,
    mission,
    contact_id: contact._id,
    company_id: undefined,
    lead_id: undefined,
    project_id: undefined,
    recurring: false,
    images: [],
    files: [],
    createdAt: new Date(Date.now() - age),
  })
  // The card is emptied first, so that the two forms opened below are the only ones, and `nth` can
  // tell them apart.
  app.remove(Tasks, app.find(Tasks, { contact_id: contact._id }))
  app.put(Tasks, task('one', 'First', 1000), task('two', 'Second', 2000))
  await page.getByRole('tab', { name: /^Tasks/ }).click()
  await page.getByRole('button', { name: 'Edit: First' }).click()
  await page.getByRole('button', { name: 'Edit: Second' }).click()
  // A locator is looked up again at each use. The second form is therefore saved first: once it
  // closes, `nth(0)` still means the first one.
  const [first, second] = [page.locator('#tab-9 form').nth(0), page.locator('#tab-9 form').nth(1)]
  await first
    .locator('input[type=file]')
    .setInputFiles({ name: 'plan.txt', mimeType: 'text/plain', buffer: Buffer.from('a') })
  await expect(first.getByText('plan.txt')).toBeVisible()
  await expect(second.getByText('plan.txt')).toHaveCount(0)
  await second.getByLabel('Task name').fill('Second, changed')
  await second.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByRole('heading', { name: 'Second, changed' })).toBeVisible()
  // The file was chosen before the other form was saved, so it must have outlived that save
  // without going along with it.
  await first.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByRole('link', { name: 'plan.txt' })).toBeVisible()
  expect(app.find(Tasks, { _id: 'two' })[0]?.files).toEqual([])

  await page.getByRole('button', { name: 'Edit: First' }).click()
  await first.getByRole('button', { name: /Delete: plan.txt/ }).click()
  // The deletion was only made in the form, so cancelling has to show the stored file again.
  await first.getByRole('button', { name: 'Cancel' }).click()
  await expect(page.getByRole('link', { name: 'plan.txt' })).toBeVisible()
})

/** One open task of the demo person, in the middle of this month. */
function oneTask(app: App) {
  const [known] = app.find(Tasks, { responsibleUser: 'demoUserdemo' })
  // The 12th at 10:00 leaves room in any month for the days 14 and 19, to which a test drags the
  // task.
  const clock = clockAt(Date.now()).startOf('month').date(12).hour(10)
  const task = { ...known!, _id: 'moved', mission: 'Visit the store', deadline: momentOf(clock), task_time: '01:00' }
  // This has to come after the copy was taken from `known`. With all others gone, counts and
  // searches by text meet just this task.
  app.remove(Tasks, app.find(Tasks))
  app.put(Tasks, { ...task, done: false, recurring: false, createdAt: new Date() })
  // The record is read anew at each call, so the result can be polled: it gives '12 10:00' at
  // first, and '14 10:00' after a move by two days.
  return () => showDate(app.find(Tasks, { _id: 'moved' })[0]?.deadline, 'DD HH:mm')
}

test('a card that stays open says next morning that the task of yesterday is overdue', async ({ app }) => {
  const [contact] = app.find(Contacts, { groupId: 'none' })
  app.remove(Tasks, app.find(Tasks, { contact_id: contact!._id }))
  app.put(Tasks, clean(TaskRecord, { mission: 'Call back', contact_id: contact!._id, deadline: new Date() }))
  const page = await app.signIn('demo')
  // The clock has to be replaced before the page is opened, so that the dates and timers of the
  // page run by it.
  await page.clock.install()
  await page.goto(`/contact/${contact!._id}`)
  await page.getByRole('tab', { name: /^Tasks/ }).click()
  const task = page.locator('#tab-9 article')
  await expect(task).toContainText('Due today')
  // The page is not reloaded after the jump of 24 hours, so the open card has to notice the new
  // day by itself.
  await page.clock.fastForward(day)
  await expect(task).toContainText('Overdue')
})

test('a task is dragged to another day and keeps its hour; with the back-end away it goes back', async ({ app }) => {
  const stored = oneTask(app)
  // The same person is signed in twice, so that the second page shows what reaches another window
  // without a reload.
  const [page, other] = [await app.signIn('demo'), await app.signIn('demo')]
  await page.goto('/task')
  await page.locator('#calendar_show').click()
  // The choice is found again elsewhere.
  await other.goto('/task')
  const taskOf = (browser: Page) => browser.locator('#calendar_list').getByText('Visit the store')
  // Matching only the end of the date keeps the test independent of the month: day 14 is found by
  // "-14".
  const cell = (browser: Page, day: number) => browser.locator(`#calendar_list [data-date$="-${day}"]`).last()
  await taskOf(other).waitFor()

  await taskOf(page).dragTo(cell(page, 14))
  await expect.poll(stored).toBe('14 10:00')
  await expect.poll(() => isWithin(taskOf(other), cell(other, 14))).toBe(true)

  await app.stopBackend()
  await taskOf(page).dragTo(cell(page, 19))
  // The move to the 19th cannot be saved now, so the task has to return to the 14th, its last
  // stored day, and not to the 12th where it began.
  await expect.poll(() => isWithin(taskOf(page), cell(page, 14))).toBe(true)
  await app.startBackend(page)
  expect(stored()).toBe('14 10:00')
})

/**
 * Tells whether the top left corner of `inner` lies in the box of `outer`. Left and top edges
 * count and right and bottom ones do not, so a corner on the border of two cells belongs to one: a
 * cell at 100 that is 50 wide takes 100 up to, but not including, 150. An element without a box
 * gives false, which lets a poll go on.
 */
async function isWithin(inner: Locator, outer: Locator): Promise<boolean> {
  const [task, day] = [await inner.boundingBox(), await outer.boundingBox()]
  return (
    !!task && !!day && task.x >= day.x && task.x < day.x + day.width && task.y >= day.y && task.y < day.y + day.height
  )
}

test('a task needs a target; with markup as its name it is shown as typed, and a weekly one stands on its day', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  const [contact] = app.find(Contacts, { groupId: 'none' })
  await page.goto('/task')
  await page.locator('.buttonAddTask button').first().click()
  const form = page.locator('#myModalAdd form')
  await form.getByLabel('Task name').fill('<b>Call</b>')
  // `force` skips the check that the input itself can be clicked, which fails where something is
  // drawn over it.
  await form.getByLabel('Recurring').check({ force: true })
  await form.getByLabel('Every').selectOption('week')
  // In the last hour of a day it stands on the next one.
  const first = clockAt(readDate(await form.locator('#task_date').inputValue())!)
  const [old, next] = [first, first.add(2, 'day')].map(day => day.format('ddd'))
  // The new weekday is ticked before the old one is cleared, so that the choice is at no time
  // empty.
  await form.getByLabel(next!, { exact: true }).check({ force: true })
  await form.getByLabel(old!, { exact: true }).uncheck({ force: true })
  await form.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(form.getByText('No target chosen')).toBeVisible()
  // What was typed is not lost with a key.
  await page.keyboard.press('Escape')
  await page.getByRole('dialog', { name: 'Leave without saving?' }).getByRole('button', { name: 'Cancel' }).click()

  await form.getByLabel('Contact name').fill(contact!.contactname)
  await page.getByRole('option', { name: contact!.contactname }).first().click()
  await form.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(form).toHaveCount(0)
  // Had the name been taken as markup, its tags would not be part of the text, and nothing would
  // be found.
  await expect(rows(page).getByText('<b>Call</b>')).toBeVisible()
  const [stored] = app.find(Tasks, { mission: '<b>Call</b>' })
  // The start date was left alone, but the weekday was moved by two. A start on Monday the 5th
  // with Wednesday ticked is thus stored for the 7th.
  expect(displaySimpleDate(stored?.deadline)).toBe(first.add(2, 'day').format('DD.MM.YYYY'))
})

test('whoever plans a day types it once: the next task is planned like the last one', async ({ app }) => {
  const page = await app.signIn('demo')
  const [contact] = app.find(Contacts, { groupId: 'none' })
  await page.goto('/task')
  await page.locator('.buttonAddTask button').first().click()
  const form = page.locator('#myModalAdd form')
  await form.getByRole('button', { name: 'Meeting' }).click()
  await form.getByLabel('Start date').fill('15.01.2030')
  await form.getByLabel('Time').fill('1000')
  await form.getByLabel('Task name').fill('First')
  await form.getByLabel('Contact name').fill(contact!.contactname)
  await page.getByRole('option', { name: contact!.contactname }).first().click()
  await page.getByRole('button', { name: 'Add and continue' }).click()
  // Only the name is emptied and gets the cursor. Date and time stay, and the kind of task shows
  // as the placeholder.
  await expect(form.getByLabel('Task name')).toHaveValue('')
  await expect(form.getByLabel('Task name')).toBeFocused()
  await expect(form.getByLabel('Start date')).toHaveValue('15.01.2030')
  await expect(form.getByLabel('Time')).toHaveValue('10:00')
  await expect(form.getByLabel('Task name')).toHaveAttribute('placeholder', 'Meeting')
  await form.getByLabel('Recurring').check({ force: true })
  await form.getByLabel('Every').selectOption('month')
  // Choosing a monthly repetition must not replace the day that was carried over.
  await expect(form.getByLabel('Start date')).toHaveValue('15.01.2030')
})

test('"New" opens the form for a task, on the page of tasks too; a reload does not open it again', async ({ app }) => {
  const page = await app.signIn('demo', { width: 390, height: 844 })
  await page.goto('/task')
  await expect(total(page)).toContainText('Tasks')
  await page.getByRole('banner').getByRole('button', { name: 'New' }).click()
  await page.getByRole('menuitem', { name: 'Task' }).click()
  const form = page.locator('#myModalAdd form')
  await expect(form).toBeVisible()
  await page.reload()
  // Without this wait the count of 0 below could pass before the reloaded page has drawn anything.
  await expect(total(page)).toContainText('Tasks')
  await expect(form).toHaveCount(0)
})

test('the heading counts what is open; on a phone a tap opens the form', async ({ app }) => {
  oneTask(app)
  const page = await app.signIn('demo', { width: 390, height: 844 })
  await page.goto('/task')
  // The end of the pattern is anchored, so "Tasks 10" would not pass for 1.
  await expect(total(page)).toHaveText(/Tasks 1$/)
  await page.getByRole('button', { name: 'Finish: Visit the store' }).click()
  await expect(total(page)).toHaveText(/Tasks 0$/)
  // Finishing takes the task out of the count but not out of the list, where it can still be
  // opened.
  await page.getByRole('button', { name: /^Visit the store/ }).click()
  const name = page.locator('#myModalEdit').getByLabel('Task name')
  await expect(name).toHaveValue('Visit the store')

  // In a profile too, where others lead to the record that they belong to.
  const owners = { contact_id: undefined, company_id: undefined, lead_id: undefined, project_id: undefined }
  // With no owner left, the task has no other record to lead to, so pressing it has to open its
  // own form.
  for (const task of app.find(Tasks)) app.put(Tasks, { ...task, ...owners, deadline: new Date() })
  await page.goto('/user/demo')
  await page.getByRole('button', { name: /^Visit the store/ }).click()
  await expect(name).toHaveValue('Visit the store')
})

test('whoever has no tasks is offered the first one, until he searches', async ({ app }) => {
  app.remove(Tasks, app.find(Tasks))
  const page = await app.signIn('demo')
  await page.goto('/task')
  await expect(page.getByText('There are no tasks yet')).toBeVisible()
  // The index counts from 0, so this is the third option. Any choice here counts as a search, and
  // the invitation gives way to the plain answer.
  await page.getByLabel('Assignee').selectOption({ index: 2 })
  await expect(page.getByText('Nothing found')).toBeVisible()
})
