import { type Change, currentReads, noteReads, Reads } from './reads'

interface Kept {
  result: unknown
  reads: Reads
}

/** Those that were asked for last are kept. */
const mostKept = 1_000

/** What several people ask for is worked out once, until something changes that it was worked out from. */
export class SharedWork {
  readonly #kept = new Map<string, Kept>()

  /** `name` says all that the work depends on besides what it reads. Nobody changes what it gives. */
  get<Result>(name: string, work: () => Result): Result {
    let kept = this.#kept.get(name)
    if (!kept || kept.reads.until <= Date.now()) {
      const reads = new Reads()
      kept = { result: noteReads(reads, work), reads }
    }
    this.#kept.delete(name)
    this.#kept.set(name, kept)
    if (this.#kept.size > mostKept) this.#kept.delete(this.#kept.keys().next().value!)
    currentReads()?.include(kept.reads)
    return kept.result as Result
  }

  changed(changes: Change[]) {
    for (const [name, { reads }] of this.#kept) if (reads.touchedBy(changes)) this.#kept.delete(name)
  }
}
