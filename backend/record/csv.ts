import papaparse from 'papaparse'

export interface CsvColumn {
  /** What the file calls it; repeated and blank names get a number. */
  name: string
  /** What stands in it first, so that somebody can tell what it holds. */
  value: string
  /** Its place among the cells of a row. */
  index: number
}

export interface CsvRow {
  /** A spreadsheet numbers it so, the row of names being the first. */
  line: number
  cells: string[]
}

/** Why the file cannot be read: every cell after such a place may belong elsewhere. */
export interface CsvFault {
  kind: 'columns' | 'quotes'
  line: number
}

interface CsvFile {
  columns: CsvColumn[]
  rows: CsvRow[]
  faults: CsvFault[]
  /** Why it is no list of customers at all: longer or wider than any, or no text. */
  refusal?: 'importTooLarge' | 'invalidType'
}

const largest = { rows: 100_000, columns: 500, lettersInRow: 50_000 }

/** Reads what spreadsheets of every country write: any code page, comma, semicolon or tab, cells left out at the end. */
export function readCsv(bytes: Uint8Array): CsvFile {
  const whole = decoded(bytes).replace(/\r\n?/g, '\n')
  // Excel hides this line, and counts the rows without it.
  const [hint = '', named] = /^sep=(.)\n/i.exec(whole) ?? []
  const text = whole.slice(hint.length)
  // An Excel sheet that was only given another name.
  if (text.slice(0, 1000).includes('\0')) return { columns: [], rows: [], faults: [], refusal: 'invalidType' }
  const { delimiter, firstLine, names } = layoutOf(text, named)
  const rows: CsvRow[] = []
  const faults: CsvFault[] = []
  let head = names
  let line = 0
  let isTooLarge = false
  papaparse.parse<string[]>(text, {
    newline: '\n',
    delimiter,
    // The fast mode cuts the whole text into lines first, and ten million of them take a gigabyte.
    fastMode: false,
    step({ data, errors }, parser) {
      line++
      const cells = data.slice(0, data.findLastIndex(cell => cell.trim()) + 1).map(plain)
      if (cells.length === 0 || line < firstLine) return
      const isOpen = errors.some(({ type }) => type === 'Quotes')
      if (isOpen) faults.push({ kind: 'quotes', line })
      else if (head && cells.length > head.length) faults.push({ kind: 'columns', line })
      // What an open quotation mark has swallowed is not the row's own.
      const isLong = !(isOpen && head) && cells.reduce((sum, { length }) => sum + length, 0) > largest.lettersInRow
      isTooLarge = isLong || cells.length > largest.columns || rows.length === largest.rows
      if (isTooLarge) parser.abort()
      else if (head) rows.push({ line, cells })
      // Its empty cells count: a column without a name may have values.
      else head = data.map(plain)
    },
  })
  if (isTooLarge) return { columns: [], rows, faults, refusal: 'importTooLarge' }
  return { columns: head ? columnsOf(head, rows) : [], rows, faults }
}

