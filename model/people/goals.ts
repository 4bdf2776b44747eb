import { clockAt, momentOf, type Period, readDate } from 'model/platform/dates'
import { Amount, ChosenId, OptionalId, OwnId, record, text } from 'model/platform/schema'
import { z } from 'zod'

export const goalTypes = ['wonlead'] as const

/** What somebody should sell in a month. */
export const SalesGoalRecord = record({
  _id: OwnId,
  name: text(),
  goalType: z.enum(goalTypes).default('wonlead'),
  assigned: ChosenId,
  /** The value of won deals, and their number. */
  amount: Amount.min(0),
  currency: OptionalId,
  count: z.int().min(0),
  /** "MM.YYYY"; the back-end derives the two dates from it. */
  monthAndYear: text({ pattern: /^(0[1-9]|1[0-2])\.20\d\d$/ }),
  startOf: z.date().optional(),
  endOf: z.date().optional(),
})
export type SalesGoalRecord = z.infer<typeof SalesGoalRecord>

/** The first and the last moment of a month such as "12.2026". */
export function monthOf(monthAndYear: string): Period {
  const start = readDate(`01.${monthAndYear}`)!
  return { start, end: momentOf(clockAt(start).endOf('month')) }
}
