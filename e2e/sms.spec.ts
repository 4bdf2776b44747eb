/*
 * Puts contacts, SMS and settings straight into the store, then works the SMS screens in a browser
 * and expects the open pages to follow. The tests cover the form on a contact card, the dialog
 * over the contact list, the history of sent texts and the account settings. Expected balances are
 * counted down from 500, so each text sent earlier in a test changes the figures after it. Some
 * steps change the store between two actions of the user, and there the order of the lines is what
 * is being tested.
 */
import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import { SentSms } from 'backend/platform/correspondence'
import { Tenants } from 'backend/platform/kinds'
import { prepareReachable } from 'backend/platform/reachable'
import { ContactRecord } from 'model/contacts/contacts'
import { SmsRecord } from 'model/messaging/messages'
import { clean } from 'model/platform/schema'
import { type App, expect, rows, test } from './app'

/**
 * Each number becomes a phone of type mobile, landlines too, so the type cannot tell the forms
 * which numbers take a text. Without numbers the contact is stored with an empty phone list.
 */
function addContact(app: App, _id: string, contactname: string, ...numbers: string[]) {
  const phones = numbers.map(number => ({ type: 'mobile' as const, number }))
  const contact = clean(ContactRecord, { _id, contactname, createdAt: new Date() })
  // What prepareReachable returns is spread last, so it wins over fields of the same name that
  // clean has given.
  app.put(Contacts, { ...contact, ...prepareReachable({ phones }) })
}

test('a card sends a text to numbers of the record and others, and says of each what became of it', async ({ app }) => {
  addContact(app, 'aysel', 'Aysel Quliyeva', '050 777 01 02', '012 404 77 01')
  const page = await app.signIn('demo')
  await page.goto('/contact/aysel')
  await page.getByRole('tab', { name: 'SMS', exact: true }).first().click()
  const form = page.locator('#smsSendForm')
  await expect(form.getByText('050 777 01 02')).toBeVisible()
  // Both numbers are stored as mobile, yet only the 050 one is offered as a receiver.
  await expect(form.getByText('012 404 77 01')).toBeHidden()
  const text = form.getByRole('textbox', { name: 'Text' })
  await text.pressSequentially('Salam')
  await form.getByLabel('Template').selectOption({ index: 1 })
  await expect(text).not.toHaveValue('Salam')
  // One undo has to bring back the typed text that the template replaced.
  await text.press('Control+z')
  await expect(text).toHaveValue('Salam')
  // With the name filled in, this comes to 24 + 7 × 22 = 178 characters. A single SMS holds 160,
  // so each receiver costs two.
  await text.fill(`Hörmətli !contact.name,${' sifarişiniz yoldadır.'.repeat(7)}`)
  await form.getByLabel('To').fill('103')
  await form.getByLabel('To').press('Enter')
  await expect(form.getByText('To has a wrong format (103)')).toBeVisible()
  // 103 stays in the form as a wrong entry but is not counted: one valid receiver times two parts
  // gives 2.
  await expect(form.getByText('SMS to be sent: 2')).toBeVisible()
  await form.getByRole('button', { name: 'Delete: 103' }).click()
  // Still being typed when it is sent.
  await form.getByLabel('To').fill('012 555 01 23')
  await form.getByRole('button', { name: 'Send' }).click()
  await expect(page.getByText('The SMS are on their way')).toBeVisible()
  // Two receivers at two parts each take 4 from 500. The number that is refused below is counted
  // as well.
  await expect(form.getByText('Balance: 496 SMS')).toBeVisible()
  // The tab counts texts by receiver, not by part: 2 here, although 4 went off the balance.
  await page.getByRole('tab', { name: 'SMS 2' }).click()
  // The text was written with ö, ə, ş and ı and is stored in plain Latin letters, so the history
  // has to be searched for that spelling.
  const sent = page.getByRole('listitem').filter({ hasText: 'Hormetli' })
  await expect(sent.filter({ hasText: '050 777 01 02' })).toContainText('Sent')
  await expect(sent.filter({ hasText: '050 777 01 02' })).toContainText('Hormetli Aysel Quliyeva, sifarisiniz')
  await expect(sent.filter({ hasText: '012 555 01 23' })).toContainText('Wrong number')
})

test('a phone sends to a number that is still being typed, though nobody else is to get the text', async ({ app }) => {
  // No numbers are given, so the form opens without a single receiver and the typed number is the
  // only one.
  addContact(app, 'office', 'Front desk')
  const page = await app.signIn('demo', { width: 390, height: 844 })
  await page.goto('/contact/office')
  // At this width the tabs are reached through the Activity button first.
  await page.getByRole('button', { name: 'Activity' }).click()
  await page.getByRole('tab', { name: 'SMS' }).click()
  await page.getByRole('textbox', { name: 'Text' }).fill('Salam')
  await page.getByLabel('To').fill('0507770102')
  // A tap does not take the focus out of the field.
  await page.getByRole('button', { name: 'Send' }).dispatchEvent('click')
  await expect(page.getByText('The SMS are on their way')).toBeVisible()
})

