/** Work that may take long, such as the first order of a large table. */
export interface Steps {
  /** Goes on for a millisecond or two; `true` when nothing is left to do. */
  step(): boolean
}

/** Thrown where a rule needs what is not made yet: whoever asked has it made while others are served, and asks again. */
class Unfinished extends Error {
  constructor(readonly work: Steps) {
    super('Something has to be made first, step by step.')
  }
}

/** So much is done at once in any case. */
const fewSteps = 5

let mayWait = false

/** Runs a synchronous function that may be left in the middle and asked again, or must not be. */
export function interruptible<Result>(may: boolean, run: () => Result): Result {
  const before = mayWait
  mayWait = may
  try {
    return run()
  } finally {
    mayWait = before
  }
}

export function finish(work: Steps) {
  for (let done = 1; !work.step(); done++) if (mayWait && done >= fewSteps) throw new Unfinished(work)
}

/** A rule that may be left in the middle, and is asked again once what it needs is there. */
export class Asked<Result> {
  #work?: Steps

  constructor(private readonly rule: () => Result) {}

  /** Nothing when the time was up before: the next call goes on. */
  goOn(stop: number): { result: Result } | undefined {
    for (;;) {
      while (this.#work && !this.#work.step()) if (performance.now() >= stop) return undefined
      try {
        return { result: interruptible(true, this.rule) }
      } catch (error) {
        if (!(error instanceof Unfinished)) throw error
        this.#work = error.work
      }
    }
  }
}
