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
}

/** Reads what spreadsheets of every country write: any code page, comma, semicolon or tab, cells left out at the end. */
export function readCsv(bytes: Uint8Array): CsvFile {
  const whole = decoded(bytes).replace(/\r\n?/g, '\n')
  // Excel hides this line, and counts the rows without it.
  const [hint = '', named] = /^sep=(.)\n/i.exec(whole) ?? []
  const text = whole.slice(hint.length)
  const delimiter = named ?? delimiterOf(text)
  const { data, errors } = papaparse.parse<string[]>(text, { newline: '\n', delimiter })
  const [head, ...rows] = data
    .map((cells, place): CsvRow => ({ line: place + 1, cells: cells.map(cell => cell.trim()) }))
    .filter(({ cells }) => cells.some(Boolean))
  if (!head) return { columns: [], rows: [], faults: [] }

  const firstValues = head.cells.map(() => '')
  for (const { cells } of rows) for (const [place, cell] of cells.entries()) firstValues[place] ||= cell
  const columns = numbered(head.cells)
    .map((name, place) => ({ name, value: firstValues[place]!, place }))
    // Spreadsheets write empty columns behind the last one.
    .filter(({ value, place }) => value || head.cells[place])
  const unclosed = errors.filter(({ type }) => type === 'Quotes').map(({ row = 0 }) => row + 1)
  const tooLong = rows
    .filter(({ cells }) => cells.slice(head.cells.length).some(Boolean))
    .map(({ line }): CsvFault => ({ kind: 'columns', line }))
  const open = [...new Set(unclosed)].map((line): CsvFault => ({ kind: 'quotes', line }))
  return { columns, rows, faults: [...open, ...tooLong].sort((one, other) => one.line - other.line) }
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
  const parts = (delimiter: string) =>
    papaparse.parse<string[]>(text.trimStart(), { delimiter, preview: 1 }).data[0]?.length ?? 0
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