test('ticked people get a text with their names, then all who are found, while a colleague writes too', async ({
  app,
}) => {
  // The demo contacts go first, because the receiver counts below hold only for the people added
  // here.
  app.remove(Contacts, app.find(Contacts))
  addContact(app, 'aysel', 'Aysel Quliyeva', '050 777 01 02')
  addContact(app, 'emin', 'Emin Zeynalov', '+994 55 777 01 03')
  addContact(app, 'office', 'Front desk', '012 404 77 01')
  const page = await app.signIn('demo')
  const colleague = await app.signIn('manager')
  await page.goto('/contacts')
  for (const name of ['Aysel', 'Emin'])
    await page.getByRole('row').filter({ hasText: name }).getByRole('checkbox').check()
  await page.getByRole('toolbar').getByRole('button', { name: 'SMS' }).click()
  const dialog = page.getByRole('dialog')
  const text = dialog.getByRole('textbox', { name: 'Text' })
  await text.fill('Salam, ')
  await dialog.getByRole('button', { name: '!contact.name' }).click()
  await expect(dialog.getByText('SMS to be sent: 2')).toBeVisible()
  // They move to the next page, and nobody else comes in their place.
  for (let index = 0; index < 25; index++) addContact(app, `new${index}`, `New ${index}`, `012 404 78 ${10 + index}`)
  await expect(rows(page).filter({ hasText: 'Aysel' })).toHaveCount(0)
  // The ticked people are no longer on the visible page, and that must not turn the message into
  // one for everybody.
  await expect(dialog.getByLabel('Send to all found')).not.toBeChecked()

  await colleague.goto('/contact/aysel')
  await colleague.getByRole('tab', { name: 'SMS', exact: true }).first().click()
  await colleague.getByRole('textbox', { name: 'Text' }).fill('Salam')
  await colleague.getByRole('button', { name: 'Send' }).click()
  // The colleague's text takes 500 to 499, and the dialog that is already open has to show it
  // without a reload.
  await expect(dialog.getByText('Balance: 499 SMS')).toBeVisible()
  await dialog.getByRole('button', { name: 'Send' }).click()
  await expect(dialog).toBeHidden()
  await expect(page.getByRole('toolbar')).toBeHidden()
  // Two texts, one for each ticked person, take 499 to 497.
  await expect(colleague.getByText('Balance: 497 SMS')).toBeVisible()

  // Nobody is ticked after sending and the toolbar is gone, so this button writes to all who are
  // found.
  await page.getByRole('button', { name: 'SMS' }).click()
  // Of the 28 contacts found only Aysel and Emin have a number that takes a text. No text is
  // written yet, hence 0 SMS.
  await expect(dialog.getByText('Receivers: 2, SMS: 0')).toBeVisible()
  await text.fill('Yeni il mübarək!')
  // A third receiver turns up after the dialog has shown two. The first press must only show the
  // new count, and the second one sends.
  addContact(app, 'leyla', 'Leyla Abbasova', '050 777 01 04')
  await dialog.getByRole('button', { name: 'Send' }).click()
  await expect(dialog.getByText('Receivers: 3, SMS: 3')).toBeVisible()
  await dialog.getByRole('button', { name: 'Send' }).click()
  // Three more texts take 497 to 494. Had the first press sent as well, the balance would fall
  // further.
  await expect(colleague.getByText('Balance: 494 SMS')).toBeVisible()
  // Aysel's card counts three: the colleague's text, the one to the ticked and the one to all.
  await colleague.getByRole('tab', { name: 'SMS 3' }).click()
  await expect(colleague.getByRole('listitem').filter({ hasText: 'Salam, Aysel Quliyeva' })).toContainText('Sent')
  await expect(colleague.getByRole('listitem').filter({ hasText: 'Yeni il mubarek!' })).toContainText('Sent')
})

