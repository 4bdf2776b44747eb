import { Contacts, Tags, Tasks } from 'backend/platform/kinds'
import { displaySimpleDate, displayTableDateTime } from 'model/platform/dates'
import { type App, expect, test } from './app'

const day = 86_400_000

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
  await form.getByLabel('Time').fill('930')
  await expect(form.getByRole('complementary')).toContainText('09:30 – 10:30')
  await form.getByLabel('Tags').fill('Expo')
  await form.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(page.getByText('Task added')).toBeVisible()

  await page.getByRole('tab', { name: /^Tasks/ }).click()
  const task = page.locator('#tab-9 article').first()
  await expect(task.getByRole('heading')).toContainText('Call')
  await expect(task).toContainText('Expo')
  const [stored] = app.find(Tasks, { contact_id: contact._id, mission: 'Call' })
  expect(displayTableDateTime(stored?.deadline)).toBe(`${tomorrow} 09:30`)
  await expect.poll(() => app.find(Tags, { name: 'Expo' }).length).toBe(1)
})

test('two tasks of a card are edited at once: a file belongs to the form that took it, and cancel brings one back', async ({
  app,
}) => {
  const { page, contact } = await openContact(app)
  const [known] = app.find(Tasks)
  const task = (_id: string, mission: string, age: number) => ({
    ...{ ...known!, _id, mission, contact_id: contact._id, company_id: undefined, lead_id: undefined },
    ...{ project_id: undefined, recurring: false, images: [], files: [], createdAt: new Date(Date.now() - age) },
  })
  app.remove(Tasks, app.find(Tasks, { contact_id: contact._id }))
  app.put(Tasks, task('one', 'First', 1000), task('two', 'Second', 2000))
  await page.getByRole('tab', { name: /^Tasks/ }).click()
  await page.getByRole('button', { name: 'Edit: First' }).click()
  await page.getByRole('button', { name: 'Edit: Second' }).click()
  const [first, second] = [page.locator('#tab-9 form').nth(0), page.locator('#tab-9 form').nth(1)]
  await first
    .locator('input[type=file]')
    .setInputFiles({ name: 'plan.txt', mimeType: 'text/plain', buffer: Buffer.from('a') })
  await expect(first.getByText('plan.txt')).toBeVisible()
  await expect(second.getByText('plan.txt')).toHaveCount(0)
  await second.getByLabel('Task name').fill('Second, changed')
  await second.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByRole('heading', { name: 'Second, changed' })).toBeVisible()
  await first.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByRole('link', { name: 'plan.txt' })).toBeVisible()
  expect(app.find(Tasks, { _id: 'two' })[0]?.files).toEqual([])

  await page.getByRole('button', { name: 'Edit: First' }).click()
  await first.getByRole('button', { name: /Delete: plan.txt/ }).click()
  await first.getByRole('button', { name: 'Cancel' }).click()
  await expect(page.getByRole('link', { name: 'plan.txt' })).toBeVisible()
})
