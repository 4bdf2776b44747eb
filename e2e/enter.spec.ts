/*
 * Makes sure that Enter alone sends nothing that is hard to take back. The table describes forms,
 * and the loop turns each entry into a test: open the form, press Enter in its fields both empty
 * and filled, then press the button. The frames that the page sends over its websocket are the
 * evidence, with weighty picking out the methods that count. A last test looks at what Enter does
 * to the keyboard of a phone.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, test } from './app'

/** What has to be pressed for: a customer gets it, pays by it, or something ends. */
const weighty =
  /"(sendEmail|sendBulkEmail|sendSmsBulk|sendSmsBulkToAll|wazzup\.send|changeLeadStatus\w+|lead\.paymentLink|addTask)"/

/**
 * A new form needs an entry in forms and, if its method is new, a place in weighty. Leave out open
 * where the address alone brings up the form.
 */
interface WeightyForm {
  at: string
  /** Presses what opens it. */
  open?(page: Page): Promise<void>
  form: string
  /** The fields to fill in, by their labels. */
  filled: Record<string, string>
  /**
   * Matched as a part of the name, so "Send to" also finds a button that goes on with a number of
   * addresses.
   */
  button: string
  /**
   * The method as weighty captures it, without quotes. A name that weighty does not match would
   * never be noted, and the test would wait in vain.
   */
  sends: string
}

const customer = '/contact/demoContact258'
const tab = (name: string) => (page: Page) => page.getByRole('tab', { name, exact: true }).first().click()
const press = (name: string) => (page: Page) => page.getByRole('button', { name, exact: true }).click()
/**
 * Ticking comes first, since the button is looked for in the toolbar that acts on the ticked rows.
 * The checkbox before the first person's is passed over.
 */
const tickFirst = (button: string) => async (page: Page) => {
  await page.getByRole('row').getByRole('checkbox').nth(1).check()
  await page.getByRole('toolbar').getByRole('button', { name: button }).click()
}

const forms: Record<string, WeightyForm> = {
  'a mail from a card': {
    at: customer,
    open: tab('E-mail'),
    form: '#sendEmail',
    filled: { To: 'ann@tea.example' },
    button: 'Send',
    sends: 'sendEmail',
  },
  'a mail from the mailbox': {
    at: '/inbox?path=compose',
    form: '#sendEmail',
    filled: { To: 'ann@tea.example' },
    button: 'Send',
    sends: 'sendEmail',
  },
  'a mail to ticked people': {
    at: '/contacts',
    open: tickFirst('Send email'),
    form: '[role=dialog]',
    filled: { To: 'ann@tea.example' },
    button: 'Send to',
    sends: 'sendBulkEmail',
  },
  'an SMS from a card': {
    at: customer,
    open: tab('SMS'),
    form: '#smsSendForm',
    filled: { Text: 'Salam', To: '050 777 01 02' },
    button: 'Send',
    sends: 'sendSmsBulk',
  },
  'an SMS to ticked people': {
    at: '/contacts',
    open: tickFirst('SMS'),
    form: '[role=dialog]',
    filled: { Text: 'Salam', To: '050 777 01 02' },
    button: 'Send',
    sends: 'sendSmsBulk',
  },
  'a message in a chat': {
    at: '/wazzupMessages',
    open: page => page.getByRole('navigation', { name: 'WhatsApp messages' }).getByRole('link').first().click(),
    form: 'form:has([name=messageText])',
    filled: { 'Type a message': 'Salam' },
    button: 'Send',
    sends: 'wazzup.send',
  },
  'a task': {
    at: customer,
    open: tab('Task'),
    form: 'form:has(.choosetype)',
    filled: { 'Task name': 'Call' },
    button: 'Add',
    sends: 'addTask',
  },
  'a deal that is won': {
    at: '/lead/demoDeal37',
    open: press('Successfully'),
    form: '[role=dialog]',
    filled: {},
    button: 'Finish',
    sends: 'changeLeadStatusCompleted',
  },
  'a link to pay by': {
    at: '/lead/demoDeal37',
    async open(page) {
      await page.locator('#paymentLinkEdit').click()
      // Gives every field a value at once, so that even the first round of Enter meets a complete
      // form.
      for (const field of await page.locator('form:has(#paymentPrice) input').all()) await field.fill('1')
    },
    form: 'form:has(#paymentPrice)',
    filled: {},
    button: 'Save',
    sends: 'lead.paymentLink',
  },
}

async function pressEnterIn(form: Locator) {
  // all() does not wait but takes the fields that are there now, so the form has to be visible
  // before this is called.
  const fields = form.locator('input, select, textarea').filter({ visible: true })
  for (const field of await fields.all()) await field.press('Enter')
}

for (const [name, { at, open, form: place, filled, button, sends }] of Object.entries(forms))
  test(`${name} waits for its button, however often Enter is pressed`, async ({ app }) => {
    const page = await app.signIn('demo')
    const sent: string[] = []
    // Has to listen before the page is opened, or the socket could be there already and its frames
    // would go unseen.
    page.on('websocket', socket =>
      socket.on('framesent', ({ payload }) => {
        // exec gives null for other frames; the empty list then leaves method undefined, and
        // nothing is noted.
        const [, method] = weighty.exec(String(payload)) ?? []
        if (method) sent.push(method)
      }),
    )
    await page.goto(at)
    await open?.(page)
    const form = page.locator(place)
    await expect(form).toBeVisible()
    await pressEnterIn(form)
    for (const [label, text] of Object.entries(filled)) {
      const field = form.getByLabel(label, { exact: true })
      await field.fill(text)
      await field.press('Enter')
    }
    // In the first round missing values may have held the form back. Now that it is filled in,
    // Enter alone would be enough to send it.
    await pressEnterIn(form)
    const send = form.getByRole('button', { name: button }).first()
    // Hovering waits until the button is visible and stands still, so the check for silence is
    // made when the form could be sent.
    await send.hover()
    expect(sent).toEqual([])
    await send.click()
    // The whole list is compared, so a press that sends twice fails as well.
    await expect.poll(() => sent).toEqual([sends])
  })

test('"return" on a phone puts the keyboard away, unless the field has a use for it', async ({ app }) => {
  const page = await app.signIn('demo', { width: 390, height: 844 })
  // The page must find the changed name of the browser when its scripts start, so this is set
  // before the address is opened.
  await page.addInitScript(() => Object.defineProperty(navigator, 'userAgent', { value: 'iPhone' }))
  await page.goto('/contactadd')
  const name = page.locator('#contactNameContactAdd')
  await name.press('Enter')
  await expect(name).not.toBeFocused()
  // Here Enter has a use, so the field keeps the focus and the next tag can be typed.
  const tags = page.locator('#tags_contact_add')
  await tags.fill('Expo')
  await tags.press('Enter')
  await expect(tags).toBeFocused()
})
