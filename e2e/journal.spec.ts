/*
 * Checks that what one person does reaches others in the journal, the bell, the reminders and the
 * list of notifications. Records are put straight into the store or changed by a second signed-in
 * person, while the page under test stays open and has to follow without a reload. The contact and
 * rename helpers prepare such changes. Tests that count notifications or tasks empty that store
 * first, because the demo data would spoil the numbers.
 */
import type { Page } from '@playwright/test'
import { Notifications } from 'backend/activity/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Tasks } from 'backend/tasks/kinds'
import { ContactRecord } from 'model/contacts/contacts'
import { clean } from 'model/platform/schema'
import { TaskRecord } from 'model/tasks/tasks'
import { type App, expect, rows, test } from './app'

/**
 * The id is chosen by the caller, so that a test can open /contact/<id> directly. The fields come
 * last in the object and can therefore replace the defaults, even createdAt.
 */
const contact = (app: App, _id: string, contactname: string, fields: object = {}) =>
  app.put(Contacts, clean(ContactRecord, { _id, contactname, createdAt: new Date(), ...fields }))

/**
 * Changes the name as a person would, on the card. The button is looked for in three languages
 * because the people who sign in need not share one. It returns only when the heading shows the
 * new name, compared as plain text, so markup in a name has to appear literally.
 */
async function rename(page: Page, id: string, name: string) {
  await page.goto(`/contact/${id}`)
  await page
    .getByRole('heading', { level: 1 })
    .getByRole('button', { name: /Edit|Изменить|Redaktə/ })
    .click()
  await page.locator('#contact_name_edit').fill(name)
  await page.keyboard.press('Enter')
  await expect(page.getByRole('heading', { level: 1 })).toContainText(name)
}

test('the journal shows at once what colleagues do, with a link, and says it as one says it of her or him', async ({
  app,
}) => {
  contact(app, 'aysel', 'Aysel')
  const page = await app.signIn('demo', { language: 'ru' })
  await page.goto('/journal')
  const newest = page.locator('.activity-stream li').first()
  // The journal has to be on screen before anybody acts; otherwise the lines below could come from
  // the first load instead of arriving live.
  await expect(newest).toBeVisible()

  await rename(await app.signIn('seller'), 'aysel', 'Aysel <b>Quliyeva</b>')
  await expect(newest).toContainText('Sevinc Bayramova изменила контакт Aysel <b>Quliyeva</b>')
  await rename(await app.signIn('manager'), 'aysel', 'Aysel Quliyeva')
  // The verb follows the person: изменила for Sevinc, изменил for Kənan.
  await expect(newest).toContainText('Kənan Rüstəmov изменил контакт Aysel Quliyeva')

  // The filter lists the surname first, unlike the journal lines. With it set, Kənan's newer line
  // drops out and the feminine verb is at the top again.
  await page.locator('#userActions').selectOption({ label: 'Bayramova Sevinc' })
  await expect(newest).toContainText('изменила')
  await newest.getByRole('link', { name: 'Aysel' }).click()
  await page.getByRole('tab', { name: 'История' }).click()
  // Two renames make two lines in the history of this contact.
  await expect(page.locator('.activity-stream li')).toHaveCount(2)
})

test('contacts that are deleted together are one line with their names', async ({ app }) => {
  for (const name of ['Aysel', 'Kamran', 'Leyla']) contact(app, name, name)
  const page = await app.signIn('demo')
  const journal = await app.signIn('manager')
  await journal.goto('/journal')
  await page.goto('/contacts')
  for (const name of ['Aysel', 'Kamran', 'Leyla'])
    await rows(page).filter({ hasText: name }).first().getByRole('checkbox').check()
  await page.getByRole('toolbar').getByRole('button', { name: 'Delete' }).click()
  await page.locator('#deleteItems').click()
  // Which of the three names leads is left open, and so is the order of the other two. \w+ is
  // enough for them, as they consist of ASCII letters.
  await expect(journal.locator('.activity-stream li').first()).toContainText(
    /Aytən Nağıyeva deleted contacts (Aysel|Kamran|Leyla), \w+, \w+/,
  )
})

