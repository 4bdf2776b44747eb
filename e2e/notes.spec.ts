/*
 * Drives the notes of one contact through signed-in browsers, against an app that each test
 * receives as a fixture. A test first puts its records straight into the store, then opens the
 * contact's page, acts there as a user would, and compares the page with what `app.find` returns.
 * A second signed-in user, where there is one, shows that changes arrive in pages that nobody
 * reloads. The helpers that delay or lose answers are set up before a reload and are switched on
 * only around the step in question.
 */
import type { Page } from '@playwright/test'
import { Notes } from 'backend/activity/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Files } from 'backend/files/kinds'
import { Tags } from 'backend/record/kinds'
import { NoteRecord } from 'model/activity/notes'
import { ContactRecord } from 'model/contacts/contacts'
import { clean } from 'model/platform/schema'
import sharp from 'sharp'
import { type App, delayingAnswers, expect, losingAnswers, test } from './app'

const contact_id = 'aysel'

/** A contact without notes, or with as many as there are texts, the last one being the newest. */
function addContact(app: App, texts: string[] = []) {
  app.put(Contacts, clean(ContactRecord, { _id: contact_id, contactname: 'Aysel Quliyeva', createdAt: new Date() }))
  // The index becomes the day of January 2026: the first text is dated the 1st and a twelfth would
  // be dated the 12th. Distinct dates leave no doubt about the order on the page.
  const notes = texts.map((text, day) => ({ text, createdAt: new Date(2026, 0, day + 1) }))
  // Notes belong to the contact by `contact_id` alone. Without texts the spread is empty, and no
  // record is handed over.
  app.put(Notes, ...notes.map(note => clean(NoteRecord, { ...note, contact_id, user_id: 'demoUserdemo' })))
}

/**
 * Encodes a real PNG, since the first test opens it in a browser and reads its width. The 800 here
 * and the 800 expected there have to change together.
 */
const picture = async (name: string) => ({
  name,
  mimeType: 'image/png',
  buffer: await sharp({ create: { width: 800, height: 600, channels: 3, background: 'teal' } })
    .png()
    .toBuffer(),
})

async function openNotes(page: Page) {
  await page.goto('/contacts')
  await page.locator(`a[href="/contact/${contact_id}"]`).click()
  await expect(page.locator('#note-div')).toBeVisible()
  // A locator is looked up anew at each use, so `first()`, `last()` and counts taken from it
  // follow the page as notes come and go.
  return page.getByRole('article')
}

test('a note with a tag, a picture and a file stands on top in every browser; it is edited and deleted there', async ({
  app,
}) => {
  addContact(app, ['An older note'])
  const page = await app.signIn('demo')
  const colleague = await app.signIn('manager')
  const notes = await openNotes(page)
  const theirs = await openNotes(colleague)

  // Has to appear letter for letter. Read as HTML, the `<b>` would vanish from the visible text
  // and `&amp;` would shrink to `&`, and the check on the colleague's page would fail.
  const text = 'Needs <b>40 pallets</b> &amp; a price'
  await page.locator('#note-div').fill(text)
  await page
    .locator('#notesFileInput')
    .setInputFiles([
      await picture('pallet.png'),
      await picture('ramp.png'),
      { name: 'offer.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') },
    ])
  await expect(page.locator('#noteAddFileDropdown').getByRole('progressbar')).toHaveCount(0)
  // Still being typed when the note is added.
  await page.locator('#tags_note').pressSequentially('Warehouse')
  await page.locator('.add_comment').click()
  await expect(page.getByText('Note added')).toBeVisible()
  await expect(page.locator('#note-div')).toHaveValue('')
  await expect(page.locator('#noteAddFileDropdown')).toBeHidden()

  // The colleague's page was opened before the note existed and is not reloaded, so the note has
  // to arrive there by itself.
  const newest = theirs.first()
  await expect(newest).toContainText(text)
  await expect(newest).toContainText('Warehouse')
  // Waiting starts together with the click. Begun after it, the wait could miss a download that
  // starts quickly.
  const [download] = await Promise.all([
    colleague.waitForEvent('download'),
    newest.getByRole('link', { name: 'offer.pdf' }).click(),
  ])
  expect(download.suggestedFilename()).toBe('offer.pdf')
  await newest.getByRole('link', { name: 'pallet.png' }).click()
  const large = colleague.getByRole('dialog').getByRole('img', { name: 'pallet.png' })
  // `naturalWidth` is 0 until the image has loaded, hence the polling. Reaching 800 shows that the
  // dialog has the picture in full size and not a reduced one.
  await expect.poll(() => large.evaluate(image => (image as HTMLImageElement).naturalWidth)).toBe(800)
  await colleague.keyboard.press('ArrowRight')
  await expect(colleague.getByRole('dialog', { name: 'ramp.png' })).toBeVisible()
  // Going back closes the dialog only: the contact's page with its notes must still be there.
  await colleague.goBack()
  await expect(colleague.getByRole('dialog')).toHaveCount(0)
  await expect(newest).toBeVisible()

  await notes.first().getByRole('button', { name: 'Edit' }).click()
  await expect(page.locator('#note-div-edit')).toHaveValue(text)
  await page.locator('#note-div-edit').fill('Needs 50 pallets')
  await page.getByRole('button', { name: 'Delete: offer.pdf' }).click()
  await page.locator('.edit_form_notes').click()
  // The edit is checked in the other browser, too: the text is replaced, the picture kept and the
  // removed file gone.
  await expect(theirs.first()).toContainText('Needs 50 pallets')
  await expect(theirs.first().getByRole('link', { name: 'pallet.png' })).toBeVisible()
  await expect(theirs.first().getByRole('link', { name: 'offer.pdf' })).toBeHidden()

  await notes.first().getByRole('button', { name: 'Delete' }).click()
  // The first press only asks; the button of the same name inside the dialog deletes.
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await expect(theirs).toHaveCount(1)
  await expect(theirs).toContainText('An older note')
  // Deleting the note must also take away the record of its picture, not just the link to it.
  expect(app.find(Files, { name: 'pallet.png' })).toEqual([])
})

