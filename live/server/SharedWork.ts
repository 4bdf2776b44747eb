import { type Allowance, Recent } from './Recent'
import { type Change, currentReads, noteReads, Reads } from './reads'

interface Kept {
  result: unknown
  reads: Reads
}

/** What several people ask for is worked out once, until something changes that it was worked out from. */
export class SharedWork {
  readonly #kept: Recent<Kept>

  constructor(allowance?: Allowance) {
    this.#kept = new Recent(allowance)
  }

  /** `name` says all that the work depends on besides what it reads. Nobody changes what it gives. */
  get<Result>(name: string, work: () => Result): Result {
    const kept = this.#kept.get(name)
    const isKept = !!kept && kept.reads.until > Date.now()
    const reads = isKept ? kept.reads : new Reads()
    try {
      if (isKept) return kept.result as Result
      const result = noteReads(reads, work)
      this.#kept.set(name, { result, reads })
      return result
    } finally {
      // Also where it throws: whoever is refused now may not be so later.
      currentReads()?.include(reads)
    }
  }

  changed(changes: Change[]) {
    for (const [name, { reads }] of this.#kept) if (reads.touchedBy(changes)) this.#kept.delete(name)
  }
}
