/*
 * Checks the list of calls and the calls on a contact's card, from missed ones to the playing of
 * recordings. Calls are written straight into the store by addCalls before the pages open, with
 * numbers in their stored form, while row finds them by the form that is shown. What follows is
 * done in the browser by one or two signed-in people.
 */
import type { Page } from '@playwright/test'
import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import { Calls } from 'backend/platform/correspondence'
import { ContactRecord } from 'model/contacts/contacts'
import { clean } from 'model/platform/schema'
import { CallRecord } from 'model/telephony/calls'
import { type App, expect, rows, test } from './app'

/** The newest calls of all. */
const addCalls = ({ backend: { store } }: App, ...calls: object[]) => {
  // A minute ahead of now, so these calls stand above those of the demo company. Each further one
  // is a millisecond older: the first given is call0 and the newest, the second is call1. Adding
  // twice in one test would use the same ids again.
  const newest = Date.now() + 60_000
  store.database.transaction(() => {
    for (const [index, call] of calls.entries())
      store.database.put(
        store.entries(Calls, demoTenant),
        clean(CallRecord, { _id: `call${index}`, createdAt: new Date(newest - index), ...call }),
      )
  })
}
/**
 * Spread after the number to make a whole call. An entry of the call itself also wins over the id
 * and time that addCalls sets.
 */
const missed = { callStatus: 'incoming', disposition: 'noAnswer', readMissed: false, userId: 'demoUserseller' }
const answered = { callStatus: 'incoming', disposition: 'answered', callDuration: 65, recordingUrl: '/a.wav' }
const row = (page: Page, number: string) => rows(page).filter({ hasText: number })

test('colleagues work through missed calls: what one has seen is seen for all', async ({ app }) => {
  addCalls(app, { number: '0770149911', ...missed }, { number: '0770149922', ...missed })
  const [root, manager] = [await app.signIn('demo'), await app.signIn('manager')]
  for (const page of [root, manager]) await page.goto('/call')
  await expect(row(manager, '077 014 99 11')).toHaveClass('unread')
  // Only the ticked row is marked: the second call must still be unread for the manager.
  await row(root, '077 014 99 11').getByRole('checkbox').check()
  await root.getByRole('button', { name: 'Mark as read' }).click()
  await expect(row(manager, '077 014 99 11')).toHaveClass('read')
  await expect(row(manager, '077 014 99 22')).toHaveClass('unread')

  await root.getByRole('button', { name: 'Search' }).click()
  const panel = root.getByRole('dialog')
  // Something that is no duration keeps the panel open with a hint. It has to be emptied before
  // the search by number can go through.
  await panel.getByLabel('Duration').first().fill('soon')
  await panel.getByRole('button', { name: 'Search' }).click()
  await expect(panel.getByText('Write the duration like')).toBeVisible()
  await panel.getByLabel('Duration').first().fill('')
  // Part of a number is enough: 149922 occurs in 0770149922 but not in 0770149911.
  await panel.getByLabel("Caller's number").fill('149922')
  await panel.getByRole('button', { name: 'Search' }).click()
  await expect(rows(root)).toHaveCount(1)
})

test("a withheld number is nobody's, and cannot be called", async ({ app }) => {
  addCalls(app, { number: '', ...missed })
  const page = await app.signIn('demo')
  await page.goto('/call')
  // Without a number there is nothing to dial and nothing to attach to a contact, so the row has
  // neither the link nor the button that the next test uses.
  await expect(row(page, 'Withheld number').getByRole('link')).toHaveCount(0)
  await expect(row(page, 'Withheld number').getByRole('button', { name: 'Existing' })).toHaveCount(0)
})

