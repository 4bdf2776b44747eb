/*
 * Browser tests write templates for SMS and e-mails and a signature, and compare what is stored
 * with what was typed, clicked or pasted. Small helpers find the open dialog, press its buttons by
 * key and open a new one from the page. They take the page each time and look their elements up
 * anew, so they work for whichever dialog is open. The records are read once the page shows that a
 * save is done, or are polled until then.
 */
import type { Page } from '@playwright/test'
import { EmailTemplates, SmsTemplates } from 'backend/messaging/kinds'
import { Users } from 'backend/platform/kinds'
import { expect, test } from './app'

const dialog = (page: Page) => page.getByRole('dialog')
/**
 * Enter on the button does the work of a click. The exact name keeps "Add" from matching a longer
 * label.
 */
const press = (page: Page, name: string) => dialog(page).getByRole('button', { name, exact: true }).press('Enter')
const add = (page: Page) => page.getByRole('main').getByRole('button', { name: 'Add', exact: true }).first().click()

test('a text for SMS gets its codes by a click, and is changed and deleted', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/smssettings?tab=templates')
  await add(page)
  await press(page, 'Add')
  await expect(dialog(page).getByText('Template name is required')).toBeVisible()
  // The blanks around the name are cut off on saving, as the search for 'Payday' below shows.
  await dialog(page).getByLabel('Template name').fill(' Payday ')
  await dialog(page).getByRole('textbox', { name: 'Text' }).fill('Your order is ready, ')
  await page.keyboard.press('Escape')
  await page.getByRole('link', { name: 'SMS settings' }).last().click()
  await page.getByRole('link', { name: 'SMS templates' }).click()
  await add(page)
  // Neither name nor text is typed again after the dialog was left, so the record saved next
  // proves that the draft was kept. The code is put at the end of that text.
  await dialog(page).getByRole('button', { name: '!contact.name' }).click()
  await press(page, 'Add')
  const row = page.getByRole('listitem').filter({ hasText: 'Payday' })
  await expect(row).toContainText('Your order is ready,...')
  const text = 'Your order is ready, !contact.name'
  expect(app.find(SmsTemplates, { name: 'Payday' })).toMatchObject([{ text, userId: 'demoUserdemo' }])

  // The old dialog has to be gone first, or `dialog` could still find it in the next steps.
  await expect(dialog(page)).toHaveCount(0)
  await row.hover()
  await page.getByRole('button', { name: 'Edit: Payday' }).click()
  await dialog(page).getByLabel('Template name').fill('Ready')
  await page.keyboard.press('Escape')
  await expect(page.getByText('What you have typed here will be lost.')).toBeVisible()
  // This cancels the leaving, not the change: 'Ready' is still in the field and is saved by the
  // next press.
  await page.getByRole('button', { name: 'Cancel' }).click()
  await press(page, 'Edit')
  await expect(dialog(page)).toHaveCount(0)
  await page.getByRole('listitem').filter({ hasText: 'Ready' }).hover()
  await page.getByRole('button', { name: 'Delete: Ready' }).click()
  await press(page, 'Delete')
  await expect(page.getByRole('button', { name: 'Delete: Ready' })).toBeHidden()
  // The search goes by the text because the name was changed on the way; it would find the record
  // under either name.
  expect(app.find(SmsTemplates, { text })).toEqual([])
})

