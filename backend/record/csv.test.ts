import { expect, test } from 'vitest'
import { readCsv } from './csv'

const bytes = (text: string) => new TextEncoder().encode(text)
const cellsOf = (file: string | Uint8Array) => {
  const { columns, rows } = readCsv(typeof file === 'string' ? bytes(file) : file)
  return [columns.map(({ name }) => name), ...rows.map(({ cells }) => columns.map(({ place }) => cells[place] ?? ''))]
}

test.each<[string, string | Uint8Array, string[][]]>([
  [
    'commas, quotes and ə',
    'Ad,Şirkət\n"Quliyeva, ""Aysel""",Gəncə Mebel\n',
    [
      ['Ad', 'Şirkət'],
      ['Quliyeva, "Aysel"', 'Gəncə Mebel'],
    ],
  ],
  [
    'a byte-order mark, semicolons and Windows line ends',
    '\uFEFFAd;Qiymət\r\nAysel;1,5\r\nMurad;2,5\r\n',
    [
      ['Ad', 'Qiymət'],
      ['Aysel', '1,5'],
      ['Murad', '2,5'],
    ],
  ],
  [
    'tabs',
    'Ad\tTelefon\nAysel, xanım\t050\n',
    [
      ['Ad', 'Telefon'],
      ['Aysel, xanım', '050'],
    ],
  ],
  [
    'the delimiter that Excel wants to be told',
    'sep=|\nAd|Şirkət\nAysel|Nar, MMC\n',
    [
      ['Ad', 'Şirkət'],
      ['Aysel', 'Nar, MMC'],
    ],
  ],
  ['one column', 'Ad\nAysel\nMurad\n', [['Ad'], ['Aysel'], ['Murad']]],
  [
    'a cell too few',
    'Ad,Telefon\nAysel\nMurad,050\n',
    [
      ['Ad', 'Telefon'],
      ['Aysel', ''],
      ['Murad', '050'],
    ],
  ],
  [
    'repeated and blank names',
    'Phone,Phone,,Phone (2)\n1,2,3,4\n',
    [
      ['Phone', 'Phone (2)', 'Column 3', 'Phone (2) (2)'],
      ['1', '2', '3', '4'],
    ],
  ],
  ['empty columns behind the last one', 'Ad,,\nAysel,,\n', [['Ad'], ['Aysel']]],
  [
    'a line break in a cell',
    'Ad,Qeyd\nAysel,"bir\r\niki"\n',
    [
      ['Ad', 'Qeyd'],
      ['Aysel', 'bir\niki'],
    ],
  ],
  [
    'Unicode text',
    new Uint8Array(Buffer.from('\uFEFFAd\tŞəhər\nAysel\tGəncə', 'utf16le')),
    [
      ['Ad', 'Şəhər'],
      ['Aysel', 'Gəncə'],
    ],
  ],
  [
    'the Russian code page',
    Uint8Array.of(0xc8, 0xec, 0xff, 0x3b, 0x0a, 0xc0, 0xed, 0xed, 0xe0, 0x3b),
    [['Имя'], ['Анна']],
  ],
  ['the Turkish code page', Uint8Array.of(0x41, 0x64, 0x0a, 0xde, 0xfc, 0x6b, 0x72, 0xfc), [['Ad'], ['Şükrü']]],
  ['nothing', '\uFEFF\r\n', [[]]],
])('%s', (_what, file, cells) => expect(cellsOf(file)).toEqual(cells))

test('rows keep the numbers that a spreadsheet gives them', () => {
  const { rows, columns } = readCsv(bytes('\nAd,Qeyd\n"Aysel\nQuliyeva",\n,\nMurad,yeni\n'))
  expect(rows.map(({ line }) => line)).toEqual([3, 5])
  expect(columns.map(({ value }) => value)).toEqual(['Aysel\nQuliyeva', 'yeni'])
})

test.each([
  [
    'a name with a comma that nobody quoted',
    'Ad,Telefon\nAysel,050\nQuliyev, Murad,055\n',
    [{ kind: 'columns', line: 3 }],
  ],
  [
    'a quotation mark that does not close',
    'Ad,Telefon\nAysel,050\n"Murad,055\nLalə,070\n',
    [{ kind: 'quotes', line: 3 }],
  ],
])('%s makes the file unreadable', (_what, file, faults) => expect(readCsv(bytes(file)).faults).toEqual(faults))
