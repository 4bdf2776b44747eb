/*
 * Gathers what became of the rows of an import into log lines. A refused row gets a line of its
 * own, while what accepted rows went without is merged by field and value into one entry with
 * spans of lines. Rows have to be added in ascending order, since a line is compared with the last
 * span only.
 */
import type { ImportLogRecord } from 'model/record/imports'
import type { Told } from './importCells'
import type { ReadRow } from './importRows'

type RowLog = NonNullable<ImportLogRecord['invalidDataLogs']>[number]

/** Nobody mends more by hand. */
export const mostTold = 1000
const mostSpans = 20
const longestValue = 100

interface ToldOnce {
  error: Omit<Told, 'type' | 'value'> & { type: Told['type'] | 'moreLeftOut'; value?: string }
  /** Each goes from one line to another, in their order. */
  spans: [first: number, last: number][]
}

/** Which rows were refused, and what the others had to do without: each value once, with all its lines. */
export class ImportReport {
  refusedCount = 0
  readonly #refused: RowLog[] = []
  readonly #told = new Map<string, ToldOnce>()

  add(line: number, { errors, told }: Pick<ReadRow, 'errors' | 'told'>) {
    // What a refused row would have gone without is dropped. Every refusal is counted, but only
    // the first 1000 are kept.
    if (errors.length === 0) for (const value of told) this.#tell(line, value)
    else if (this.refusedCount++ < mostTold)
      this.#refused.push({ text: JSON.stringify(errors), dataLine: String(line) })
  }

  #tell(line: number, { type, name, value }: Told) {
    // Where letters are lost, one word shows it.
    const known = JSON.stringify([name, type === 'leftOut' ? value : { type }])
    // Once 1000 entries exist, new values share one under "more", a key that no JSON array can
    // equal.
    const isTold = this.#told.has(known) || this.#told.size < mostTold
    const key = isTold ? known : 'more'
    const { spans } = this.#told.get(key) ?? this.#begin(key, isTold ? { type, name, value } : undefined)
    const last = spans.at(-1)
    if (last && line <= last[1] + 1) last[1] = line
    else if (spans.length <= mostSpans) spans.push([line, line])
  }

  logs(): RowLog[] {
    const told = [...this.#told.values()].map(({ error, spans }) => {
      const lines = spans.slice(0, mostSpans).map(([first, last]) => (first === last ? `${first}` : `${first}–${last}`))
      // A 21st span is stored but not shown: it tells that the list goes on.
      return { text: JSON.stringify([error]), dataLine: lines.join(', ') + (spans.length > mostSpans ? ' …' : '') }
    })
    return [...this.#refused, ...told]
  }

  #begin(key: string, error: ToldOnce['error'] = { type: 'moreLeftOut', name: '' }): ToldOnce {
    const { value } = error
    // Only the shown text is cut; the key holds the whole value, so long values with the same
    // beginning stay apart.
    const shown = value && value.length > longestValue ? `${value.slice(0, longestValue)}…` : value
    const told: ToldOnce = { error: { ...error, value: shown }, spans: [] }
    this.#told.set(key, told)
    return told
  }
}