test('a look elsewhere or a lost back-end costs nothing that was written, however much it is', async ({ app }) => {
  addContact(app)
  const page = await app.signIn('demo')
  const notes = await openNotes(page)
  await expect(page.getByText('No notes')).toBeVisible()
  // 14 characters 7000 times, less the last space, make 97,999 characters. As `Ə` and `ı` take two
  // bytes each in UTF-8, that is 111,999 bytes.
  const text = 'Ətraflı qeyd. '.repeat(7000).trim()
  await page.locator('#note-div').fill(text)
  await page.locator('#tags_note').fill('Warehouse')
  await page.locator('#notesFileInput').setInputFiles(await picture('ramp.png'))
  await expect(page.getByText('Upload was successful')).toBeVisible()
  // Leaves by a link inside the app and returns through the history, without sending anything. The
  // text and the uploaded picture have to outlive the form that held them.
  await page.getByRole('link', { name: 'Contacts' }).click()
  await expect(page.locator('#note-div')).toBeHidden()
  await page.goBack()
  await expect(page.locator('#note-div')).toHaveValue(text)
  await expect(page.getByText('ramp.png')).toBeVisible()

  await app.stopBackend()
  await page.locator('.add_comment').click()
  await expect(page.getByText(/The connection was lost/)).toBeVisible()
  await expect(page.locator('#note-div')).toHaveValue(text)
  await expect(page.getByText('Warehouse', { exact: true })).toBeVisible()
  // Chosen while the back-end is down, so it cannot be uploaded yet. It comes without a type and
  // is still expected among `files` below, not among `images`.
  await page.locator('#notesFileInput').setInputFiles({ name: 'a.pdf', mimeType: '', buffer: Buffer.from('%PDF-1.4') })

  // The file waits for the connection, and the note for the file.
  await app.startBackend()
  // `:not([disabled])` makes the click wait until the button can be used again.
  await page.locator('.add_comment:not([disabled])').click()
  await expect(notes).toHaveCount(1)
  // One id in each list: `a.pdf` under `files` and `ramp.png` under `images`. The text must be
  // stored whole, although the page shows it shortened until "Show more" is pressed.
  expect(app.find(Notes, { contact_id })).toMatchObject([
    { text, files: [expect.any(String)], images: [expect.any(String)] },
  ])
  await expect(notes).not.toContainText(text)
  await notes.getByRole('button', { name: 'Show more' }).click()
  await expect(notes).toContainText(text)
})

