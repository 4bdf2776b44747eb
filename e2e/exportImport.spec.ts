/*
 * Takes contacts out as files and brings contacts and companies in, through the dialogs that a
 * user sees. Exported files are opened and their rows counted against the list on the page.
 * Imported files are made up in memory, their columns are matched to fields, and the outcome is
 * read from the dialog and the list. The store is used directly to empty the contacts and to see
 * whether an uploaded file is still kept.
 */
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { Contacts } from 'backend/contacts/kinds'
import { Files } from 'backend/files/kinds'
import { unzipSync } from 'fflate'
import { expect, rows, test, total } from './app'

const exportDialog = (page: Page) => page.getByRole('dialog', { name: 'Export data' })
const importDialog = (page: Page) => page.getByRole('dialog', { name: 'Import' })

/** Presses the button of the dialog and gives the text of the file that comes. */
async function exported(page: Page, read: (file: Buffer) => string) {
  // The wait for the download begins before the press, otherwise a quick file could come before
  // anybody listens.
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    exportDialog(page).getByRole('button', { name: 'Export' }).click(),
  ])
  await expect(exportDialog(page)).toHaveCount(0)
  // path() waits until the download is complete. How the bytes become text is left to read, since
  // CSV is plain text and an Excel file is packed.
  return { name: download.suggestedFilename(), text: read(readFileSync(await download.path())) }
}

test('what was searched for leaves as CSV, ticked rows as an Excel sheet', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await page.locator('#c-button--slide-right').click()
  await page.getByLabel('Contact name and surname').fill('aysel')
  // Until the search takes effect the title still counts all 420 contacts, and found would be the
  // wrong number.
  await expect(total(page)).not.toHaveText('Contacts 420')
  const found = Number((await total(page).textContent())!.replace('Contacts', ''))
  await page.keyboard.press('Escape')

  await page.locator('#export').click()
  await exportDialog(page).getByRole('checkbox', { name: 'Responsible user' }).uncheck()
  const csv = await exported(page, file => file.toString())
  // The first line is the head and the others are rows. A line break at the very end would give
  // one empty line too many and fail the count.
  const [head, ...lines] = csv.text.split('\r\n')
  expect(csv.name).toBe('export.csv')
  // The file begins with a byte order mark, by which Excel recognises UTF-8 and shows the special
  // letters correctly.
  expect(head).toMatch(/^\uFEFFContact name and surname,Category,/)
  expect(lines).toHaveLength(found)
  for (const line of lines) expect(line).toContain('Aysel')

  const name = (await rows(page).first().getByRole('link').first().textContent())!
  await rows(page).first().getByRole('checkbox').check()
  await page.locator('#export').click()
  await expect(exportDialog(page).getByText('1 selected')).toBeVisible()
  await expect(exportDialog(page).getByRole('combobox')).toHaveCount(1)
  await exportDialog(page).getByLabel('Format').selectOption('Excel')
  const excel = await exported(page, file => {
    // An xlsx file is a zip archive. Cell texts lie in the shared strings and the rows in the
    // sheet, so both parts are read and put together.
    const sheet = unzipSync(file)
    return ['xl/sharedStrings.xml', 'xl/worksheets/sheet1.xml'].map(part => Buffer.from(sheet[part]!)).join()
  })
  expect(excel.name).toBe('export.xlsx')
  expect(excel.text).toContain(name)
  // One row for the head and one for the ticked contact, although the search still shows more.
  expect(excel.text.match(/<row /g)).toHaveLength(2)
})

test('where there are no rows there is no file', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await page.locator('#export').click()
  // The contacts disappear after the dialog has opened, so it is the export itself that finds
  // nothing.
  app.remove(Contacts, app.find(Contacts))
  // Compares two different words on purpose: a download of whatever kind fails the test.
  page.on('download', () => expect('a file').toBe('none'))
  await exportDialog(page).getByRole('button', { name: 'Export' }).click()
  await expect(page.locator('.toast--warning')).toHaveText('No information')
  await expect(exportDialog(page).getByLabel('Format')).toBeVisible()
})

/**
 * The type is text/csv whatever the name says, so a refused "companies.xlsx" cannot be refused for
 * its type.
 */
const file = (name: string, text: string | Buffer) => ({ name, mimeType: 'text/csv', buffer: Buffer.from(text) })
const targetOf = (page: Page, column: string) => importDialog(page).getByLabel(`Match columns to fields: ${column}`)

