/** Goes on until the time; `true` when it is done. */
type Job = (stop: number) => boolean

interface Line {
  jobs: Job[]
  /** So many milliseconds are left of his share. Who has used more waits until the others have had theirs. */
  credit: number
}

/** So many milliseconds are worked before other connections are read from. */
const slice = 8
/** So many of them each owner may use in his turn. */
const share = 4

/** Owners of work take turns, however much each of them wants. */
export class FairQueue {
  readonly #lines = new Map<string, Line>()
  #isScheduled = false

  /** Does it when its turn comes. */
  add(owner: string, job: Job) {
    const line = this.#lines.get(owner)
    if (line) line.jobs.push(job)
    else this.#lines.set(owner, { jobs: [job], credit: 0 })
    this.#schedule()
  }

  #schedule() {
    if (this.#isScheduled) return
    this.#isScheduled = true
    setImmediate(() => {
      this.#isScheduled = false
      this.#work()
    })
  }

  #work() {
    const stop = performance.now() + slice
    for (const [owner, line] of this.#lines) {
      line.credit += share
      while (line.jobs.length > 0 && line.credit > 0 && performance.now() < stop) this.#goOn(line, stop)
      this.#lines.delete(owner)
      if (line.jobs.length > 0) this.#lines.set(owner, line)
      if (performance.now() >= stop) break
    }
    if (this.#lines.size > 0) this.#schedule()
  }

  #goOn(line: Line, stop: number) {
    const began = performance.now()
    if (line.jobs[0]!(Math.min(stop, began + line.credit))) line.jobs.shift()
    line.credit -= performance.now() - began
  }
}
