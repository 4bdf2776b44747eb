/*
 * Checks `readCsv` from the raw bytes of a file to the columns, rows and faults it reports. Most
 * cases go through `cellsOf`, which turns the result into a plain grid with the names on top, so
 * that an expectation looks like the sheet itself. Line numbers, first values and faults do not
 * show in that grid and have tests of their own below.
 */
import { expect, test } from 'vitest'
import { readCsv } from './csv'

/**
 * `TextEncoder` writes UTF-8 only, which is why other encodings are built separately.
 */
const bytes = (text: string) => new TextEncoder().encode(text)
/** What programs save that know no Unicode; they have a question mark for other letters. */
function inCodePage(name: string, text: string) {
  // The platform can decode old code pages but not encode them. Decoding all 256 bytes gives a
  // table in which a letter's position is its byte; this works only where one byte is one letter.
  const letters = new TextDecoder(name).decode(Uint8Array.from({ length: 256 }, (_, code) => code))
  // In windows-1254 "ə" has no place and becomes 0x3f, hence "Şirk?t" in the Turkish case.
  return Uint8Array.from(text, letter => (letters.includes(letter) ? letters.indexOf(letter) : 0x3f))
}
const russian = 'windows-1251'
const turkish = 'windows-1254'

const cellsOf = (file: string | Uint8Array) => {
  const { columns, rows } = readCsv(typeof file === 'string' ? bytes(file) : file)
  // Cells are picked by the column's `index`, so columns that were dropped vanish from the rows
  // too, and cells left out at the end show as ''. A file without columns gives [[]].
  return [columns.map(({ name }) => name), ...rows.map(({ cells }) => columns.map(({ index }) => cells[index] ?? ''))]
}

// Each case has a title, the file and the grid expected. In the one with repeated names, the
// second "Phone" takes "Phone (2)", so the column really called that becomes "Phone (2) (2)". The
// one with a broken letter stays UTF-8 because whole letters outside ASCII outnumber the broken
// one.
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
    'a title over the list',
    'Müştərilər siyahısı\n\nAd;Telefon\nAli Vəli;0501110001\n',
    [
      ['Ad', 'Telefon'],
      ['Ali Vəli', '0501110001'],
    ],
  ],
  [
    'a title over the list, as Excel saves it',
    'Müştərilər siyahısı;;\n24.12.2026;;\nAd;Telefon;Qeyd\nAli Vəli;0501110001;\nAysel;0501110002;VIP\n',
    [
      ['Ad', 'Telefon', 'Qeyd'],
      ['Ali Vəli', '0501110001', ''],
      ['Aysel', '0501110002', 'VIP'],
    ],
  ],
  [
    'a title over names with many figures',
    'Müştərilər\n\nAd;Telefon (050/055/070)\nAli Vəli;0501110001\n',
    [
      ['Ad', 'Telefon (050/055/070)'],
      ['Ali Vəli', '0501110001'],
    ],
  ],
  [
    'no names of columns',
    'Ali Vəli;0501110001\nAysel;0501110002\n',
    [
      ['Column 1', 'Column 2'],
      ['Ali Vəli', '0501110001'],
      ['Aysel', '0501110002'],
    ],
  ],
  [
    'a title, and no names of columns',
    'Müştərilər\n\nAli Vəli;0501110001\n',
    [
      ['Column 1', 'Column 2'],
      ['Ali Vəli', '0501110001'],
    ],
  ],
  [
    'commas between semicolons',
    'Ad;Telefon (ev, iş)\nAli;050, 012\nAysel;051\n',
    [
      ['Ad', 'Telefon (ev, iş)'],
      ['Ali', '050, 012'],
      ['Aysel', '051'],
    ],
  ],
  [
    'a column without a name',
    'Ad;\nAli;050 111 00 01\n',
    [
      ['Ad', 'Column 2'],
      ['Ali', '050 111 00 01'],
    ],
  ],
  [
    'short names in Russian',
    inCodePage(russian, 'Имя;Город\nКим А;Уфа\n'),
    [
      ['Имя', 'Город'],
      ['Ким А', 'Уфа'],
    ],
  ],
  [
    'Russian as DOS wrote it',
    inCodePage('ibm866', 'Имя;Город\nЛев Рублёв;Уфа\n'),
    [
      ['Имя', 'Город'],
      ['Лев Рублёв', 'Уфа'],
    ],
  ],
  [
    'Turkish words with many letters of their own',
    inCodePage(turkish, 'Ad;Şirkət\nGünay Çoban;Gün Işığı\n'),
    [
      ['Ad', 'Şirk?t'],
      ['Günay Çoban', 'Gün Işığı'],
    ],
  ],
  [
    'one broken letter among whole ones',
    Uint8Array.of(...bytes('Ad\nGünay\nAysel Quliyeva Şəki'), 0xff),
    [['Ad'], ['Günay'], ['Aysel Quliyeva Şəki\uFFFD']],
  ],
  ['nothing', '\uFEFF\r\n', [[]]],
])('%s', (_what, file, cells) => expect(cellsOf(file)).toEqual(cells))

test('rows keep the numbers that a spreadsheet gives them', () => {
  const { rows, columns } = readCsv(bytes('\nAd,Qeyd\n"Aysel\nQuliyeva",\n,\nMurad,yeni\n'))
  // The blank first line counts as 1 and the names as 2. Aysel's cell spans two lines of text but
  // is one row, 3; the row with only a comma is 4 and is left out, yet Murad is still 5.
  expect(rows.map(({ line }) => line)).toEqual([3, 5])
  // Aysel's second cell is empty, so the first value of that column comes from Murad's row.
  expect(columns.map(({ value }) => value)).toEqual(['Aysel\nQuliyeva', 'yeni'])
})

// The unquoted comma gives three cells under two names. The open quotation mark swallows the rest
// of the text, so there is a single fault, on the row where it opens.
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
