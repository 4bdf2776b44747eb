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
    let kept = this.#kept.get(name)
    if (!kept || kept.reads.until <= Date.now()) {
      const reads = new Reads()
      kept = { result: noteReads(reads, work), reads }
      this.#kept.set(name, kept)
    }
    currentReads()?.include(kept.reads)
    return kept.result as Result
  }

  changed(changes: Change[]) {
    for (const [name, { reads }] of this.#kept) if (reads.touchedBy(changes)) this.#kept.delete(name)
  }
}
