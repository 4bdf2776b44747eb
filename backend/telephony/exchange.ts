import type { Me } from 'backend/platform/me'
import type { RunningCall } from 'model/telephony/followCalls'

/**
 * What a company's calls go through. Each has a file of its own beside this one, and tells what happens by `tellCall`.
 * What it cannot do it refuses with a text key.
 */
export interface Exchange {
  /** Rings the person's own phone first, and then the number. By what was typed they know whose it is. */
  dial(me: Me, extension: string, number: string, typed: string): void | Promise<void>
  hangUp(me: Me, extension: string, call: RunningCall): void | Promise<void>
  queue(me: Me, extension: string, queue: string, joins: boolean): void | Promise<void>
}
