/*
 * Checks the WhatsApp chats from both ends. What a customer writes is stored directly through
 * `keepMessage`, while staff read and answer in the browser; pages that are already open must pick
 * up either without a reload. The two numbers at the top tie it together: a message carries the
 * customer's `phone` and the `channel` it was written to, and the contact from `addAysel` has that
 * same phone, so that its name can stand for the number.
 */
import type { Page } from '@playwright/test'
import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import { keepMessage } from 'backend/messaging/whatsapp/chats'
import { Tenants } from 'backend/platform/kinds'
import { CompanyMe } from 'backend/platform/me'
import { prepareReachable } from 'backend/platform/reachable'
import { ContactRecord } from 'model/contacts/contacts'
import { clean } from 'model/platform/schema'
import { type App, delayingAnswers, expect, test } from './app'

/**
 * The same number as 050 777 01 02 of the contact below: the leading 0 gives way to 994.
 */
const phone = '994507770102'
/** It belongs to demo and seller. */
const channel = '994501400200'

function addAysel(app: App) {
  const phones = [{ type: 'mobile' as const, number: '050 777 01 02' }]
  const contact = clean(ContactRecord, { _id: 'aysel', contactname: 'Aysel Quliyeva', createdAt: new Date() })
  // What `prepareReachable` makes of the phones is stored along with the contact; put without it,
  // the contact would have no number to be recognised by.
  app.put(Contacts, { ...contact, ...prepareReachable({ phones }) })
}

/**
 * The default time is taken anew at each call, so messages written without one follow each other
 * in the order of the calls.
 */
function customerWrites(app: App, text: string, createdAt = new Date()) {
  const me = new CompanyMe(app.backend, demoTenant)
  me.transaction(() => keepMessage(me, { phone, channel, text, status: 99, createdAt }))
}

const chat = (page: Page) => page.getByRole('navigation', { name: 'WhatsApp messages' }).getByRole('link').first()
const field = (page: Page) => page.getByRole('textbox', { name: 'Type a message' })

test('a new message has a sign for everybody until one reads it; the answer leaves over the number that was written to', async ({
  app,
}) => {
  addAysel(app)
  const page = await app.signIn('demo')
  const colleague = await app.signIn('seller')
  // Both lists are open before the customer writes, so the message has to appear in them unasked.
  for (const each of [page, colleague]) await each.goto('/wazzupMessages')
  customerWrites(app, 'Salam! Qara çay qalıb?')
  // The 1 is the count of unread messages, which runs into the name in the text of the link. The
  // seller below sees the number in place of the name, again with a 1 behind it.
  await expect(chat(page)).toContainText('Aysel Quliyeva1')
  await expect(chat(colleague)).toContainText('+994 50 777 01 021')
  await chat(colleague).click()
  // Reading is shared: the seller has opened the chat, and the sign goes from the other person's
  // list too.
  await expect(chat(page)).not.toContainText('Quliyeva1')

  await chat(page).click()
  const log = page.getByRole('log')
  await expect(log).toContainText('Qara çay qalıb?')
  await expect(page.getByRole('combobox', { name: 'Channel' })).toHaveValue(channel)
  await field(page).fill('Bəli, var.')
  await page.getByRole('button', { name: 'Send' }).click()
  await expect(field(page)).toHaveValue('')
  await expect(field(page)).toBeFocused()
  // Looked for on the colleague's page, where the chat is still open. Any of the three states will
  // do, since the message may have moved on by the time it is checked.
  await expect(
    colleague
      .getByRole('listitem')
      .filter({ hasText: 'Bəli, var.' })
      .getByTitle(/Sent|Delivered|Read/),
  ).toBeVisible()
})

test('a chat begins with a number of a contact, and what was half written waits for who comes back', async ({
  app,
}) => {
  addAysel(app)
  const page = await app.signIn('demo')
  await page.goto('/wazzupMessages')
  // The form complains about one thing at a time: first the missing text, then, once that is
  // written, the missing number.
  await page.getByRole('button', { name: 'Send' }).click()
  await expect(page.getByText('Write a message first')).toBeVisible()
  await field(page).fill('Salam!')
  await page.getByRole('button', { name: 'Send' }).click()
  await expect(page.getByText('Choose or write a number')).toBeVisible()
  await page.getByRole('button', { name: 'Contact', exact: true }).click()
  await page.locator('[name=contact_name]').fill('Aysel Q')
  await page.getByRole('option', { name: /Aysel Quliyeva/ }).click()
  await expect(page.getByRole('combobox', { name: 'Number' })).toHaveValue('050 777 01 02')
  await page.getByRole('button', { name: 'Send' }).click()
  await expect(page.getByRole('log')).toContainText('Salam!')
  await expect(chat(page)).toHaveAttribute('aria-current', 'page')
  await expect(field(page)).toBeFocused()

  await field(page).fill('Sabah')
  await page.getByRole('link', { name: 'Aysel Quliyeva', exact: true }).click()
  await expect(page).toHaveURL(/contact\/aysel/)
  await page.goBack()
  await expect(field(page)).toHaveValue('Sabah')
})

