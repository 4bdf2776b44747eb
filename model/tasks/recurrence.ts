import { isSame } from 'live/merge'
import { type Clock, clockAt, MonthMaxDays, Months, momentOf } from 'model/platform/dates'
import type { Recurrence } from './tasks'

/** Every rule comes round within a year. */
const mostDays = 366

/** When a repeating task takes place next; nothing once its end date has come. Days and hours are the company's. */
export function nextTime(rule: Recurrence, after: Date | number): Date | undefined {
  const [hour = 0, minute = 0] = rule.time.split(':').map(Number)
  const today = clockAt(after).startOf('day').hour(hour).minute(minute)
  for (let days = 0; days <= mostDays; days++) {
    const clock = today.add(days, 'day')
    const time = momentOf(clock)
    if (time.valueOf() > after.valueOf() && isNamedBy(rule, clock))
      return rule.ends && time > rule.ends ? undefined : time
  }
}

/** Its first time on the day of a moment or later, also when the hour has passed already. */
const firstTime = (rule: Recurrence, from: Date | number): Date | undefined =>
  nextTime(rule, momentOf(clockAt(from).startOf('day')).valueOf() - 1)

function isNamedBy({ freq, day, month, weekDays }: Recurrence, clock: Clock): boolean {
  switch (freq) {
    case 'day':
      return true
    case 'week':
      return weekDays.includes(clock.day())
    case 'month':
      return clock.date() === (day === 'lastDay' ? clock.daysInMonth() : Number(day))
    case 'year':
      return clock.month() + 1 === month && clock.date() === Number(day)
  }
}

type Rhythm = Pick<Recurrence, 'freq' | 'weekDays' | 'day' | 'month'>
const rhythmOf = ({ freq, weekDays, day, month }: Rhythm) => [freq, [...weekDays].sort(), day, month]

/**
 * Where a task stands that shall begin at `typed`: on the first day from then on that its rule names. With the days of the
 * rule that it had `before` it stays, since somebody may have moved it.
 */
export function placeOf(rule: Recurrence, typed: Date, before?: Rhythm, from: Date | number = typed): Date | undefined {
  if (!before || !isSame(rhythmOf(rule), rhythmOf(before))) return firstTime(rule, from)
  return rule.ends && typed > rule.ends ? undefined : typed
}

/** The last day of a month on which a yearly task can fall. */
const lastDayOf = (month: number) => MonthMaxDays[Months[month - 1] ?? 'january']

/** A typed day of a month, as far as every year has it. */
export const yearDay = (typed: string | undefined, month: number) =>
  String(Math.min(Math.max(Number.parseInt(typed ?? '', 10) || 1, 1), lastDayOf(month)))

/** Leaves out what belongs to other rules, and makes it come round: where it names no day it has that of the start. */
export function tidyRule(rule: Recurrence, start: Date): Recurrence {
  const { freq, time, timezone, ends } = rule
  const clock = clockAt(start)
  const common = { freq, time, timezone, weekDays: [], ...(ends && { ends }) }
  switch (freq) {
    case 'day':
      return common
    case 'week':
      return { ...common, weekDays: rule.weekDays.length > 0 ? rule.weekDays : [clock.day()] }
    case 'month': {
      const day = rule.day ?? (clock.date() > 28 ? 'lastDay' : `${clock.date()}`)
      return { ...common, day: day === 'lastDay' ? day : String(Math.min(Number(yearDay(day, 1)), 28)) }
    }
    case 'year': {
      const month = rule.month ?? clock.month() + 1
      return { ...common, month, day: yearDay(rule.day ?? `${clock.date()}`, month) }
    }
  }
}
