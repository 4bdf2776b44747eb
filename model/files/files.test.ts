/*
 * Checks which uploads are refused and with which text key, how the first bytes tell a picture,
 * and how sizes read in three languages.
 */
import type { LanguageCode } from 'model/platform/reference'
import { expect, test } from 'vitest'
import { formatBytes, isPicture, type UploadCollection, uploadRefusal } from './files'

const megabyte = 1024 * 1024

// The limits themselves still pass: 25 * 1024 * 1024 is 26214400, and one byte more is refused.
// Size is checked before type, so the GIF of 30 MB is called too big. "a.json" fails because its
// extension contains "js".
test.each<[UploadCollection, string, number, string | undefined]>([
  ['notes_images', 'a.PNG', 26214400, undefined],
  ['notes_images', 'a.png', 26214401, 'invalidPhotoSize'],
  ['product_images', 'a.gif', 10, 'invalidPhotoType'],
  ['product_images', 'a.gif', 30 * megabyte, 'invalidPhotoSize'],
  ['product_images', 'a.jpg.html', 10, 'invalidPhotoType'],
  ['product_images', 'a.xpng', 10, 'invalidPhotoType'],
  ['profile_images', 'a.jpeg', 26214401, 'invalidProfilePhotoSize'],
  ['task_file', 'a.anything', 25742875, undefined],
  ['task_file', 'a', 25742876, 'invalidSize'],
  ['email_attachments', 'a.json', 10, 'invalidType'],
  ['email_attachments', 'a.EXE', 10, 'invalidType'],
  ['email_attachments', 'a.exe. ', 10, 'invalidType'],
  ['email_attachments', 'a.pdf', 20 * megabyte, undefined],
  ['import_files', 'a.CSV', 10, undefined],
  ['import_files', 'a.xlsx', 10, 'invalidType'],
])('%s: %s of %d bytes: %s', (collection, name, size, key) =>
  expect(uploadRefusal(collection, { name, size }, true)?.key).toBe(key),
)

test('a refusal says how much an import may hold', () =>
  expect(uploadRefusal('import_files', { name: 'a.csv', size: 11 * megabyte }, true)).toEqual({
    key: 'invalidSizeNumber',
    values: { num: 10 },
  }))

// This file would pass the rules of `task_file`, so the refusal comes from the login alone.
test('nobody uploads without a login', () =>
  expect(uploadRefusal('task_file', { name: 'a', size: 1 }, false)?.key).toBe('icaze_yoxdur'))

// The same bytes pass as `notes_file`, whose rule asks for no picture. An empty array has no byte
// to match, so it is no picture either.
test('a page with the name of a picture is no picture', () => {
  const start = new TextEncoder().encode('<html>')
  expect(uploadRefusal('notes_images', { name: 'a.png', size: 6, start }, true)?.key).toBe('invalidPhotoType')
  expect(uploadRefusal('notes_file', { name: 'a.png', size: 6, start }, true)).toBeUndefined()
  expect(isPicture(Uint8Array.of(0xff, 0xd8, 0xff, 0xe0))).toBe(true)
  expect(isPicture(new Uint8Array())).toBe(false)
})

// 0 decimals count as not given and become 2, hence 1.53 and not 2. Zero bytes skip the logarithm,
// and "25.0" loses its zero when it becomes a number again.
test.each([
  [0, undefined, '0 Bytes'],
  [1024, undefined, '1 KB'],
  [1_600_000, 0, '1.53 MB'],
  [26_214_399, 1, '25 MB'],
  [15, 1, '15 bayt', 'az'],
  [1_600_000, 1, '1,5 MB', 'az'],
  [15, 1, '15 Б', 'ru'],
  [1_600_000, 1, '1,5 МБ', 'ru'],
] as const)('%d bytes, %s decimals: %s', (size, decimals, text, language?: LanguageCode) =>
  expect(formatBytes(size, decimals, language)).toBe(text),
)
