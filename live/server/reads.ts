import type { Document } from '../selector'

/** One document before and after a commit; `before` is missing for a new one, `after` for a removed one. */
export interface Change<Doc extends Document = Document> {
  table: object
  id: string
  before?: Doc
  after?: Doc
}

/** Everything that an answer was worked out from, so that it is worked out again only when that changed. */
export class Reads {
  readonly #ids = new Map<object, Set<string>>()
  readonly #wider = new Map<object, ((change: Change) => boolean)[]>()
  /** The reads of work that others share: they all ask about the same changes. */
  readonly #parts = new Set<Reads>()
  #latest?: { changes: Change[]; isTouched: boolean }

  /** The moment from which the answer is old, though no document has changed. */
  until = Number.POSITIVE_INFINITY

  addId(table: object, id: string) {
    const ids = this.#ids.get(table)
    if (ids) ids.add(id)
    else this.#ids.set(table, new Set([id]))
  }

  /** A read of more than single ids; `touchedBy` says whether a change in that table may alter what it found. */
  add(table: object, touchedBy: (change: Change) => boolean) {
    const reads = this.#wider.get(table)
    if (reads) reads.push(touchedBy)
    else this.#wider.set(table, [touchedBy])
  }

  include(part: Reads) {
    this.#parts.add(part)
    this.until = Math.min(this.until, part.until)
  }

  touchedBy(changes: Change[]): boolean {
    if (this.#latest?.changes !== changes) {
      soonest = Number.POSITIVE_INFINITY
      const isTouched = changes.some(
        change =>
          this.#ids.get(change.table)?.has(change.id) ||
          this.#wider.get(change.table)?.some(touched => touched(change)),
      )
      // What has come may fit later.
      this.until = Math.min(this.until, soonest)
      this.#latest = { changes, isTouched: isTouched || [...this.#parts].some(part => part.touchedBy(changes)) }
      for (const { until } of this.#parts) this.until = Math.min(this.until, until)
    }
    return this.#latest.isTouched
  }
}

let current: Reads | undefined
/** The next moment that was asked for while changes were looked through. */
let soonest = Number.POSITIVE_INFINITY

export const currentReads = () => current

/** Whether a moment has come. A list that asks for it is worked out again when it comes. */
export function hasPassed(moment: Date | number): boolean {
  const time = moment.valueOf()
  if (time <= Date.now()) return true
  soonest = Math.min(soonest, time)
  if (current) current.until = Math.min(current.until, time)
  return false
}

/** Runs a synchronous function and notes what it reads from tables, also when it throws. */
export function noteReads<Result>(reads: Reads, run: () => Result): Result {
  const outer = current
  current = reads
  try {
    return run()
  } finally {
    current = outer
  }
}
