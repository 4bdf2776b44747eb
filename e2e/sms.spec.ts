import { Contacts } from 'backend/platform/kinds'
import { prepareReachable } from 'backend/platform/reachable'
import { ContactRecord } from 'model/contacts/contacts'
import { clean } from 'model/platform/schema'
import { type App, expect, test } from './app'

function addContact(app: App, _id: string, contactname: string, ...numbers: string[]) {
  const phones = numbers.map(number => ({ type: 'mobile' as const, number }))
  const contact = clean(ContactRecord, { _id, contactname, createdAt: new Date() })
  app.put(Contacts, { ...contact, ...prepareReachable({ phones }) })
}

test('a card sends a text to numbers of the record and others, and says of each what became of it', async ({ app }) => {
  addContact(app, 'aysel', 'Aysel Quliyeva', '050 777 01 02', '012 404 77 01')
  const page = await app.signIn('demo')
  await page.goto('/contact/aysel')
  await page.getByRole('tab', { name: 'SMS', exact: true }).first().click()
  const form = page.locator('#smsSendForm')
  await expect(form.getByText('050 777 01 02')).toBeVisible()
  await expect(form.getByText('012 404 77 01')).toBeHidden()
  await form.getByRole('textbox', { name: 'Text' }).fill(`Hörmətli !contact.name,${' sifarişiniz yoldadır.'.repeat(7)}`)
  // Still being typed when it is sent.
  await form.getByLabel('To').fill('012 555 01 23')
  await form.getByRole('button', { name: 'Send' }).click()
  await expect(page.getByText('The SMS are on their way')).toBeVisible()
  await expect(form.getByText('Balance: 496 SMS')).toBeVisible()
  await page.getByRole('tab', { name: 'SMS 2' }).click()
  const sent = page.getByRole('listitem').filter({ hasText: 'Hormetli' })
  await expect(sent.filter({ hasText: '050 777 01 02' })).toContainText('Sent')
  await expect(sent.filter({ hasText: '050 777 01 02' })).toContainText('Hormetli Aysel Quliyeva, sifarisiniz')
  await expect(sent.filter({ hasText: '012 555 01 23' })).toContainText('Wrong number')
})
