/** Counts what happened lately under a name or on a connection, so that guessing stays slow. */
export class Attempts {
  readonly #times = new Map<unknown, number[]>()

  constructor(
    private readonly allowed: number,
    private readonly span = 15 * 60_000,
  ) {}

  /** True as soon as the allowed number stand against the name. */
  exceeded(name: unknown): boolean {
    return this.#recent(name).length >= this.allowed
  }

  add(name: unknown) {
    this.#times.set(name, [...this.#recent(name), Date.now()])
    // A timer may ring a moment early.
    setTimeout(() => this.#recent(name), this.span + 1000).unref()
  }

  /** The latest one turned out to be harmless. */
  takeBack(name: unknown) {
    this.#times.set(name, this.#recent(name).slice(0, -1))
  }

  forget(name: unknown) {
    this.#times.delete(name)
  }

  #recent(name: unknown) {
    const since = Date.now() - this.span
    const recent = (this.#times.get(name) ?? []).filter(time => time > since)
    if (recent.length === 0) this.#times.delete(name)
    return recent
  }
}