test('somebody whom nobody knew gets a name on all his calls, and his card has them', async ({ app }) => {
  const contactname = 'Zaur Yenigün'
  app.put(Contacts, clean(ContactRecord, { contactname }))
  // One number written in two ways, national and with the country code. Both are shown as 077 014
  // 99 11, hence two rows.
  const known = [
    { number: '0770149911', ...missed },
    { number: '+994770149911', ...answered },
  ]
  addCalls(app, ...known, { number: '0770149922', ...missed })
  const page = await app.signIn('demo')
  await page.goto('/call')
  await expect(row(page, '077 014 99 11')).toHaveCount(2)
  await page.getByRole('button', { name: 'Existing: Contact, 077 014 99 11' }).first().click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: 'Add' }).click()
  await expect(dialog.getByText('Choose something here')).toBeVisible()
  await dialog.getByLabel('Contact name').fill(contactname)
  await page.getByRole('option', { name: contactname }).first().click()
  await dialog.getByRole('button', { name: 'Add' }).click()
  const names = row(page, '077 014 99 11').getByRole('link', { name: contactname })
  // The contact was chosen from one row only, yet both calls of that number must carry the name.
  await expect(names).toHaveCount(2)

  // The next number is somebody else's.
  await page.getByRole('button', { name: 'Existing: Contact, 077 014 99 22' }).click()
  // The choice made for the number before must not still stand in the form, or the next caller
  // would easily get the wrong name.
  await expect(dialog.getByLabel('Contact name')).toHaveValue('')
  await page.keyboard.press('Escape')
  await names.first().click()
  const tab = page.getByRole('tab', { name: 'Calls' })
  // Of the contact's two calls only the missed one is unread. Once it is marked, the tab must read
  // exactly Calls, with no count.
  await expect(tab).toContainText('1')
  await tab.click()
  await page.getByRole('button', { name: 'Play the recording' }).last().click()
  await expect(page.getByRole('button', { name: 'Pause' })).toBeVisible()
  await page.getByRole('button', { name: 'Mark as read' }).click()
  await expect(tab).toHaveText('Calls')
})

test('one recording is heard at a time, and none after the list was left', async ({ app }) => {
  addCalls(app, { number: '0770149911', ...answered }, { number: '0770149922', ...answered })
  const page = await app.signIn('demo')
  // The player is no element of the page.
  await page.addInitScript(() => {
    // Wraps the constructor: each new Audio() makes a real player, keeps it as window.player and
    // hands it on to the page. It must be in place before the page's own scripts run, hence before
    // goto.
    window.Audio = new Proxy(Audio, {
      construct: target => Object.assign(window, { player: new target() }).player,
    })
  })
  // There is no player until something has been played, so asking earlier would throw.
  const isSilent = () => page.evaluate(() => (window as unknown as { player: HTMLAudioElement }).player.paused)
  await page.goto('/call')
  const button = (name: string, number: string) => page.getByRole('button', { name: `${name}: ${number}` })
  await button('Play the recording', '077 014 99 11').click()
  await expect(button('Pause', '077 014 99 11')).toBeVisible()
  expect(await isSilent()).toBe(false)
  await button('Play the recording', '077 014 99 22').click()
  await expect(button('Pause', '077 014 99 22')).toBeVisible()
  // The first row offers to play again, which shows that starting the second recording has ended
  // the first.
  await expect(button('Play the recording', '077 014 99 11')).toBeVisible()
  // The waiting begins before the click, as the event could otherwise pass unnoticed.
  const download = page.waitForEvent('download')
  await button('Download the recording', '077 014 99 22').click()
  // The name comes from the id of the call, here the second one added, and the ending from its
  // recording, /a.wav.
  expect((await download).suggestedFilename()).toBe('call1.wav')
  await page.getByRole('link', { name: 'Contacts' }).click()
  // The link changes the view within the same document, so the player can still be asked. It may
  // stop a little later, hence the poll.
  await expect.poll(isSilent).toBe(true)
})

test('on a phone a call opens with its recording, in the list and on the card of whoever called', async ({ app }) => {
  const { _id, contactname, phones } = app.find(Contacts).find(({ phones }) => phones.length > 0)!
  // The call comes from a number the contact already has, so it appears under the contact's name,
  // by which it is found in both places.
  addCalls(app, { number: phones[0]!.number, ...answered })
  const page = await app.signIn('demo', { width: 390, height: 844 })
  const sheet = page.getByRole('dialog')
  for (const path of ['/call', `/contact/${_id}`]) {
    await page.goto(path)
    // On the card the calls are one section among several and must be chosen first; from there on
    // the steps are the same as in the list.
    if (path !== '/call') {
      await page.getByRole('button', { name: 'Activity', exact: true }).click()
      await page.getByLabel('Choose a section').last().selectOption('Calls')
    }
    await page.getByRole('listitem').getByRole('button', { name: contactname }).first().click()
    await sheet.getByRole('button', { name: 'Play the recording' }).click()
    await expect(sheet.getByRole('button', { name: 'Pause' })).toBeVisible()
  }
})
