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
    const isNew = !this.#times.has(name)
    // A machine may go on for ever. Of the latest, some may still turn out to be harmless.
    this.#times.set(name, [...this.#recent(name), Date.now()].slice(-2 * this.allowed))
    if (isNew) this.#forgetLater(name)
  }

  /** The latest one turned out to be harmless. */
  takeBack(name: unknown) {
    this.#times.set(name, this.#recent(name).slice(0, -1))
  }

  forget(name: unknown) {
    this.#times.delete(name)
  }

  #forgetLater(name: unknown) {
    // A timer may ring a moment early.
    setTimeout(() => this.#recent(name).length > 0 && this.#forgetLater(name), this.span + 1000).unref()
  }

  #recent(name: unknown) {
    const since = Date.now() - this.span
    const recent = (this.#times.get(name) ?? []).filter(time => time > since)
    if (recent.length === 0) this.#times.delete(name)
    return recent
  }
}
