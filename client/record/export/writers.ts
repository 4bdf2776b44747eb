import { language } from 'client/platform/texts'
import { type Export_Types, exportDateFormat } from 'model/platform/codes'
import { clockAt, readDate, showDate } from 'model/platform/dates'
import { isPhoneNumber } from 'model/platform/phones'
import type { ExportResult } from 'model/record/exports'

export type ExportFormat = (typeof Export_Types)[number]
type Rows = ExportResult['results']

interface ExportedFile {
  name: string
  content: Blob
}

/** Rows in, a file out. What writes a format is fetched when that is first chosen. */
export const fileWriters: Record<
  ExportFormat,
  (rows: Rows, columns: string[], dateColumns: string[]) => Promise<ExportedFile>
> = {
  async csv(rows, columns) {
    const { default: papaparse } = await import('papaparse')
    const lines = rows.map(row => columns.map(column => textOfCell(row[column])))
    const text = papaparse.unparse(
      { fields: columns, data: lines },
      { delimiter: delimiter(), escapeFormulae: formula },
    )
    // Without the mark, spreadsheets take ə for two other letters.
    return { name: 'export.csv', content: new Blob(['\uFEFF', text], { type: 'text/csv;charset=utf-8' }) }
  },

  async json(rows) {
    return { name: 'export.json', content: new Blob([JSON.stringify(rows)], { type: 'application/json' }) }
  },

  async excel(rows, columns, dateColumns) {
    const { default: writeExcel } = await import('write-excel-file/universal')
    const { titles, lines } = sheetOf(rows, columns)
    const widthOf = (index: number) =>
      Math.min(40, Math.max(...[titles, ...lines].map(line => String(line[index] ?? '').length)) + 2)
    const data = [
      titles.map(value => ({ value, type: String, fontWeight: 'bold' as const })),
      ...lines.map(line =>
        line.map((value, index) => {
          if (typeof value !== 'string') return value
          const date = dateColumns.includes(titles[index]!) && readDate(value)
          // A text cell stays text, also when it begins like a formula.
          if (!date) return { value, type: String }
          return {
            value: clockAt(date).toDate(),
            type: Date,
            format: value.length > 10 ? 'yyyy-mm-dd hh:mm' : 'yyyy-mm-dd',
          }
        }),
      ),
    ]
    const sheet = {
      sheet: 'export',
      stickyRowsCount: 1,
      columns: titles.map((_, index) => ({ width: widthOf(index) })),
    }
    return { name: 'export.xlsx', content: await writeExcel(data, sheet).toBlob() }
  },
}

/** Excel takes the columns apart at a semicolon in countries that write "1,5", and reads "1.5" there as the 1st of May. */
const delimiter = () => (language.current === 'en' ? ',' : ';')

function textOfCell(value: Rows[number][string] = ''): string {
  if (typeof value === 'number' && delimiter() === ';') return `${value}`.replace('.', ',')
  if (Array.isArray(value)) return value.map(entry => (isPhoneNumber(entry) ? spaced(entry) : entry)).join(', ')
  const text = String(value)
  if (/^\+[\d-]+$/.test(text)) return spaced(text)
  // Spreadsheets take zeros off "0014010420", and the last figures off numbers with more than 15.
  return /^0\d+$|^\d{16,}$/.test(text) ? `="${text}"` : text
}

/** Spreadsheets calculate with "0501234567" and "+994-50-123-45-67", but not where there are blanks. */
const spaced = (number: string) =>
  /^\+?[\d-]+$/.test(number)
    ? number
        .replaceAll('-', ' ')
        .replace(/^(\+?994)(?=\d{9}$)/, '$1 ')
        .replace(/(?<=\d)(\d{3})(\d\d)(\d\d)$/, ' $1 $2 $3')
    : number

/** What spreadsheets would run. Strangers fill in web forms, and "+994 50 …" is a number. */
const formula = /^=(?!"\d+"$)|^[@\t\r]|^[+-](?![\d\s()+.,-]*$)/

/** A line a row; a list takes one cell an entry: "Phone numbers[0]", "Phone numbers[1]". */
export function sheetOf(rows: Rows, columns: string[]) {
  const groups = columns.map(column => {
    const flat = rows.map(row => jsonFlatten({ [column]: row[column] }))
    // An empty list has no cell of its own beside longer ones.
    const parts = new Set(flat.flatMap(cells => Object.keys(cells).filter(key => key !== column)))
    return { titles: parts.size > 0 ? [...parts] : [column], flat }
  })
  return {
    titles: groups.flatMap(({ titles }) => titles),
    lines: rows.map((_, row) => groups.flatMap(({ titles, flat }) => titles.map(title => cellOf(flat[row]![title])))),
  }
}

const cellOf = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? value : null)

/** One level in place of many: `{ phones: [{ number }] }` becomes `{ 'phones[0].number': number }`. */
export function jsonFlatten(value: unknown, path = ''): Record<string, unknown> {
  if (value instanceof Date) return { [path]: showDate(value, exportDateFormat) }
  if (typeof value !== 'object' || value === null) return { [path]: value }
  const isList = Array.isArray(value)
  const parts = Object.entries(value).map(([key, part]) =>
    jsonFlatten(part, isList ? `${path}[${key}]` : path ? `${path}.${key}` : key),
  )
  return parts.length > 0 || path === '' ? Object.assign({}, ...parts) : { [path]: value }
}
