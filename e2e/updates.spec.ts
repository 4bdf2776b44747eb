/*
 * Checks how an open page copes when its program's files are missing, replaced or unreadable.
 * Routes stand in for the server: they refuse single files, or rewrite the start page so that it
 * names another script. Text half typed into a note is the witness that nothing was lost, and a
 * mark on the window tells whether the document was loaded anew.
 */
import type { Page } from '@playwright/test'
import { Deals } from 'backend/deals/kinds'
import { expect, rows, test, total } from './app'

/** Files of the program that cannot be had. */
const lose = (page: Page, file: string) => page.route(`**/assets/${file}-*`, route => route.fulfill({ status: 404 }))
/**
 * The pattern has to be the same text as in `lose`, since unroute takes away only handlers
 * registered under an equal one.
 */
const find = (page: Page, file: string) => page.unroute(`**/assets/${file}-*`)

test('a part that cannot be fetched takes nothing with it that was typed, and can be tried again', async ({ app }) => {
  const { _id } = app.find(Deals, { status: null })[0]!
  const page = await app.signIn('demo')
  await page.goto(`/lead/${_id}`)
  const note = page.locator('#note-div')
  await note.fill('Half a sen')

  // Refused before the tab is first opened; once the browser has loaded the file, a route would
  // change nothing.
  await lose(page, 'OffersTab')
  await page.getByRole('tab', { name: 'Offers' }).click()
  const failed = page.getByRole('alert').filter({ hasText: 'This part could not be shown' })
  await expect(failed).toBeVisible()
  await expect(note).toHaveValue('Half a sen')
  await find(page, 'OffersTab')
  await failed.getByRole('button', { name: 'Try again' }).click()

  await lose(page, 'ProductPickerDialog')
  await page.getByRole('button', { name: 'New offer' }).click()
  const search = page.getByRole('button', { name: 'Choose products' })
  await search.click()
  await expect(failed).toBeVisible()
  await find(page, 'ProductPickerDialog')
  // Here the retry is a second press of the same button, not "Try again" in the alert.
  await search.click()
  await expect(page.getByRole('dialog')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(note).toHaveValue('Half a sen')
})

test('an open tab goes over to a new version on the way to another page, once, and not while something is typed or searched', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  const open = async (name: string) => {
    await page.getByRole('link', { name, exact: true }).click()
    await expect(total(page)).toContainText(name)
  }
  const lookFor = async (name: string) => {
    await page.getByRole('main').getByRole('button', { name: 'Search' }).click()
    await page.getByLabel('Contact name and surname').fill(name)
    await page.keyboard.press('Escape')
  }
  const searched = page.getByRole('main').getByText('“Ruslan”')
  await page.goto('/contacts')
  await lookFor('Ruslan')
  await expect(searched).toBeVisible()
  await rows(page).first().getByRole('link').first().click()
  const note = page.locator('#note-div')
  await note.fill('Half a sen')
  // The mark lives as long as the document: moving between pages inside the program keeps it, a
  // full load starts with a fresh window and loses it.
  const isOld = () => page.evaluate(() => 'isOld' in window)

  // Only "/" is rewritten. Pages such as /companies still come with the real script name, so even
  // after a full load "/" names another script than the one running.
  await page.route('/', async route => {
    const answer = await route.fetch()
    await route.fulfill({ response: answer, body: (await answer.text()).replace('/assets/index-', '/assets/newer-') })
  })
  async function restart() {
    await app.stopBackend()
    // Waiting starts before the back-end does, so that a quick request for "/" cannot slip by;
    // finished() then waits for the body too.
    const looked = page.waitForResponse(response => new URL(response.url()).pathname === '/')
    await app.startBackend(page)
    await (await looked).finished()
  }
  const mark = () => page.evaluate(() => Object.assign(window, { isOld: true }))

  await mark()
  await restart()
  await open('Companies')
  expect(await isOld()).toBe(true)
  await page.goBack()
  await expect(note).toHaveValue('Half a sen')
  // With the note emptied, the search for “Ruslan” is all that still holds the page back.
  await note.fill('')
  await page.goBack()
  await expect(searched).toBeVisible()
  expect(await isOld()).toBe(true)
  await lookFor('')
  await expect(searched).toHaveCount(0)
  await open('Companies')
  // Polled, because the old document may still answer for a moment before the new one takes its
  // place.
  await expect.poll(isOld).toBe(false)
  await expect(total(page)).toContainText('Companies')

  // Where that brings no other version, it is not tried for ever.
  await mark()
  await restart()
  await open('Contacts')
  await open('Companies')
  expect(await isOld()).toBe(true)

  // A file alone would be lost, too.
  await page.goto(`/lead/${app.find(Deals, { status: null })[0]!._id}`)
  await page.locator('#notesFileInput').setInputFiles({ name: 'a.pdf', mimeType: '', buffer: Buffer.from('%PDF-1.4') })
  await open('Contacts')
  // dispatchEvent gives false when a listener called preventDefault, so true here means that
  // leaving would be held up. The event is only imitated: the page stays open.
  const isHeld = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  expect(await page.evaluate(isHeld)).toBe(true)
})

test('a program that cannot start says so: its script is missing, or the browser cannot read it', async ({ page }) => {
  for (const answer of [{ status: 502 }, { contentType: 'text/javascript', body: 'const it = /(?<what/' }]) {
    await page.route('**/assets/index-*.js', route => route.fulfill(answer))
    await page.goto('/login')
    await expect(page.getByRole('alert')).toContainText('Tolvan could not be opened. Reload the page.')
    // Without this the refusal would outlast the loop, and the reload below could not show that
    // the login page recovers.
    await page.unrouteAll()
  }
  await page.reload()
  await expect(page.getByRole('alert')).toHaveCount(0)
  await expect(page.locator('input[type=password]')).toBeVisible()
})
