/** So long people take to read that a button does something else now. */
const reading = 700
/** What somebody has pressed changes by that within this time, also on a slow line and where a dialog asks him for more. */
const storing = 10_000

/** What a button does. Whoever presses it just as that changes means what he has read before. */
export class Meaning {
  #changed = Number.NEGATIVE_INFINITY
  #pressed = Number.NEGATIVE_INFINITY

  /** What somebody changes by his own press he knows, unless `countsOwn` says that something else comes there then. */
  constructor(
    private what: unknown,
    private readonly countsOwn: boolean,
  ) {}

  becomes(what: unknown) {
    if (what === this.what) return
    this.what = what
    const time = performance.now()
    if (this.countsOwn || time - this.#pressed > storing) this.#changed = time
    this.#pressed = Number.NEGATIVE_INFINITY
  }

  /** To be asked at each press. */
  isMeant(): boolean {
    const time = performance.now()
    if (time - this.#changed < reading) return false
    this.#pressed = time
    return true
  }
}
