/*
 * Exercises the lists kept under settings: sources, tags, categories, taxes, product options and
 * merchants. The tests add, rename and delete entries through dialogs, then look both at the list
 * on the page and at the store. Several concern what happens around a change: contacts that used a
 * deleted entry, a colleague's open form, a lost connection or an answer that comes late. The
 * helpers press and add do not wait for a result, so a test has to check for the entry or the
 * message next.
 */
import type { Page } from '@playwright/test'
import { Contacts } from 'backend/contacts/kinds'
import { Merchants } from 'backend/finance/kinds'
import { ContactSources, ProductOptions, Tags, Taxes } from 'backend/record/kinds'
import { ContactRecord } from 'model/contacts/contacts'
import { MerchantRecord } from 'model/finance/finance'
import { clean } from 'model/platform/schema'
import { delayingAnswers, expect, test, total } from './app'

const dialog = (page: Page) => page.getByRole('dialog')
/**
 * List items without a button are not counted as entries.
 */
const entries = (page: Page) =>
  page
    .getByRole('main')
    .getByRole('listitem')
    .filter({ has: page.getByRole('button') })
/**
 * Text is matched as a part and in any case of letters, so a name also finds longer ones that
 * contain it.
 */
const entry = (page: Page, name: string) => entries(page).filter({ hasText: name })
/** By keyboard: two clicks in a row would be a double click. */
const press = (page: Page, name: string) => dialog(page).getByRole('button', { name, exact: true }).press('Enter')

async function add(page: Page, name: string) {
  await page.getByRole('main').getByRole('button', { name: 'Add', exact: true }).first().click()
  await dialog(page).getByRole('textbox').first().fill(name)
  await press(page, 'Add')
}

test('a source is added without its blanks; what a deleted one had goes to another, hidden contacts too', async ({
  app,
}) => {
  // This contact belongs to the group sellers, and the person signed in is the manager. It is
  // counted in the store, where visibility plays no part.
  const hidden = { _id: 'hidden', contactname: 'Ann', contactSource: 'instagram', groupId: 'sellers' }
  app.put(Contacts, clean(ContactRecord, hidden))
  const page = await app.signIn('manager')
  await page.goto('/contactsources')
  await add(page, '  Radio  ')
  await expect(entry(page, 'Radio')).toBeVisible()
  // Looked up by the exact value, so an entry stored with its blanks would not be found.
  expect(app.find(ContactSources, { value: 'Radio' })).toHaveLength(1)

  // Contacts of both sources are counted beforehand: once Instagram's have moved to the website
  // source, that one alone must have as many as the two had together.
  const before = app.find(Contacts, ({ contactSource }) => ['instagram', 'website'].includes(contactSource)).length
  await entry(page, 'Instagram').hover()
  await page.getByRole('button', { name: 'Delete: Instagram' }).click()
  // The first Delete does not delete, since contacts use the source; it asks for a replacement.
  // The second, after the choice, carries it out.
  await press(page, 'Delete')
  await expect(dialog(page).getByText('Choose the source that takes its place')).toBeVisible()
  await expect(dialog(page).getByRole('option', { name: 'Instagram' })).toHaveCount(0)
  await dialog(page).getByRole('combobox').selectOption('Sayt')
  await press(page, 'Delete')
  await expect(entry(page, 'Instagram')).toHaveCount(0)
  expect(app.find(Contacts, { contactSource: 'website' })).toHaveLength(before)
})

test('a deleted tag leaves the card that somebody edits, and stays away; a category in use is kept', async ({
  app,
}) => {
  const tagged = { _id: 'tagged', contactname: 'Ann', contactCategory: 'regularBuyer', tagIds: ['season', 'vip'] }
  app.put(Contacts, clean(ContactRecord, tagged))
  // Two people are signed in at once: the manager has the card open for editing before the other
  // deletes one of its tags.
  const [page, colleague] = [await app.signIn('demo'), await app.signIn('manager')]
  await colleague.goto('/contact/tagged')
  await colleague.locator('#profile_other_edit').click()
  const form = colleague.locator('form').filter({ has: colleague.getByLabel('Tags') })
  await expect(form.getByText('Mövsümi')).toBeVisible()

  await page.goto('/tag')
  await page.getByRole('button', { name: 'Delete: Mövsümi' }).click()
  await press(page, 'Delete')
  // The tag that stays is checked first, which shows that the form is still open and filled when
  // the other is found missing.
  await expect(form.getByText('VIP')).toBeVisible()
  await expect(form.getByText('Mövsümi')).toHaveCount(0)
  await form.getByLabel('Tags').fill('Expo')
  await form.getByRole('button', { name: 'Save' }).click()
  await expect(colleague.getByText('Expo')).toBeVisible()
  // One check for two things: Expo, typed but new, was created by the save, and the deleted tag
  // was not brought back by it. Either going wrong gives 0 or 2.
  await expect.poll(() => app.find(Tags, ({ name }) => ['Mövsümi', 'Expo'].includes(name))).toHaveLength(1)
  expect(app.find(Contacts, { _id: 'tagged' })[0]?.tagIds).not.toContain('season')

  await page.goto('/categories')
  await page.getByRole('button', { name: 'Delete: Daimi alıcı' }).click()
  await press(page, 'Delete')
  await expect(page.getByText('at least one contact exists in this category')).toBeVisible()
  await expect(entry(page, 'Daimi alıcı')).toBeVisible()
})

