/*
 * Holds down what ends up inside exported files, not just what the writers are called with. The
 * CSV cases compare the complete text of the file, the Excel case unzips the workbook and looks
 * into its XML, and the last two call `sheetOf` and `jsonFlatten` directly.
 */
import { unzipSync } from 'fflate'
import { expect, test } from 'vitest'
import { fileWriters, jsonFlatten, sheetOf } from './writers'

// The third entry is the raw cell, quoting included: "=1+1" gets an apostrophe in front and then
// CSV quotes around both.
test.each<[string, string | number | string[], string]>([
  ['Quliyeva, Aysel "Ayka"', 'Quliyeva, Aysel "Ayka"', '"Quliyeva, Aysel ""Ayka"""'],
  ['ə', 'Gəncə', 'Gəncə'],
  ['a list', ['VIP', 'Sərgi'], 'VIP, Sərgi'],
  ['a semicolon', 'bir; iki', '"bir; iki"'],
  ['a formula', '=1+1', `"'=1+1"`],
  ['another one', '+HYPERLINK("x")', `"'+HYPERLINK(""x"")"`],
  ['phone numbers', ['+994 50 123-45-67', '(012) 555'], '+994 50 123-45-67, (012) 555'],
  ['a number that would be calculated', '+994-50-123-45-67', '+994 50 123 45 67'],
  ['a number that would lose its zero', ['0120141155'], '012 014 11 55'],
  ['numbers that would be rounded', ['+994501234567', '994501234567'], '+994 50 123 45 67, 994 50 123 45 67'],
  ['a foreign number', ['+79031234567'], '+7903 123 45 67'],
  ['a year among tags', ['2026'], '2026'],
  ['a tax number', '0014010420', '"=""0014010420"""'],
  ['a card number', '4169738812345678', '"=""4169738812345678"""'],
  ['a barcode', '2000140000147', '2000140000147'],
  ['a number', -12.5, '-12,5'],
  ['nothing', [], ''],
])('CSV: %s', async (_what, value, cell) => {
  const { content } = await fileWriters.csv([{ Ad: 'Murad', Qeyd: value }], ['Ad', 'Qeyd'], [])
  const bytes = Buffer.from(await content.arrayBuffer())
  // The semicolon here and the comma in "-12,5" hold only while the language is not "en".
  expect(bytes.toString()).toBe(`\uFEFFAd;Qeyd\r\nMurad;${cell}`)
})

test('Excel: text stays text, numbers are numbers, dates are dates', async () => {
  const row = { Ad: '=1+1', Qiymət: 12.5, Doğum: '1991-03-14', Tarix: '2026-01-01 12:00', Qeyd: '2026-01-01' }
  const { content } = await fileWriters.excel([row], Object.keys(row), ['Doğum', 'Tarix'])
  const files = unzipSync(new Uint8Array(await content.arrayBuffer()))
  const sheet = new TextDecoder().decode(files['xl/worksheets/sheet1.xml'])
  const texts = new TextDecoder().decode(files['xl/sharedStrings.xml'])
  expect(sheet + texts).toContain('=1+1')
  expect(sheet).not.toContain('<f>')
  expect(sheet).toContain('<v>12.5</v>')
  // Excel counts days: 1991-03-14 is day 33311, and noon on 2026-01-01 is 46023.5.
  expect(sheet).toContain('<v>33311</v>')
  expect(sheet).toContain('<v>46023.5</v>')
  // Looks like a date, but `Qeyd` is not among the date columns, so it must stay a string.
  expect(texts).toContain('2026-01-01')
})

test('a list takes as many columns as its longest one, side by side', () => {
  const rows = [
    { Ad: 'Aysel', Telefon: [], Teq: [], Poçt: ['a@b.az'] },
    { Ad: 'Murad', Telefon: ['050', '055'], Teq: [], Poçt: ['m@b.az'] },
  ]
  // Two phones at most make two columns, filled with null for Aysel; `Teq` is empty in both rows
  // and keeps one column under its plain name.
  expect(sheetOf(rows, ['Ad', 'Telefon', 'Teq', 'Poçt'])).toEqual({
    titles: ['Ad', 'Telefon[0]', 'Telefon[1]', 'Teq', 'Poçt[0]'],
    lines: [
      ['Aysel', null, null, null, 'a@b.az'],
      ['Murad', '050', '055', null, 'm@b.az'],
    ],
  })
})

test('nested values are named by their path', () =>
  expect(
    jsonFlatten({ name: 'x', phones: [{ number: 5 }], tagIds: [], at: new Date('2026-01-01T08:05:00Z'), more: {} }),
  ).toEqual({ name: 'x', 'phones[0].number': 5, tagIds: [], at: '2026-01-01 12:05', more: {} }))