/** What nobody sees: marks that phones put around numbers, and what spreadsheets put around texts and behind numbers. */
const marks = /[\u00AD\u200B\u200E\u200F\u202A-\u202E\u2060\u2066-\u2069\uFEFF]/g
// A file may have millions of cells, and most have none of it.
const mayNeedCleaning = /[^\0-\x7F]|^\s*['=\d]/

const plain = (cell: string) =>
  mayNeedCleaning.test(cell)
    ? cell
        .replace(marks, '')
        .replaceAll('\u00A0', ' ')
        .trim()
        .replace(/^="(.*)"$/, '$1')
        .replace(/^'(?=[=@+-]|[\d\s()-]+$)/, '')
        .replace(/^(\d{7,})[.,]0+$/, '$1')
        // Java writes large numbers so, with all their digits; Excel has a plus there, and rounds them.
        .replace(/^\d\.\d+E([7-9]|1[0-4])$/, number => String(Number(number)))
    : cell.trim()

function columnsOf(head: string[], rows: CsvRow[]): CsvColumn[] {
  const firstValues: string[] = []
  for (const { cells } of rows) for (const [index, cell] of cells.entries()) firstValues[index] ||= cell
  // Spreadsheets write empty columns behind the last one.
  const used = head.slice(0, Math.max(firstValues.length, head.findLastIndex(Boolean) + 1))
  return numbered(used)
    .map((name, index) => ({ name, value: firstValues[index] ?? '', index }))
    .filter(({ value, index }) => value || head[index])
}

/** A file on its way to another thread, which would stand still if it had to copy and unpack all rows at once. */
export interface PackedCsv extends Omit<CsvFile, 'rows'> {
  rowCount: number
  /** Each the JSON of some rows: few enough to be stored in one go. */
  portions: Uint8Array[]
}

const portion = { rows: 50, letters: 10_000 }

export function packed({ rows, ...file }: CsvFile): PackedCsv {
  const portions: Uint8Array[] = []
  const encoder = new TextEncoder()
  let waiting: string[] = []
  let letters = 0
  for (const [index, row] of rows.entries()) {
    const json = JSON.stringify(row)
    waiting.push(json)
    letters += json.length
    if (waiting.length < portion.rows && letters < portion.letters && index < rows.length - 1) continue
    portions.push(encoder.encode(`[${waiting}]`))
    waiting = []
    letters = 0
  }
  return { ...file, rowCount: rows.length, portions }
}

/** Each name once, so that two columns called "Phone" can be told apart: "Phone", "Phone (2)", "Column 3". */
export function numbered(names: string[]): string[] {
  const taken = new Set<string>()
  const counts = new Map<string, number>()
  return names.map((given, index) => {
    const name = given || `Column ${index + 1}`
    let unique = name
    let count = counts.get(name) ?? 1
    while (taken.has(unique)) unique = `${name} (${++count})`
    counts.set(name, count)
    taken.add(unique)
    return unique
  })
}

const looked = 20
/** Phone numbers, dates and addresses: no column is called so, but one may be "Phone (050/055/070)". */
const noName = /\w@\w|^[^\p{L}\d]*\d([^\p{L}\d]{0,3}\d){6}/u

interface Layout {
  delimiter: string
  firstLine: number
  /** Blank ones where the list begins with its first entry. */
  names?: string[]
}

/**
 * Programs write as many cells in each line, so the right delimiter parts most lines alike. A title may stand above the
 * names of the columns: it fills fewer cells than the lines usually do.
 */
function layoutOf(text: string, named?: string): Layout {
  const start = text.slice(0, largest.lettersInRow)
  const [first, ...others] = (named ? [named] : [';', '\t', ',']).map(delimiter => {
    const { data } = papaparse.parse<string[]>(start, { delimiter, newline: '\n', preview: looked, fastMode: false })
    const lines = data.map(cells => ({ cells, filled: cells.filter(cell => cell.trim()).length }))
    const parted = lines.filter(({ cells }) => cells.length > 1)
    return { delimiter, lines, alike: mostCommon(parted.map(({ cells }) => cells.length)).count }
  })
  const { delimiter, lines } = others.reduce((best, other) => (other.alike > best.alike ? other : best), first!)
  const { value: usual } = mostCommon(lines.flatMap(({ filled }) => (filled > 1 ? filled : [])))
  const firstFull = lines.findIndex(({ filled }) => filled > 0 && filled >= usual)
  const head = [firstFull, lines.findIndex(({ filled }) => filled > 0)].find(index => {
    const cells = lines[index]?.cells ?? []
    return cells.length >= Math.min(usual, 2) && !cells.some(cell => noName.test(cell))
  })
  if (head !== undefined) return { delimiter, firstLine: head + 1 }
  const width = Math.max(...lines.map(({ cells }) => cells.length))
  return { delimiter, firstLine: firstFull + 1, names: Array<string>(width).fill('') }
}

/** Where several are as common, the smallest one. */
function mostCommon(numbers: number[]): { value: number; count: number } {
  const counts = new Map<number, number>()
  for (const value of numbers.toSorted((a, b) => a - b)) counts.set(value, (counts.get(value) ?? 0) + 1)
  return [...counts].reduce((best, [value, count]) => (count > best.count ? { value, count } : best), {
    value: 0,
    count: 0,
  })
}

/** Few programs say in which code page they write. A letter that is broken in one place spoils no other one. */
function decoded(bytes: Uint8Array): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder('utf-16le').decode(bytes)
  const text = new TextDecoder('utf-8').decode(bytes)
  const count = (letters: RegExp) => text.match(letters)?.length ?? 0
  if (!text.includes('\uFFFD') || count(/\uFFFD/g) <= count(/[^\0-\x7F\uFFFD]/g)) return text
  // The old code pages of Windows. In Cyrillic, words with high letters have no Latin ones beside them.
  const words = new TextDecoder('latin1').decode(bytes).match(/[A-Za-z\x80-\xFF]+/g) ?? []
  const foreign = words.filter(word => /[\x80-\xFF]/.test(word))
  const most = (letters: RegExp) => foreign.filter(word => letters.test(word)).length > foreign.length / 2
  if (!most(/^[^A-Za-z]+$/)) return new TextDecoder('windows-1254').decode(bytes)
  // Excel's "CSV (MS-DOS)" has its small letters where Windows has none.
  return new TextDecoder(most(/[\xA0-\xAF]/) ? 'ibm866' : 'windows-1251').decode(bytes)
}
