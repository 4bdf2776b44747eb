import { uptime } from 'node:os'

const hour = 3_600_000
const day = 24 * hour

interface Clocks {
  now(): number
  /** In milliseconds since the machine began, whatever anybody sets its clock to. It goes on while the machine sleeps. */
  sinceStart(): number
}

/** Notices when the clock of this machine is set to another day, which may be wrong for a moment. */
export class ClockWatch {
  /** When the machine began, by the clock that holds: the same for as long as nobody sets it. */
  #holds: number
  #jump?: { beginning: number; at: number }

  constructor(private readonly clocks: Clocks = { now: Date.now, sinceStart: () => uptime() * 1000 }) {
    this.#holds = this.#beginning
  }

  get #beginning() {
    return this.clocks.now() - this.clocks.sinceStart()
  }

  /** Whether the time can be believed: a clock that was set holds when it still does after an hour. */
  isRight(): boolean {
    const beginning = this.#beginning
    const at = this.clocks.sinceStart()
    const isOff = Math.abs(beginning - this.#holds) > day
    if (isOff && (!this.#jump || Math.abs(beginning - this.#jump.beginning) > day)) {
      const days = Math.round((beginning - this.#holds) / day)
      console.error(
        `The clock of this machine was set by ${days} days. Tasks and reminders wait an hour for it to be right`,
      )
      this.#jump = { beginning, at }
      return false
    }
    if (isOff && at - this.#jump!.at < hour) return false
    this.#holds = beginning
    this.#jump = undefined
    return true
  }
}
