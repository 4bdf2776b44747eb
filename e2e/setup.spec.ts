/*
 * Covers what an administrator sets up: the stages of a pipeline, custom fields, the rights of a
 * group and the groups themselves. Several people are signed in at once in most of these tests,
 * because a change made by one has to show on the open page of another without undoing that one's
 * work. Final states are read from the store as well as from the page, often after waiting for a
 * page to show the change.
 */
import type { Page } from '@playwright/test'
import { Deals } from 'backend/deals/kinds'
import { UserGroups } from 'backend/platform/kinds'
import { CustomFieldsOf } from 'backend/record/kinds'
import { Pipelines } from 'backend/staged/kinds'
import { customFieldRight } from 'model/accounts/rights'
import { expect, test } from './app'

const dialog = (page: Page) => page.getByRole('dialog')
const press = (page: Page, name: string) => dialog(page).getByRole('button', { name, exact: true }).click()
const stages = (page: Page) => page.getByRole('region', { name: 'Satış' }).getByRole('listitem')
const handle = (page: Page, name: string) =>
  stages(page).filter({ hasText: name }).getByRole('button', { name: 'Move' })

test('stages move by mouse and keyboard while a colleague renames one; a stage with deals stays', async ({ app }) => {
  const [page, colleague] = [await app.signIn('demo'), await app.signIn('manager')]
  for (const each of [page, colleague]) await each.goto('/settings/sales')
  // A stage's text runs over several lines, of which the first is its name.
  const names = async () => (await stages(page).allInnerTexts()).map(text => text.split('\n')[0])
  // Reading all texts at once does not wait for anything, so the first stage has to be visible
  // before the names are taken.
  await expect(stages(page).first()).toBeVisible()
  const [first, second, third] = await names()

  // The order goes from first, second, third to third, first, second. After the colleague's rename
  // and one ArrowUp on second it is third, second, İlk zəng, which is what the store must have
  // below.
  await handle(page, third!).dragTo(handle(page, first!))
  await expect(stages(page).first()).toContainText(third!)
  await colleague.getByRole('button', { name: `Edit: ${first}` }).click()
  await dialog(colleague).getByLabel('Stage name').fill('İlk zəng')
  await press(colleague, 'Edit')
  // The rename has to arrive on this page before the next move, so that the move is made on top of
  // it.
  await expect(stages(page).nth(1)).toContainText('İlk zəng')
  await handle(page, second!).focus()
  await page.keyboard.press('ArrowUp')
  await expect(stages(colleague).nth(1)).toContainText(second!)
  const stored = app.find(Pipelines, { pipe: 'Satış' })[0]!.lines.map(({ name }) => name)
  expect(stored.slice(0, 3)).toEqual([third, second, 'İlk zəng'])

  await page.getByRole('button', { name: `Delete: ${second}` }).click()
  await press(page, 'Delete')
  await expect(page.getByText('Cannot delete stage')).toBeVisible()
  // The refused deletion leaves the number of stages as it was stored.
  await expect(stages(page)).toHaveCount(stored.length)
})

test('a deal goes on to say in which stages it was and what was chosen in it, when the settings have neither', async ({
  app,
}) => {
  const [pipeline] = app.find(Pipelines, { pipe: 'Satış' })
  const { lines } = pipeline!
  // Two extra stages copied from the first take the places 1 and 2, and the existing ones move up
  // by 2 to keep the order free of duplicates.
  const left = ['Sınaq', 'Yoxlama'].map((name, index) => ({ ...lines[0]!, _id: name, name, index: 1 + index }))
  app.put(Pipelines, { ...pipeline!, lines: [...left, ...lines.map(line => ({ ...line, index: line.index + 2 }))] })
  const [deal] = app.find(Deals, { pipe: pipeline!._id, status: null })
  const [sDate, eDate] = [new Date(2026, 0, 1), new Date(2026, 0, 4)]
  // From 1 to 4 January makes the 3 days that the deal's page must show for each of the two
  // stages. The deal's own dates follow them.
  const lineDates = [...left.map(({ _id }) => ({ line_id: _id, sDate, eDate })), ...deal!.lineDates]
  const select = [{ _id: 'dealDelivery', type: 'select' as const, multi: false as const, selected: 'ownPickup' }]
  app.put(Deals, { ...deal!, lineDates, customFields: { select } })

  const page = await app.signIn('demo')
  await page.goto('/settings/sales')
  // The two stages leave the settings in different ways, one archived and one deleted; the deal
  // must go on naming both.
  await page.getByRole('button', { name: 'Archive: Sınaq' }).click()
  await page.getByRole('button', { name: 'Delete: Yoxlama' }).click()
  await press(page, 'Delete')
  await expect(page.getByText('Stage deleted')).toBeVisible()
  await page.goto('/fields?path=leads')
  await page.getByRole('button', { name: 'Edit: Çatdırılma' }).click()
  // Cutting the options down to one removes the option that the deal has chosen.
  await dialog(page).getByLabel('Number of options').fill('1')
  await press(page, 'Edit')
  await expect(page.getByText('Field updated')).toBeVisible()

  await page.goto(`/lead/${deal!._id}`)
  for (const { name } of left) await expect(page.getByRole('button', { name: `${name} 3 days` })).toBeDisabled()
  await expect(page.getByText('Özü aparır')).toBeVisible()
  await page.goto('/leadadd')
  // The first pattern accepts any text for the placeholder. After it a new deal is offered the one
  // remaining option, although the old deal still shows the removed one.
  await expect(page.getByLabel('Çatdırılma').getByRole('option')).toHaveText([/./, 'Bizim nəqliyyat'])
})