test('a tax may have a comma; what cannot be saved says why under its field, and nothing typed is lost', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await page.goto('/settings/sales?path=taxTypes')
  // Three blanks count as no name, so both fields complain.
  await add(page, '   ')
  await expect(dialog(page).getByText('Tax name is required')).toBeVisible()
  await expect(dialog(page).getByText('Tax rate is required')).toBeVisible()
  const [name, rate] = [dialog(page).getByLabel('Tax name'), dialog(page).getByLabel('Tax rate')]
  await name.fill('ədv')
  await rate.fill('18')
  await press(page, 'Add')
  await expect(dialog(page).getByText('This name already exists')).toBeVisible()

  await name.fill('<b>Aqrar</b>')
  // A number followed by a word is refused, while 7,5 is taken and stored as 7.5. The name's angle
  // brackets are to appear in the list as plain text.
  await rate.fill('7,5 faiz')
  await press(page, 'Add')
  await expect(rate).toHaveAttribute('aria-invalid', 'true')
  await rate.fill('7,5')
  // The backend is stopped before Add, so the request cannot succeed. The form keeps its text, and
  // after the restart the entry appears without another press; the length of 1 below shows that it
  // was stored once.
  await app.stopBackend()
  await press(page, 'Add')
  await expect(page.getByText('The connection was lost').first()).toBeVisible()
  await expect(name).toHaveValue('<b>Aqrar</b>')
  await app.startBackend(page)
  await expect(entry(page, '<b>Aqrar</b>')).toContainText('7.5 %')
  expect(app.find(Taxes, { percent: 7.5 })).toHaveLength(1)

  await page.goto('/tag')
  // Both sides of the limit: 51 characters are refused, 50 are accepted.
  await add(page, 'x'.repeat(51))
  await expect(dialog(page).getByText('At most 50 characters')).toBeVisible()
  await dialog(page).getByRole('textbox').fill('x'.repeat(50))
  await press(page, 'Add')
  await expect(entry(page, 'x'.repeat(50))).toBeVisible()
  // The existing tag is written VIP, so names are compared regardless of case.
  await add(page, 'vip')
  await expect(dialog(page).getByText('This tag already exists')).toBeVisible()
  await page.keyboard.press('Escape')

  await entry(page, 'VIP').hover()
  await page.getByRole('button', { name: 'Edit: VIP' }).click()
  await dialog(page).getByRole('textbox').fill('Regular')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog', { name: 'Leave without saving?' })).toBeVisible()
})

test('an answer that comes late does not close what somebody has opened since', async ({ app }) => {
  const page = await app.signIn('demo')
  const delayAnswers = await delayingAnswers(page)
  await page.goto('/tag')
  for (const name of ['Köhnə', 'Yeni']) {
    await add(page, name)
    await expect(entry(page, name)).toBeVisible()
    await expect(dialog(page)).toHaveCount(0)
  }
  // From here the answers are held back. The deletion is sent, its dialog is cancelled and another
  // entry's dialog is opened and typed in, all before the deletion is answered.
  delayAnswers(true)
  await page.getByRole('button', { name: 'Delete: Köhnə' }).press('Enter')
  await press(page, 'Delete')
  await press(page, 'Cancel')
  await page.getByRole('button', { name: 'Edit: Yeni' }).press('Enter')
  await dialog(page).getByRole('textbox').fill('Ən yeni')
  delayAnswers(false)
  // The entry vanishing shows that the late answer has arrived. The press that follows succeeds if
  // the dialog for the other tag is still open with its text.
  await expect(entry(page, 'Köhnə')).toHaveCount(0)
  await press(page, 'Edit')
  await expect(entry(page, 'Ən yeni')).toBeVisible()
})

test('an option has its name and its values in the default language', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/settings/sales?path=productOptions')
  await page.getByRole('main').getByRole('button', { name: 'Add', exact: true }).first().click()
  await dialog(page).getByRole('button', { name: 'EN', exact: true }).click()
  await page.locator('#productOptionNameEN').fill('Taste')
  await dialog(page).getByRole('button', { name: 'Add one more' }).click()
  await page.locator('.productValueEN').first().fill('Sweet')
  await press(page, 'Add')
  // The first value is filled and the added second one is not, so exactly one message is expected.
  await expect(dialog(page).getByText('Enter the value in the default language')).toHaveCount(1)
  await page.locator('.productValueEN').last().fill('Sour')
  await press(page, 'Add')
  await expect(entry(page, 'Taste')).toContainText('Sweet, Sour')
  expect(app.find(ProductOptions, { defaultLanguage: 'en' })).toHaveLength(1)
})

test('on a phone a list is found again after a reload and with Back; merchants have pages', async ({ app }) => {
  const merchants = Array.from({ length: 30 }, (_, index) => clean(MerchantRecord, { name: `Shop ${index}` }))
  app.put(Merchants, ...merchants)
  const page = await app.signIn('demo', { width: 390, height: 844 })
  await page.goto('/categories')
  const lists = page.getByRole('main').getByRole('combobox')
  await lists.selectOption('Products')
  await expect(entry(page, 'Şirniyyat')).toBeVisible()
  // The chosen list has to survive the reload, and choosing it must have made a step in the
  // history, because Back leads to the list shown before.
  await page.reload()
  await expect(entry(page, 'Şirniyyat')).toBeVisible()
  await page.goBack()
  await expect(entry(page, 'Daimi alıcı')).toBeVisible()

  await page.goto('/settings/expenseSettings?path=unknown')
  // A path that is not known still leads to a list, here the merchants. With 30 added there are
  // more than fit, so 20 are shown and the rest are on further pages.
  await expect(entries(page)).toHaveCount(20)
  await page.getByRole('button', { name: '2', exact: true }).click()
  await expect(page.getByRole('button', { name: '2', exact: true })).toHaveAttribute('aria-current', 'page')
  await add(page, 'Bazar')
  // Page 2 was open when the merchant was added, yet it is seen at the top of the list.
  await expect(entries(page).first()).toContainText('Bazar')
  await expect(total(page)).toContainText(String(app.find(Merchants).length))
})
