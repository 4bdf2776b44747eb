import papaparse from 'papaparse'

export interface CsvColumn {
  /** As the file calls it; repeated and blank names get a number. */
  name: string
  /** What stands in it first, so that somebody can tell what it holds. */
  value: string
  /** Its place among the cells of a row. */
  place: number
}

export interface CsvRow {
  /** As a spreadsheet numbers it, the row of names being the first. */
  line: number
  cells: string[]
}

/** Why the file cannot be read: every cell after such a place may belong elsewhere. */
export interface CsvFault {
  kind: 'columns' | 'quotes'
  line: number
}

export interface CsvFile {
  columns: CsvColumn[]
  rows: CsvRow[]
  faults: CsvFault[]
  /** Longer or wider than any list of customers; what is here is the beginning at most. */
  isTooLarge: boolean
}

const largest = { rows: 100_000, columns: 500, lettersInRow: 50_000 }

/** Reads what spreadsheets of every country write: any code page, comma, semicolon or tab, cells left out at the end. */
export function readCsv(bytes: Uint8Array): CsvFile {
  const whole = decoded(bytes).replace(/\r\n?/g, '\n')
  // Excel hides this line, and counts the rows without it.
  const [hint = '', named] = /^sep=(.)\n/i.exec(whole) ?? []
  const text = whole.slice(hint.length)
  const rows: CsvRow[] = []
  const faults: CsvFault[] = []
  let head: string[] | undefined
  let line = 0
  let isTooLarge = false
  papaparse.parse<string[]>(text, {
    newline: '\n',
    delimiter: named ?? delimiterOf(text),
    // The fast mode cuts the whole text into lines first, and ten million of them take a gigabyte.
    fastMode: false,
    step({ data, errors }, parser) {
      line++
      const cells = data.slice(0, data.findLastIndex(cell => cell.trim()) + 1).map(cell => cell.trim())
      if (cells.length === 0) return
      const isOpen = errors.some(({ type }) => type === 'Quotes')
      if (isOpen) faults.push({ kind: 'quotes', line })
      else if (head && cells.length > head.length) faults.push({ kind: 'columns', line })
      // What an open quotation mark has swallowed is not the row's own.
      const isLong = !(isOpen && head) && cells.reduce((sum, { length }) => sum + length, 0) > largest.lettersInRow
      isTooLarge = isLong || cells.length > largest.columns || rows.length === largest.rows
      if (isTooLarge) parser.abort()
      else if (head) rows.push({ line, cells })
      // Its empty cells count: a column without a name may have values.
      else head = data.map(cell => cell.trim())
    },
  })
  return { columns: isTooLarge || !head ? [] : columnsOf(head, rows), rows, faults, isTooLarge }
}

function columnsOf(head: string[], rows: CsvRow[]): CsvColumn[] {
  const firstValues: string[] = []
  for (const { cells } of rows) for (const [place, cell] of cells.entries()) firstValues[place] ||= cell
  // Spreadsheets write empty columns behind the last one.
  const used = head.slice(0, Math.max(firstValues.length, head.findLastIndex(Boolean) + 1))
  return numbered(used)
    .map((name, place) => ({ name, value: firstValues[place] ?? '', place }))
    .filter(({ value, place }) => value || head[place])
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
  for (const [place, row] of rows.entries()) {
    const json = JSON.stringify(row)
    waiting.push(json)
    letters += json.length
    if (waiting.length < portion.rows && letters < portion.letters && place < rows.length - 1) continue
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
  return names.map((given, place) => {
    const name = given || `Column ${place + 1}`
    let unique = name
    let count = counts.get(name) ?? 1
    while (taken.has(unique)) unique = `${name} (${++count})`
    counts.set(name, count)
    taken.add(unique)
    return unique
  })
}

/** The one that parts the names of the columns: further down, prices have commas too. */
function delimiterOf(text: string): string {
  const start = text.trimStart().slice(0, largest.lettersInRow)
  const parts = (delimiter: string) => papaparse.parse<string[]>(start, { delimiter, preview: 1 }).data[0]?.length ?? 0
  return [',', ';', '\t'].reduce((best, other) => (parts(other) > parts(best) ? other : best))
}

function decoded(bytes: Uint8Array): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder('utf-16le').decode(bytes)
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    // The old code pages of Windows. In Cyrillic whole words are made of high letters, in Turkish single ones.
    const isCyrillic = /[\xC0-\xFF]{4}/.test(new TextDecoder('latin1').decode(bytes))
    return new TextDecoder(isCyrillic ? 'windows-1251' : 'windows-1254').decode(bytes)
  }
}