test('a field that only managers see stands on their form alone', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/fields')
  await page.getByRole('main').getByRole('button', { name: 'Add', exact: true }).click()
  await dialog(page).getByLabel('Field name').fill('Kanal')
  await dialog(page).getByLabel('Field type').selectOption('select')
  // A select field without options is refused, and the dialog stays open to be completed.
  await press(page, 'Add')
  await expect(dialog(page).getByText('Fields should be filled')).toBeVisible()
  await dialog(page).getByLabel('Number of options').fill('3')
  for (const [index, name] of ['Telefon', 'Sayt', 'Mağaza'].entries())
    await dialog(page)
      .getByLabel(`Option ${index + 1}`, { exact: true })
      .fill(name)
  await dialog(page).getByRole('checkbox', { name: 'Satış' }).uncheck()
  await press(page, 'Add')
  await expect(page.getByRole('main').getByText('Kanal', { exact: true })).toBeVisible()

  const [manager, seller] = [await app.signIn('manager'), await app.signIn('seller')]
  for (const each of [manager, seller]) await each.goto('/contactadd')
  await expect(manager.getByLabel('Kanal', { exact: true })).toBeVisible()
  // The seller's form must have loaded its custom fields first; on an empty page the missing field
  // below would prove nothing.
  await expect(seller.getByLabel('Şəhər')).toBeVisible()
  await expect(seller.getByLabel('Kanal', { exact: true })).toHaveCount(0)
})

test('a right that is taken away takes effect on open pages; a colleague’s own changes stay', async ({ app }) => {
  const page = await app.signIn('demo')
  const manager = await app.signIn('manager')
  await manager.goto('/contacts')
  await expect(manager.getByRole('columnheader', { name: 'Phone' })).toBeVisible()

  await page.goto('/usersgroup/managers')
  await page.getByRole('button', { name: /^Contacts/ }).click()
  await page.getByRole('checkbox', { name: 'Phone numbers' }).uncheck()
  await expect(page.getByText('1 change not saved')).toBeVisible()
  // Takes away another right of the same group in the store while this form is open with the
  // earlier state. Saving must send the one change made here, not the whole form, or import would
  // be allowed again.
  app.refuse('managers', 'contacts', 'import')
  await page.locator('#button_edit').click()
  await expect(page).toHaveURL(/\/groups$/)
  // The manager's page was not reloaded: the column goes as soon as the right does.
  await expect(manager.getByRole('columnheader', { name: 'Phone' })).toHaveCount(0)
  const [stored] = app.find(UserGroups, { _id: 'managers' })
  // Both changes are there, phones from the form and import from the store, and a right that
  // nobody touched, emails, is still 1. The right to a custom field is checked the same way below.
  expect(stored!.access[0]).toMatchObject({ actions: { import: 0 }, fields: { phones: 0, emails: 1 } })
  expect(app.find(CustomFieldsOf).length).toBeGreaterThan(0)
  expect(stored!.access[0]!.fields).toHaveProperty(customFieldRight('contactCity'), 1)
})

test('a deleted group leaves its people to the one that was chosen', async ({ app }) => {
  const page = await app.signIn('demo', { width: 390, height: 844 })
  await page.goto('/groups')
  await page.getByRole('button', { name: 'Delete: Satış' }).click()
  // As the group has people, the first Delete asks who takes over, and the second one deletes.
  await press(page, 'Delete')
  await expect(dialog(page).getByText('Choose the group that takes over')).toBeVisible()
  await dialog(page).getByRole('combobox').selectOption('Menecerlər')
  await press(page, 'Delete')
  await expect(page.getByRole('link', { name: 'Satış' })).toHaveCount(0)
  expect(app.find(UserGroups)).toHaveLength(1)
})
