import { CallError } from 'live/CallError'

interface Waiting {
  asker: string
  /** Each asker has one turn a round. */
  round: number
  start(): void
  refuse(error: CallError): void
}

/** Slow work, a few things at a time. Whoever asks for much waits for it himself and keeps nobody else from his turn. */
export class Turns {
  #running = 0
  #round = 0
  readonly #line: Waiting[] = []

  constructor(
    private readonly atOnce: number,
    private readonly longestLine: number,
  ) {}

  async take<Result>(asker: string, work: () => Promise<Result>): Promise<Result> {
    if (this.#running < this.atOnce) this.#running++
    else await new Promise<void>((start, refuse) => this.#enqueue(asker, start, refuse))
    try {
      return await work()
    } finally {
      this.#passOn()
    }
  }

  /** When the line is too long, the last one leaves it: he has asked for the most, or has come last. */
  #enqueue(asker: string, start: Waiting['start'], refuse: Waiting['refuse']) {
    const round = 1 + (this.#line.findLast(other => other.asker === asker)?.round ?? this.#round)
    const index = this.#line.findLastIndex(other => other.round <= round) + 1
    this.#line.splice(index, 0, { asker, round, start, refuse })
    if (this.#line.length > this.longestLine) this.#line.pop()!.refuse(new CallError(429, 'Too many requests'))
  }

  #passOn() {
    const next = this.#line.shift()
    if (!next) {
      this.#running--
      return
    }
    this.#round = next.round
    next.start()
  }
}
