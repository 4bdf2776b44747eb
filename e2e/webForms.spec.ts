/*
 * Follows web forms from their making to the answers they bring, with a small local server playing
 * the site that embeds them. What visitors send is checked twice: on the screens of signed-in
 * colleagues and directly in the back-end's records. Further tests cover the height of the frames,
 * a browser without scripts, and a back-end that is away while an answer is sent.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Browser } from '@playwright/test'
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { WebForms } from 'backend/integrations/kinds'
import { Tags } from 'backend/record/kinds'
import { expect, rows, test } from './app'

/** A page of somebody else's site: another port is another host to a browser. */
async function openSite(browser: Browser, body: string) {
  const server = createServer((_request, response) => {
    response.setHeader('content-type', 'text/html')
    response.end(`<!doctype html><title>Site</title><body>${body}`)
  })
  // Port 0 lets the system pick a free one, which is known only once the server listens; hence the
  // wait before the address is read.
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const context = await browser.newContext()
  const page = await context.newPage()
  await page.goto(`http://127.0.0.1:${(server.address() as AddressInfo).port}`)
  // Closing stops the server only; the browser context stays open.
  return { page, close: () => server.close() }
}

test('a form is made, put on a site and answered there: colleagues have contact and deal at once, and the figures follow', async ({
  app,
  browser,
}) => {
  const page = await app.signIn('demo')
  const seller = await app.signIn('seller')
  // The seller's list is opened before the form exists and is not reloaded later, so the new deal
  // can only appear there by being pushed.
  await seller.goto('/leads')
  await page.goto('/webforms')
  await page.getByRole('link', { name: 'Add' }).click()
  await page.locator('#addWebForm').click()
  await expect(page.getByText('Form name is required')).toBeVisible()
  await page.locator('#webFormName').fill('Sayt')
  await page.locator('[name=mandotoryName]').fill('Ad')
  await page.locator('.addNewWebFormField').click()
  await page.locator('#addWebForm').click()
  await expect(page.getByText('Write the question')).toBeVisible()
  await page.getByPlaceholder('Question').last().fill('Telefon')
  await page.locator('[name=webFormLanguage]').selectOption('en')
  await page.locator('[name=webFormPrefix]').fill('Site:')
  await page.locator('[name=webFormRespon]').selectOption('demoUserseller')
  await page.locator('[name=formSource]').selectOption('website')
  await page.locator('#tags_web_form').fill('Çay həvəskarı')
  await page.locator('#addWebForm').click()
  // A locator is looked up afresh at each use, so this one still finds the card after the reload
  // and after the edit.
  const card = page.getByRole('listitem').filter({ has: page.getByRole('heading', { name: 'Sayt', exact: true }) })
  await card.getByRole('button', { name: 'Link: Sayt' }).click()
  await expect(card.getByRole('img', { name: 'QR code' })).toHaveAttribute('src', /^data:/)
  const code = await card.getByLabel('Code for your page').inputValue()

  // Changed only after `code` was read: the code shown must follow the setting, while the site
  // below uses the earlier code, which still leads to the running back-end.
  app.backend.settings.publicUrl = 'https://crm.example'
  await page.reload()
  await card.getByRole('button', { name: 'Link: Sayt' }).click()
  await expect(card.getByLabel('Code for your page')).toHaveValue(/src="https:\/\/crm\.example\/webforms\.min\.js"/)

  const site = await openSite(browser, code)
  const form = site.page.frameLocator('iframe')
  await form.getByLabel('Ad').fill('Şamil Cəfərov')
  await form.getByLabel('Telefon').fill('+994 50 987 65 43')
  await form.getByRole('button', { name: 'Send' }).click()
  await expect(form.getByText('Thank you! We have your answer.')).toBeVisible()

  // The prefix goes before the name in the deal only: "Site:" and "Şamil Cəfərov" give "Site:
  // Şamil Cəfərov", while the contact below keeps the bare name.
  await expect(rows(seller).filter({ hasText: 'Site: Şamil Cəfərov' })).toBeVisible()
  const [made] = app.find(WebForms, { name: 'Sayt' })
  const [deal] = app.find(Deals, { webform: made!._id })
  const [tag] = app.find(Tags, { name: 'Çay həvəskarı' })
  expect(deal).toMatchObject({ line: made!.line, responsibleUser: 'demoUserseller', tagIds: [tag!._id] })
  expect(app.find(Contacts, { _id: deal!.contacts! })).toMatchObject([
    { contactname: 'Şamil Cəfərov', contactSource: 'website', tagIds: [tag!._id] },
  ])

  await card.getByRole('button', { name: 'Figures: Sayt' }).click()
  await expect(card.getByText('1 Open')).toBeVisible()
  await card.getByRole('button', { name: 'More: Sayt' }).click()
  await page.getByRole('menuitem', { name: 'Switch off' }).click()
  await expect(card.getByText('Off', { exact: true })).toBeVisible()
  await site.page.reload()
  await expect(form.getByText('This form is switched off.')).toBeVisible()
  site.close()

  await card.getByRole('link', { name: 'Edit form: Sayt' }).click()
  await page.locator('[name=webFormPrefix]').fill('')
  // Ticked with its fields empty, the payment link stops the form from being saved; the second
  // click unticks it, and saving goes through.
  await page.locator('#paymentLink').click()
  await page.locator('#addWebForm').click()
  await expect(page.getByText('Fill in all fields of the payment link').first()).toBeVisible()
  await page.locator('#paymentLink').click()
  await page.locator('#addWebForm').click()
  await expect(page).toHaveURL('/webforms')
  // An emptied prefix has to leave the record, not stay as an empty string. Everything else must
  // equal the form as it was first saved, apart from having been switched off and the time of the
  // update.
  const { prefix: _, ...untouched } = { ...made!, active: false, updatedAt: expect.any(Date) }
  expect(app.find(WebForms, { _id: made!._id })).toEqual([untouched])

  await card.getByRole('button', { name: 'More: Sayt' }).click()
  await page.getByRole('menuitem', { name: 'Start counting anew' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Start counting anew' }).click()
  await expect(card.getByText('0 Open')).toBeVisible()
  await card.getByRole('button', { name: 'More: Sayt' }).click()
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await expect(card).toBeHidden()
  // Neither counting anew nor deleting the form may take along the deal it brought.
  expect(app.find(Deals, { _id: deal!._id })).toHaveLength(1)
})

test('on a site each frame is as high as its form, whatever else sends messages there', async ({ app, browser }) => {
  const place = (form: string) =>
    `<div class="tolvanWebForm" data-pd-webforms="${app.backend.publicUrl}/form/${form}"><script src="${app.backend.publicUrl}/webforms.min.js"></script></div>`
  const site = await openSite(browser, place('siteForm') + place('fairForm'))
  const frames = site.page.locator('iframe')
  await expect(frames).toHaveCount(2)
  const heights = () => frames.evaluateAll(all => all.map(frame => frame.clientHeight))
  const content = (index: number) =>
    frames
      .nth(index)
      .contentFrame()
      .locator('main')
      .evaluate(main => main.clientHeight)
  // Retried as a whole, since a frame gets its height only after its form has loaded and reported
  // it.
  await expect(async () => expect(await heights()).toEqual([await content(0), await content(1)])).toPass()

  const before = await heights()
  // These messages come from the site's own window, not from a frame. The last one even carries
  // the id of the first form's element, yet it must neither set a height of 5 nor lead anywhere.
  await site.page.evaluate(() => {
    const uuid = document.querySelector('.tolvanWebForm')!.id
    for (const data of [null, 'text', { source: 'tolvanWebForm', uuid, formHeight: 5, navigateHome: true }])
      window.postMessage(data, '*')
  })
  // Sent with nothing filled in, so that the first form grows; the second must keep its height,
  // which shows that each message reaches its own frame.
  await frames.first().contentFrame().getByRole('button').click()
  // What is missing is said under the questions, which makes the form higher.
  await expect(async () => expect((await heights())[0]).toBeGreaterThan(before[0]!)).toPass()
  expect((await heights())[1]).toBe(before[1])
  expect(site.page.context().pages()).toHaveLength(1)
  site.close()
})

test('a form can be answered without a script', async ({ app, browser }) => {
  // With scripts off, the browser itself has to send the form and show the thanks as a page.
  const context = await browser.newContext({ javaScriptEnabled: false })
  const page = await context.newPage()
  await page.goto(`${app.backend.publicUrl}/form/siteForm`)
  await page.getByLabel('Ad, soyad').fill('Nigar')
  await page.getByLabel('Mobil nömrə').fill('050 987 65 40')
  await page.getByRole('button').click()
  await expect(page.getByRole('status')).toContainText('Təşəkkür edirik!')
  expect(app.find(Deals, { leadname: 'Nigar' })).toHaveLength(1)
})

test('an answer that is sent while the back-end is away waits for it, and nothing typed is lost', async ({
  app,
  browser,
}) => {
  const page = await (await browser.newContext()).newPage()
  await page.goto(`${app.backend.publicUrl}/form/siteForm`)
  await page.getByLabel('Ad, soyad').fill('Nigar')
  await page.getByLabel('Mobil nömrə').fill('050 987 65 40')
  await app.stopBackend()
  await page.getByRole('button').click()
  // The disabled button shows that the answer is still on its way, and keeps it from being sent
  // twice.
  await expect(page.getByRole('button')).toBeDisabled()
  await app.startBackend()
  await expect(page.getByRole('status')).toContainText('Təşəkkür edirik!')
  // Exactly one deal: waiting and trying again must not store the same answer a second time.
  expect(app.find(Deals, { leadname: 'Nigar' })).toHaveLength(1)
})