test('a text for e-mails takes a code where the cursor is, and pasted text with blank lines, but no picture', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await page.goto('/emailSettings?tab=templates')
  await add(page)
  await dialog(page).getByLabel('Template name').fill('Greeting')
  const text = dialog(page).getByRole('textbox', { name: 'Text' })
  await text.click()
  await page.keyboard.type('Dear , welcome')
  // One step back for each of the nine characters puts the cursor right after 'Dear ', so that the
  // code lands before the comma.
  for (const _ of ', welcome') await page.keyboard.press('ArrowLeft')
  await dialog(page).getByRole('button', { name: '!company.name' }).click()
  await page.keyboard.press('End')
  // Sends the editor a paste event with data of its own, which leaves the clipboard of the system
  // out of it. Type and content are passed as arguments because the function runs in the browser,
  // where the variables of the test do not exist.
  const paste = (type: string, pasted: string) =>
    text.evaluate(
      (element, [type, pasted]) => {
        const clipboardData = new DataTransfer()
        clipboardData.setData(type!, pasted!)
        element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
      },
      [type, pasted],
    )
  // The full stop continues the open line, the doubled break leaves an empty paragraph, and the
  // last break begins the paragraph that 'soon' then fills.
  await paste('text/plain', '.\r\n\r\nSee you, !contact.name\r\n')
  const mail = '<div>soon</div><div><br></div><div><b>!</b></div>'
  await paste('text/html', `${mail}<img src="data:image/png;base64,AAAA"><script>alert(1)</script>`)
  await page.keyboard.press('ControlOrMeta+a')
  // Listeners run before `dispatchEvent` returns, so what the editor has put into the data can be
  // read at once.
  const copied = await text.evaluate(element => {
    const clipboardData = new DataTransfer()
    element.dispatchEvent(new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true }))
    return clipboardData.getData('text/plain')
  })
  // A paragraph is copied as one line and an empty one as a single blank line, so blank lines do
  // not multiply.
  expect(copied).toBe('Dear !company.name, welcome.\n\nSee you, !contact.name\nsoon\n\n!')
  await press(page, 'Save')
  await expect(page.getByRole('listitem').filter({ hasText: 'Greeting' })).toBeVisible()
  // Pasted `div` and `b` are stored as `p` and `strong`, while picture and script leave nothing
  // behind.
  expect(app.find(EmailTemplates, { name: 'Greeting' })).toMatchObject([
    {
      html: '<p>Dear !company.name, welcome.</p><p></p><p>See you, !contact.name</p><p>soon</p><p></p><p><strong>!</strong></p>',
    },
  ])
})

test('a link leads to its page, however short its address was typed', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/emailSettings?tab=templates')
  await add(page)
  await dialog(page).getByRole('toolbar').waitFor()
  await dialog(page).getByLabel('Template name').fill('Prices')
  // One step leads to the tools, the next one to the text.
  await page.keyboard.press('Tab')
  await page.keyboard.press('Tab')
  await page.keyboard.type('Our prices')
  // The text stays selected while the focus moves to the tools, and so becomes the text of the
  // link.
  await page.keyboard.press('ControlOrMeta+a')
  await page.keyboard.press('Shift+Tab')
  await page.keyboard.press('ArrowLeft')
  await page.keyboard.press('ArrowLeft')
  await expect(dialog(page).getByRole('button', { name: 'Link' })).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('Address of the link')).toBeFocused()
  await page.keyboard.type('www.tea.example')
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('Address of the link')).toHaveCount(0)
  await press(page, 'Save')
  await expect(page.getByRole('listitem').filter({ hasText: 'Prices' })).toBeVisible()
  expect(app.find(EmailTemplates, { name: 'Prices' })[0]?.html).toContain('href="https://www.tea.example"')
})

test('an emptied signature is the usual one again', async ({ app }) => {
  const page = await app.signIn('demo')
  // Reads the record at each call, so that it can be polled while a save is under way.
  const signature = () => app.find(Users, { username: 'demo' })[0]!.profile.emailSign
  await page.goto('/emailSettings?tab=emailSign')
  const text = page.getByRole('textbox', { name: 'Signature' })
  await expect(text).toContainText('Sincerely, ')
  await text.fill('Best wishes')
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await expect.poll(signature).toBe('<p>Best wishes</p>')
  // A single blank counts as empty.
  await text.fill(' ')
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(text).toContainText('Sincerely, ')
  // The usual text is back in the field but is not stored: the record holds no signature at all.
  expect(signature()).toBeUndefined()
})
