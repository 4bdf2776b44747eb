/*
 * Walks through the integration and key dialogs in a browser as the demo user. Each test opens its
 * own page from the app fixture and works by visible labels; the first also reads the contact
 * store directly, to see what the copying left behind. The tests follow values that must outlive a
 * step or vanish with it: a chosen user, a token, a generated key.
 */
import { Contacts } from 'backend/platform/kinds'
import { expect, test } from './app'

test('contacts of an outside account are copied, and later once more', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/integrations')
  await page.getByRole('button', { name: 'Set up: Google Contacts' }).click()
  const dialog = page.getByRole('dialog')
  // The wait for the popup begins before the click, since a window that opens at once would
  // otherwise be missed. Returning the pending wait from an async function means that awaiting
  // ask() gives the opened page itself.
  const ask = async () => {
    const opened = page.waitForEvent('popup')
    await dialog.getByRole('button', { name: 'Allow access' }).click()
    return opened
  }
  // The first window is closed without an answer. The dialog has to report that and still let
  // access be asked for again.
  await (await ask()).close()
  await expect(page.getByText('The window was closed before access was allowed')).toBeVisible()
  const other = await ask()
  await other.getByRole('link', { name: 'Allow' }).click()
  await expect(dialog.getByLabel('Account')).toHaveValue('demo@tolvan.example')

  await dialog.getByLabel('Responsible user').selectOption({ label: 'Murad Orucov' })
  await dialog.getByRole('button', { name: 'Copy contacts' }).click()
  await expect(dialog.getByRole('row').nth(1)).toContainText('12120')
  // toMatchObject compares the length of arrays too, so a contact copied twice would fail here
  // just like one without the chosen user.
  expect(app.find(Contacts, { contactname: 'Nərgiz Hüseynli' })).toMatchObject([{ responsibleUser: 'demoUsermurad' }])
  await dialog.getByRole('button', { name: 'Copy contacts' }).click()
  await expect(page.getByText('There is nothing new in the account')).toBeVisible()
  await expect(dialog.getByLabel('Responsible user')).toHaveValue('demoUsermurad')
})

test('a key that is shown once stands nowhere afterwards', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/apiSettings')
  await page.getByRole('button', { name: 'Add', exact: true }).first().click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Name').fill('Warehouse')
  await dialog.getByLabel('Name').press('Enter')
  const token = await dialog.getByLabel('Token').inputValue()
  await dialog.getByRole('button', { name: 'Close' }).last().click()
  await expect(dialog).toHaveCount(0)
  // The new entry is awaited first: a check that text is absent would pass at once on a list that
  // has not been drawn yet.
  await expect(page.getByRole('listitem').filter({ hasText: 'Warehouse' })).toBeVisible()
  await expect(page.locator('body')).not.toContainText(token)
})

test('the secrets of the payment gateway stay until they are read', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/integrations')
  await page.getByRole('button', { name: 'Set up: PulPal' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: 'Delete' }).click()
  // Stored settings go first, so that the next save meets an empty Merchant ID and is refused.
  await page.locator('#deletePulpalSettings').click()
  const url = await dialog.locator('#pulpalDelivery').inputValue()
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog.getByText('Merchant ID is required')).toBeVisible()
  await dialog.locator('#generateKey').click()
  await dialog.locator('#generateSalt').click()
  await dialog.getByLabel('Merchant ID').fill('17')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog.locator('#okMessage')).toBeVisible()
  await page.keyboard.press('Escape')
  // Escape with the dialog open brings up a question; Cancel keeps the dialog, with the address
  // read before and the generated key still in it.
  await page.getByRole('button', { name: 'Cancel' }).click()
  await expect(dialog.locator('#pulpalDelivery')).toHaveValue(url)
  await expect(dialog.locator('#pulpalKey')).toHaveValue(/^\w{20}$/)
  await dialog.locator('#okMessage').click()
  await expect(dialog.getByLabel('Merchant ID')).toHaveValue('17')
})
