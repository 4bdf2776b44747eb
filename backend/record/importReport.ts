import type { ImportLogRecord } from 'model/record/imports'
import type { LeftOut } from './importRows'

type RowLog = NonNullable<ImportLogRecord['invalidDataLogs']>[number]

/** Nobody mends more by hand. */
export const mostTold = 1000
const mostSpans = 20
const longestValue = 100

interface Told {
  error: { type: 'leftOut' | 'moreLeftOut'; name: string; value?: string }
  /** From one line to another, in their order. */
  spans: [first: number, last: number][]
}

/** What the rows had to do without, each value once with all its lines. */
export class LeftOutValues {
  readonly #told = new Map<string, Told>()

  add(line: number, { name, value }: LeftOut) {
    const known = JSON.stringify([name, value])
    const isTold = this.#told.has(known) || this.#told.size < mostTold
    const key = isTold ? known : 'more'
    const { spans } = this.#told.get(key) ?? this.#begin(key, isTold ? { type: 'leftOut', name, value } : undefined)
    const last = spans.at(-1)
    if (last && line <= last[1] + 1) last[1] = line
    else if (spans.length <= mostSpans) spans.push([line, line])
  }

  logs(): RowLog[] {
    return [...this.#told.values()].map(({ error, spans }) => {
      const lines = spans.slice(0, mostSpans).map(([first, last]) => (first === last ? `${first}` : `${first}–${last}`))
      return { text: JSON.stringify([error]), dataLine: lines.join(', ') + (spans.length > mostSpans ? ' …' : '') }
    })
  }

  #begin(key: string, error: Told['error'] = { type: 'moreLeftOut', name: '' }): Told {
    const { value } = error
    const shown = value && value.length > longestValue ? `${value.slice(0, longestValue)}…` : value
    const told: Told = { error: { ...error, value: shown }, spans: [] }
    this.#told.set(key, told)
    return told
  }
}