test('people come in from a file, and a row with a fault is named', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await page.locator('#import').click()
  // The head names "Telefon" twice, some rows are shorter than the head, one has a day that does
  // not exist and the last has a surname only.
  const lines = [
    'Ad;Soyad;Telefon;Telefon;Doğum günü;Şirkət',
    'Aysel;Nərimanlı;050 123 45 67;012 555 01 23;14.03.1991;Heç kim MMC',
    'Murad;Nərimanlı;055 765 43 21;;31.02.1990',
    'Lalə;Nərimanlı;;012 555 01 24;',
    ';Nərimanlı;;;;Heç kim MMC',
  ]
  await importDialog(page)
    .locator('[type=file]')
    .setInputFiles(file('people.csv', lines.join('\r\n')))
  const begin = importDialog(page).getByRole('button', { name: 'Import' })
  // Pressed before the columns are matched, to see that the missing field is named and nothing
  // begins.
  await begin.click()
  await expect(page.getByText('Contact name and surname is required')).toBeVisible()

  await targetOf(page, 'Ad').selectOption('Contact name and surname')
  // Two columns may go to the name and are joined, so "Aysel" and "Nərimanlı" become "Aysel
  // Nərimanlı".
  await targetOf(page, 'Soyad').selectOption('Contact name and surname')
  // The label also matches "Telefon (2)", the name given to the second column of that title, hence
  // first().
  await targetOf(page, 'Telefon').first().selectOption('Mobile phone')
  await targetOf(page, 'Telefon (2)').selectOption({ value: 'phones city' })
  await targetOf(page, 'Doğum günü').selectOption('Birthday')
  // A birthday can come from one column only, so once it is taken the other columns no longer
  // offer it.
  await expect(targetOf(page, 'Şirkət').getByRole('option', { name: 'Birthday' })).toHaveCount(0)
  await targetOf(page, 'Şirkət').selectOption('Company name')
  const format = importDialog(page).getByLabel('Date format')
  // Without a year the format is turned down. In the next one the small "mm" is accepted for the
  // month.
  await format.fill('DD.mm')
  await expect(format).toHaveAccessibleDescription('Enter day, month and year, e.g. DD.MM.YYYY')
  await format.fill('DD.mm.YYYY')
  await expect(format).toHaveAccessibleDescription('(e.g. 24.12.1990)')
  await expect(importDialog(page).getByRole('status')).toContainText('Birthday is not a valid date (line 3)')
  // "Heç kim MMC" stands in two rows but is one company, so it counts once.
  await expect(targetOf(page, 'Şirkət')).toHaveAccessibleDescription('Unknown companies are added: 1')
  await begin.click()

  // Only Murad's row is left out. The other three come in, which makes 420 + 3 = 423 contacts
  // further down.
  await expect(importDialog(page)).toContainText('3 of 4')
  await expect(importDialog(page)).toContainText('Birthday is not a valid date (line 3)')
  // The result waits until somebody has read it.
  await page.reload()
  await page.locator('#import').click()
  await page.locator('#okImport').click()
  await expect(importDialog(page)).toHaveCount(0)
  await expect(total(page)).toHaveText('Contacts 423')
  const aysel = rows(page).filter({ hasText: 'Aysel Nərimanlı' })
  // The list shows the mobile number, and "+1" stands for the second number from the other column.
  await expect(aysel).toContainText('050 123 45 67+1')
  await expect(aysel).toContainText('Heç kim MMC')
  await page.locator('#import').click()
  await expect(importDialog(page).getByText('Choose a file')).toBeVisible()
})

test('only CSV files of up to 10 MB are taken; the file before stays, until it is given up', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/companies')
  await page.locator('#import').click()
  const input = importDialog(page).locator('[type=file]')
  await input.setInputFiles(file('companies.csv', 'Company\nNar MMC'))
  await expect(targetOf(page, 'Company')).toBeVisible()

  await input.setInputFiles(file('companies.xlsx', 'PK'))
  await expect(page.getByText('could not be uploaded: This file type is not allowed')).toBeVisible()
  // One megabyte above the limit.
  await input.setInputFiles(file('large.csv', Buffer.alloc(11 * 1024 * 1024, 'a')))
  await expect(page.getByText('The file is too large, the limit is 10 MB')).toBeVisible()
  // Neither refused file has pushed out the first one, whose column is still there to be matched.
  await expect(targetOf(page, 'Company')).toBeVisible()

  const stored = () => app.find(Files, { collection: 'import_files' })
  // The refused files have not been stored either.
  expect(stored()).toHaveLength(1)
  const group = importDialog(page).getByLabel('Who can see')
  await group.selectOption({ index: 1 })
  await page.locator('#closeImport').click()
  // Giving up the import also removes the uploaded file from the store.
  await expect.poll(stored).toHaveLength(0)
  // Who sees the one file says nothing of the next.
  await page.locator('#import').click()
  await input.setInputFiles(file('others.csv', 'Company\nHeyva MMC'))
  await expect(group).toHaveValue('none')
})