test('each SMS is for those who are ticked now, whoever the last one was for; its text waits', async ({ app }) => {
  app.remove(Contacts, app.find(Contacts))
  addContact(app, 'aysel', 'Aysel Quliyeva', '050 777 01 02')
  addContact(app, 'emin', 'Emin Zeynalov', '055 777 01 03')
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  const box = (name: string) => page.getByRole('row').filter({ hasText: name }).getByRole('checkbox')
  const dialog = page.getByRole('dialog')
  const toAll = dialog.getByLabel('Send to all found')
  await box('Aysel').check()
  await page.getByRole('toolbar').getByRole('button', { name: 'SMS' }).click()
  await dialog.getByRole('button', { name: 'Delete: 050 777 01 02' }).click()
  // The comma ends the number, so it is entered as a receiver and not left as unfinished typing.
  await dialog.getByLabel('To', { exact: true }).fill('051 777 01 04,')
  await dialog.getByRole('textbox', { name: 'Text' }).fill('Salam')
  await toAll.check()
  // Closing without sending leaves behind a removed receiver, an added one, a text and a ticked
  // box. Of these only the text may come back.
  await page.keyboard.press('Escape')

  await box('Emin').check()
  await page.getByRole('toolbar').getByRole('button', { name: 'SMS' }).click()
  await expect(dialog.getByRole('textbox', { name: 'Text' })).toHaveValue('Salam')
  // Aysel's number is back although it was deleted before, Emin's has joined it, and the 051
  // number is gone: two in all.
  await expect(dialog.getByRole('button', { name: /^Delete: / })).toHaveCount(2)
  await expect(toAll).not.toBeChecked()
  await page.keyboard.press('Escape')

  // Those who are ticked leave the list just before somebody presses.
  app.remove(Contacts, app.find(Contacts))
  await expect(rows(page)).toHaveCount(0)
  addContact(app, 'leyla', 'Leyla Abbasova', '050 777 01 05')
  // Leyla is now the only contact found. If the missing ticks switched the box on, a press meant
  // for the other two would reach her.
  await page.getByRole('button', { name: 'SMS' }).click()
  await expect(toAll).not.toBeChecked()
  await page.keyboard.press('Escape')
  // Leaving the list and coming back must neither switch the box on nor lose the waiting text.
  await page.getByRole('link', { name: 'Companies', exact: true }).click()
  await page.getByRole('link', { name: 'Contacts', exact: true }).click()
  await page.getByRole('button', { name: 'SMS' }).click()
  await expect(dialog.getByRole('textbox', { name: 'Text' })).toHaveValue('Salam')
  await expect(toAll).not.toBeChecked()
})

test('the history finds an SMS by number, text and state, and shows a long one whole', async ({ app }) => {
  // The contact has the number with +994 and the SMS below have it as 050…, so the history must
  // match the two forms to show the name.
  addContact(app, 'aysel', 'Aysel Quliyeva', '+994 50 777 01 02')
  const sms = (_id: string, number: string, text: string, success: boolean) =>
    clean(SmsRecord, { _id, number, text, userId: 'demoUsermanager', result: { success, content: 'wrong number' } })
  const text = 'Sifarisiniz sabah saat 11:00-da catdirilacaq'
  const { database } = app.backend.store
  const history = app.backend.store.entries(SentSms, demoTenant)
  // Both SMS go in within one transaction, so no reader finds the first without the second.
  database.transaction(() => {
    for (const each of [sms('one', '0507770102', text, true), sms('two', '0507770102', 'Salam', false)])
      database.put(history, each)
  })
  const page = await app.signIn('demo')
  await page.goto('/sms')
  const found = page.locator('tbody tr')
  await page.getByRole('button', { name: 'Search' }).click()
  const panel = page.getByRole('dialog')
  // Part of a number, with a space in it, has to find 0507770102. Both SMS share that number, so
  // text and state are what leave the second one out.
  await panel.getByLabel('Number').fill('50 777')
  await panel.getByLabel('Message').fill('sabah')
  await panel.getByLabel('Status').selectOption('Sent')
  await panel.getByRole('button', { name: 'Search' }).click()
  await expect(found).toHaveCount(1)
  await expect(found).toContainText('Aysel Quliyeva')
  // The SMS itself holds only the id of its sender; the row shows the name.
  await expect(found).toContainText('Kənan Rüstəmov')
  await found.getByRole('button', { name: 'more' }).click()
  await expect(page.getByRole('dialog').getByText(text)).toBeVisible()
})

test('the account takes another password only when it is typed, and what was paid outlives it', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/smssettings')
  await expect(page.getByText('This is a simulated SMS gateway')).toBeVisible()
  await page.getByRole('button', { name: 'Edit' }).click()
  await page.getByLabel('User name').fill('xezer')
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Password is required')).toBeVisible()
  // The spaces belong to the password and must be stored as typed.
  await page.getByLabel('Password').fill(' secret ')
  await page.getByRole('button', { name: 'Save' }).click()
  // The disabled field shows that saving is over. The check of the store below does not retry, so
  // it has to wait for this.
  await expect(page.getByLabel('User name')).toBeDisabled()
  // Reads the store anew at each call, so the same function serves before and after the deletion.
  const settings = () => app.find(Tenants, { _id: demoTenant })[0]!.smsSettings
  expect(settings()).toEqual({ provider: 'SMS1', login: 'xezer', pass: ' secret ', balance: 500 })
  await page.getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await expect(page.getByLabel('User name')).toHaveValue('')
  // Deleting takes away provider, login and password but leaves the balance of 500.
  expect(settings()).toEqual({ balance: 500 })
})
