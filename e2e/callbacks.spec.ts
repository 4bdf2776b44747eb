/*
 * Follows a request for a call from the widget on a foreign page to the list where colleagues
 * answer it. The first test serves that foreign page itself, puts in the snippet from the settings
 * page, and sends a request as a visitor who is not signed in. Two signed-in pages then show that
 * the request and its outcome reach everybody. The other tests work with requests the demo company
 * already has, on a wide screen and on a phone.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from '@playwright/test'
import { Callbacks } from 'backend/telephony/kinds'
import { expect, rows, test } from './app'

const row = (page: Page, name: string) => rows(page).filter({ hasText: name })

test('a visitor of another site asks for a call; colleagues see it at once, and what one has done is done for all', async ({
  app,
  browser,
}) => {
  const page = await app.signIn('demo')
  // The site of the company lies elsewhere, and its styles are meant for its own elements.
  let snippet = ''
  // The handler reads snippet anew for each request, so the page gets the widget once the variable
  // is filled, with no restart. Port 0 lets the system pick a free one.
  const site = createServer((_, answer) =>
    answer
      .setHeader('content-type', 'text/html')
      .end(`<head><style>* { color: red }</style>${snippet}</head><h1>Tea</h1>`),
  ).listen(0)
  const address = `http://localhost:${(site.address() as AddressInfo).port}/`

  await page.goto('/callbackSettings')
  await page.getByRole('textbox', { name: 'Address of your page 1' }).fill('tea.example')
  await page.getByRole('button', { name: 'Sat' }).click()
  await page.getByRole('button', { name: 'Sun' }).click()
  await page.getByRole('button', { name: 'Save' }).click()
  // An address without its scheme, such as tea.example, is refused on saving; the complete one
  // goes through afterwards in the same form.
  await expect(page.getByText('It begins with http:// or https://')).toBeVisible()
  await page.getByRole('textbox', { name: 'Address of your page 1' }).fill(address)
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Saved')).toBeVisible()
  snippet = await page.getByRole('textbox', { name: 'Call-back widget' }).inputValue()
  expect(snippet).toContain('"az"')
  // The widget is to speak English here, because the visitor's steps below look for English texts.
  snippet = snippet.replace('"az"', '"en"')

  const manager = await app.signIn('manager')
  await manager.goto('/callbackList')
  // A context without stored state, hence a visitor with no login, in a window the size of a
  // phone.
  const visitor = await (await browser.newContext({ viewport: { width: 390, height: 844 } })).newPage()
  await visitor.goto(address)
  await visitor.getByRole('button', { name: 'Call me back' }).click()
  const widget = visitor.getByRole('dialog', { name: 'Shall we call you?' })
  // isVisible answers at once without waiting, so this step is taken only if the dialog offers it
  // at that moment. Either way the fields for name and number follow.
  if (await widget.getByText('At another time').isVisible()) await widget.getByText('At another time').click()
  // The name contains markup on purpose: the rows are later found by this very text, which fails
  // if the tag is taken as HTML.
  await widget.getByLabel('Your name').fill('Leyla <b>')
  await widget.getByLabel('Your phone number').fill('050 98')
  await widget.getByRole('button', { name: 'Call me back' }).click()
  await expect(widget.getByRole('alert')).toHaveText('Please check the phone number')
  await widget.getByLabel('Your phone number').fill('050 987 65 43')
  await widget.getByRole('button', { name: 'Call me back' }).click()
  await expect(widget.getByRole('status')).toHaveText('Thank you! We will call you.')
  await visitor.keyboard.press('Escape')
  await expect(widget).toBeHidden()
  // Safari before 16.4 knows no sheets that a script has made.
  await visitor.addInitScript('delete Document.prototype.adoptedStyleSheets; delete window.CSSStyleSheet')
  // Init scripts run only when a page loads, before its own scripts, so the widget has to start
  // again. The round button shows that its styles arrive all the same.
  await visitor.reload()
  await expect(visitor.getByRole('button', { name: 'Call me back' })).toHaveCSS('border-radius', '50%')
  site.close()

  // A string must match the whole class attribute, so no other class may stand beside it.
  await expect(row(manager, 'Leyla <b>')).toHaveClass('unread')
  const counter = manager.getByRole('link', { name: 'Callback requests' })
  await expect(counter).toContainText('4')
  // Where a row has only just come in, a press is for the one that stood there before.
  await page.goto('/callbackList')
  await row(page, 'Leyla <b>').hover()
  await row(page, 'Leyla <b>').getByRole('button', { name: 'Result' }).click()
  await row(page, 'Leyla <b>').getByRole('combobox', { name: 'Result' }).selectOption('Not called')
  await expect(row(manager, 'Leyla <b>')).toContainText('Not called')
  await expect(row(manager, 'Leyla <b>')).toHaveClass('read')
  // The manager's page was never reloaded: giving a result on the other page marks the row as read
  // here and brings the counter from 4 to 3.
  await expect(counter).toContainText('3')
})

test('requests of today are there first; each answerer says whether he takes calls at once', async ({ app }) => {
  const [old] = app.find(Callbacks, { seen: true })
  const page = await app.signIn('manager')
  await page.goto('/callbackList')
  await expect(row(page, 'Aysu')).toBeVisible()
  // With force the click is made without checking that the switch itself would receive it.
  await page.getByRole('switch', { name: 'Available' }).click({ force: true })
  await expect(page.getByRole('switch', { name: 'Available' })).not.toBeChecked()

  // Aysu's row is already there, so the list has loaded and the older request is really held back.
  // Pressing Today lifts that limit, and the reload shows that the choice is kept.
  await expect(row(page, old!.name!)).toHaveCount(0)
  await page.getByRole('button', { name: 'Today' }).click()
  await expect(row(page, old!.name!)).toBeVisible()
  await page.reload()
  await expect(row(page, old!.name!)).toBeVisible()
  await page.goto(`/callbackList?id=${old!._id}`)
  await expect(rows(page)).toHaveCount(1)
})

test('on a phone a request opens with all that is known of it, and takes its outcome there', async ({ app }) => {
  const page = await app.signIn('manager', { width: 390, height: 844 })
  await page.goto('/callbackList')
  await page.getByRole('button', { name: /^Aysu/ }).click()
  const request = page.getByRole('dialog')
  await expect(request.getByText('192.0.2.20')).toBeVisible()
  await request.getByRole('button', { name: /^Result/ }).click()
  // Choosing is enough, there is no button to save. The field closes, and the request counts as
  // read too, which is why its button disappears.
  await request.getByRole('combobox', { name: /^Result/ }).selectOption('Busy')
  await expect(request.getByRole('combobox')).toBeHidden()
  await expect(request.getByText('Busy')).toBeVisible()
  await expect(request.getByRole('button', { name: 'Mark as read' })).toBeHidden()
  expect(app.find(Callbacks, { name: 'Aysu' })).toMatchObject([{ resolution: 'busy', seen: true }])
})