test('a note whose answer got lost is stored once, and the next one is another note', async ({ app }) => {
  addContact(app)
  const page = await app.signIn('demo')
  const loseAnswers = await losingAnswers(page)
  await page.reload()
  const notes = await openNotes(page)
  await expect(page.getByText('No notes')).toBeVisible()
  await page.locator('#note-div').fill('He takes the price.')
  await page.locator('#tags_note').fill('Expo')
  loseAnswers(true)
  await page.locator('.add_comment').click()
  const stored = () => app.find(Notes, { contact_id }).map(({ text }) => text)
  // The note has to be in the store before the back-end stops. Then it is surely the answer that
  // got lost and not the note itself.
  await expect.poll(stored).toEqual(['He takes the price.'])
  await app.stopBackend()
  await expect(page.getByText(/The connection was lost/)).toBeVisible()
  await expect(page.locator('#note-div')).toHaveValue('He takes the price.')

  loseAnswers(false)
  // Nobody presses the add button again: the page has to settle the lost note by itself, empty the
  // field and show the note.
  await app.startBackend(page)
  await expect(notes).toContainText('Expo')
  await expect(page.locator('#note-div')).toHaveValue('')
  await page.locator('#note-div').fill('Call back on Monday.')
  await page.locator('.add_comment').click()
  await expect(notes).toHaveCount(2)
  // Sorted, so that the order of the store does not matter. Exactly two texts mean that the first
  // was not stored a second time; the single tag below shows the same for `Expo`.
  expect(stored().sort()).toEqual(['Call back on Monday.', 'He takes the price.'])
  expect(app.find(Tags, { name: 'Expo' })).toHaveLength(1)
})

test('what is typed on while a note is on its way is the next one', async ({ app }) => {
  addContact(app)
  const page = await app.signIn('demo')
  const delayAnswers = await delayingAnswers(page)
  await page.reload()
  const notes = await openNotes(page)
  await page.locator('#note-div').fill('He takes the price.')
  delayAnswers(true)
  await page.locator('.add_comment').click()
  await expect.poll(() => app.find(Notes, { contact_id })).toHaveLength(1)
  await page.locator('#note-div').press('End')
  // Added to the text that was sent, this makes "He takes the price. Call back". Once the answer
  // is in, only what came later may remain, without the space in front.
  await page.locator('#note-div').pressSequentially(' Call back')
  delayAnswers(false)
  await expect(notes).toContainText('He takes the price.')
  await expect(page.locator('#note-div')).toHaveValue('Call back')
})

test('each page shows five more; what is typed into an older one survives newer notes and its deletion', async ({
  app,
}) => {
  // Twelve notes, five to a page: days 12 to 8 are shown first, so `notes.last()` below is "Note
  // of day 8.".
  addContact(
    app,
    Array.from({ length: 12 }, (_, day) => `Note of day ${day + 1}.`),
  )
  const page = await app.signIn('demo')
  const notes = await openNotes(page)
  await expect(notes).toHaveCount(5)
  await notes.last().getByRole('button', { name: 'Edit' }).click()
  await page.locator('#note-div-edit').fill('Half a sen')

  const colleague = await app.signIn('manager')
  await openNotes(colleague)
  await colleague.locator('#note-div').fill('Breaking news')
  await colleague.locator('.add_comment').click()
  // The new note makes day 8 the sixth by age, beyond the first five. Its open form must keep the
  // half-typed text all the same.
  await expect(notes.first()).toContainText('Breaking news')
  await expect(page.locator('#note-div-edit')).toHaveValue('Half a sen')

  // Taken straight from the store while the form is open, as if somebody else had deleted it.
  // Saving then has to explain itself and leave the text in place.
  app.remove(Notes, app.find(Notes, { text: 'Note of day 8.' }))
  await page.locator('.edit_form_notes').click()
  await expect(page.getByText(/This note has been deleted/)).toBeVisible()
  await expect(page.locator('#note-div-edit')).toHaveValue('Half a sen')
  await page.locator('.setEditedNotesId').click()

  await page.getByRole('button', { name: '3', exact: true }).click()
  // Twelve notes, one added and one removed, leave twelve. Page 3 reaches up to fifteen and so
  // shows them all, down to day 1.
  await expect(notes).toHaveCount(12)
  await expect(notes.last()).toContainText('Note of day 1.')
})