test('what is typed on while a message is on its way is the next one', async ({ app }) => {
  const page = await app.signIn('demo')
  const delayAnswers = await delayingAnswers(page)
  await page.goto('/wazzupMessages')
  await page.locator('#phoneNumber').fill(phone)
  // The first one begins a chat, which opens anew.
  for (const text of ['Salam!', 'Çay gəlib.']) {
    await field(page).fill(text)
    // Holds the answer back before the click, so that what follows is certain to be typed while
    // the message is on its way.
    delayAnswers(true)
    await page.getByRole('button', { name: 'Send' }).click()
    await expect(page.locator('.sendMessage')).toHaveAttribute('aria-busy', 'true')
    // The sent text is still in the field. With the caret at its end the field becomes "Salam!
    // Sabah açığıq."; once the answer is in, the sent part goes with the blank after it, and
    // "Sabah açığıq." stays.
    await field(page).press('End')
    await field(page).pressSequentially(' Sabah açığıq.')
    delayAnswers(false)
    await expect(page.getByRole('log')).toContainText(text)
    await expect(field(page)).toHaveValue('Sabah açığıq.')
  }
})

test('a phone shows the list, then the thread, whose end and field stay above the keyboard', async ({ app }) => {
  // Hours beyond 23 roll over into the next days, so hour 69 is 3 January, 21:00. Each message is
  // thus one hour younger than the one before.
  for (let hour = 0; hour < 70; hour++) customerWrites(app, `Message ${hour}.`, new Date(2026, 0, 1, hour))
  customerWrites(app, 'The newest one')
  const page = await app.signIn('demo', { width: 390, height: 844 })
  await page.goto('/wazzupMessages')
  await expect(field(page)).toBeHidden()
  await chat(page).click()
  const newest = page.getByText('The newest one')
  await expect(newest).toBeInViewport()
  await field(page).click()
  await page.evaluate(() => {
    // Stands in for the keyboard of a phone: an own property hides the real height, and the event
    // makes the page look at it again. 844 less 508 leaves 336 for the keys.
    Object.defineProperty(window.visualViewport, 'height', { value: 508 })
    window.visualViewport!.dispatchEvent(new Event('resize'))
  })
  for (const shown of [newest, field(page)])
    await expect.poll(async () => (await shown.boundingBox())!.y + 20).toBeLessThan(508)

  // Older ones come when somebody scrolls up, and what he reads stays in view.
  const thread = page.locator('.chatScroll')
  // The thread scrolls from its newest end, so older messages lie at negative positions.
  await thread.evaluate(element => element.scrollTo({ top: -element.scrollHeight }))
  // The newest and 69 down to 41 make 30 messages, and the 30 before them reach down to 11.
  // Message 41, the oldest one before, must stay in view when those are added above it.
  await expect(page.getByText('Message 11.')).toBeAttached()
  await expect(page.getByText('Message 41.')).toBeInViewport()
  await page.goBack()
  await expect(chat(page)).toBeVisible()
  await expect(field(page)).toBeHidden()
})

test('the card of a customer has his chats, and a form that writes where he wrote', async ({ app }) => {
  addAysel(app)
  customerWrites(app, 'Qara çay qalıb?')
  const page = await app.signIn('demo')
  await page.goto('/contact/aysel')
  const tabs = page.getByRole('tab', { name: 'WhatsApp' })
  // Two tabs have this name: the last holds the chats and their unread count, the first the form.
  await expect(tabs.last()).toHaveText('WhatsApp1')
  await tabs.first().click()
  const form = page.locator('#wzSendForm')
  await expect(form.getByLabel('WhatsApp number')).toHaveValue(channel)
  await form.getByLabel('Text').fill('Bəli, var.')
  await form.getByRole('button', { name: 'Send' }).click()
  await tabs.last().click()
  await page.getByRole('link', { name: /Bəli, var\./ }).click()
  await expect(page.getByRole('log')).toContainText('Qara çay qalıb?')
})

test('root says who writes over which number; the key is never shown, and kept for the same account alone', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  // Reads the store at each call, while the key and the token on the next line are kept from
  // before any change, to compare with.
  const settings = () => app.find(Tenants, { _id: demoTenant })[0]!.wazzupSettings
  const { apiKey, webhookToken } = settings()!
  await page.goto('/integrations')
  const open = () => page.getByRole('button', { name: 'Set up: WhatsApp' }).click()
  await open()
  const dialog = page.getByRole('dialog')
  await expect(dialog.getByLabel('Address for messages')).toHaveValue(
    new RegExp(`/wazzup/webhook.secret=${webhookToken}$`),
  )
  await dialog.getByRole('button', { name: 'Add' }).click()
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog.getByText('WhatsApp number is required')).toBeVisible()
  await dialog.getByLabel('WhatsApp number').last().fill('+994 50 140 03 00')
  await dialog.getByLabel('Responsible user').last().fill('Murad')
  await page.getByRole('option', { name: 'Murad Orucov' }).click()
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog).toBeHidden()
  // The key was never typed in, yet saving must not lose it.
  expect(settings()).toMatchObject({ apiKey, webhookToken })
  // The third channel, after the two that were there; its number is stored as bare digits.
  expect(settings()!.channels[2]).toMatchObject({ from: '994501400300', users: ['demoUsermurad'] })

  await open()
  // Another account makes the stored key useless, so it is asked for anew.
  await dialog.getByLabel('Number of the account').fill('40127584')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog.getByText('API key is required')).toBeVisible()
  await dialog.getByRole('button', { name: 'Delete', exact: true }).click()
  await page.locator('#deleteWzSettings').click()
  await expect(dialog).toHaveCount(0)
  expect(settings()).toBeUndefined()

  // Without the settings the old messages can still be read, but there is no field left to answer
  // in.
  await page.getByRole('button', { name: 'Messages' }).click()
  await page.getByRole('link', { name: 'WhatsApp' }).click()
  await chat(page).click()
  await expect(page.getByRole('log').getByRole('listitem').first()).toBeVisible()
  await expect(page.getByText('This number is disconnected')).toBeVisible()
  await expect(field(page)).toHaveCount(0)
})