test('the bell counts what happens to a contact that one follows, and less once it is read in any window', async ({
  app,
}) => {
  app.remove(Notifications, app.find(Notifications))
  // Somebody else is responsible for the contact, so that demo hears of the change by following it
  // and not as the responsible user.
  contact(app, 'aysel', 'Aysel', { responsibleUser: 'demoUserseller' })
  // One person in two windows: the first will act, the second only has to keep up.
  const [first, second] = [await app.signIn('demo'), await app.signIn('demo')]
  await first.goto('/contact/aysel')
  await first.getByRole('button', { name: 'Follow' }).click()
  // The rename may start only after the page shows that following has taken effect, or the change
  // could come too early to be counted.
  await expect(first.getByRole('button', { name: 'Unfollow' })).toBeVisible()
  await rename(await app.signIn('manager'), 'aysel', 'Aysel Quliyeva')
  for (const page of [first, second]) await expect(page.getByRole('button', { name: 'Notifications: 1' })).toBeVisible()

  await first.goto('/notifications')
  await expect(first.getByText('Kənan Rüstəmov edited contact Aysel Quliyeva')).toBeVisible()
  await first.getByRole('button', { name: 'Mark as read' }).click()
  // Only the first window marked the notification as read, yet the number has to fall from 1 to 0
  // in the second too.
  await expect(second.getByRole('button', { name: 'Notifications: 0' })).toBeVisible()
  await first.getByRole('button', { name: 'Delete notification' }).click()
  await expect(first.getByText('You have no notifications')).toBeVisible()
})

test('a task that falls due while the reminders are open stands under "Overdue", red', async ({ app }) => {
  app.remove(Tasks, app.find(Tasks))
  const page = await app.signIn('demo')
  await page.getByRole('button', { name: 'Uncompleted tasks: 0' }).click()
  await page.getByRole('button', { name: 'Overdue' }).click()
  await expect(page.getByRole('button', { name: 'Overdue' })).toHaveAttribute('aria-pressed', 'true')
  // The task is stored after "Overdue" has been chosen and falls due two seconds later, so it has
  // to move into the open list by itself. Ticks every half second stand in for the slower ones of
  // normal running.
  const deadline = new Date(Date.now() + 2_000)
  app.put(Tasks, clean(TaskRecord, { mission: 'Call back', responsibleUser: 'demoUserdemo', deadline }))
  // What the back-end does each minute.
  const ticking = setInterval(() => app.backend.live.tick(), 500)
  const reminder = page.locator('.notifications_li').filter({ hasText: 'Call back' })
  await expect(reminder.locator('.text-danger')).toBeVisible()
  clearInterval(ticking)
})

test('whoever deletes notifications by keyboard goes on with the next one', async ({ app }) => {
  const notification = { userId: 'demoUserdemo', lng_key: 'actions.contact.del', user: 'Kənan', read: false }
  const names = ['Nigar', 'Rauf']
  app.remove(Notifications, app.find(Notifications))
  // The index serves as a distance in days: Nigar gets 9 January and Rauf 8 January (month 0 is
  // January). The distinct dates fix the order, so Rauf is the next one after Nigar.
  for (const [day, object] of names.entries())
    app.put(Notifications, { ...notification, _id: object, object, createdAt: new Date(2026, 0, 9 - day) })
  const page = await app.signIn('demo')
  await page.goto('/notifications')
  const [first, second] = names.map(name => page.getByRole('button', { name: `Delete notification: ${name}` }))
  await first!.press('Enter')
  await expect(first!).toHaveCount(0)
  // When the focused button disappears, a browser does not pass the focus to a neighbour by
  // itself; the page has to do so, or the keyboard user would lose the place.
  await expect(second!).toBeFocused()
})
