import dayjs, { type Dayjs } from 'dayjs'
import 'dayjs/locale/az.js'
import 'dayjs/locale/ru.js'
import customParseFormat from 'dayjs/plugin/customParseFormat.js'
import quarterOfYear from 'dayjs/plugin/quarterOfYear.js'
import relativeTime from 'dayjs/plugin/relativeTime.js'
import utc from 'dayjs/plugin/utc.js'

dayjs.extend(utc)
dayjs.extend(customParseFormat)
dayjs.extend(quarterOfYear)
dayjs.extend(relativeTime)

/**
 * Days begin and end by the company's clock on every device, else a birthday or a deadline would move for somebody who
 * travels. Asia/Baku is 4 hours ahead all year. The shift, in place of a time zone, also keeps the summer time of the
 * device out of every calculation.
 */
const ahead = 4 * 60 * 60 * 1000
const oneDay = 24 * 60 * 60 * 1000

type Moment = Date | number
/** A date as a document holds it: perhaps none. */
type StoredDate = Date | null | undefined

/** What the company's clock and calendar show at a moment, to calculate with; `momentOf` leads back. */
export type Clock = Dayjs
export const clockAt = (moment: Moment): Clock => dayjs.utc(moment.valueOf() + ahead)
export const momentOf = (clock: Clock): Date => new Date(clock.valueOf() - ahead)

export const startOfDay = (moment: Moment) => momentOf(clockAt(moment).startOf('day'))
export const endOfDay = (moment: Moment) => momentOf(clockAt(moment).endOf('day'))

/** Days in a row have numbers in a row. */
export const dayNumber = (moment: Moment) => Math.floor((moment.valueOf() + ahead) / oneDay)

export const isValidDate = (value: unknown): value is Date => value instanceof Date && !Number.isNaN(value.getTime())

// Reading

/** Text fields hold the first forms, the native inputs of phones the others. */
const typedForms = ['DD.MM.YYYY', 'DD.MM.YYYY HH:mm', 'YYYY-MM-DD', 'YYYY-MM-DD HH:mm', 'YYYY-MM-DDTHH:mm']

/** The moment that a typed date names, or nothing: 31.02.2021 is no date. */
export function readDate(text: string | null | undefined, forms = typedForms): Date | undefined {
  if (!text) return undefined
  const clock = forms.map(form => dayjs.utc(text, form, true)).find(read => read.isValid())
  return clock && momentOf(clock)
}

// Showing

/** A date in any pattern; month names in the given language. Empty for none. */
export const showDate = (date: StoredDate, pattern: string, language = 'en') =>
  isValidDate(date) ? clockAt(date).locale(language).format(pattern) : ''

/** The same where it stands alone: only English writes months and days with a capital letter by itself. */
export function dateHeading(date: StoredDate, pattern: string, language: string): string {
  const text = showDate(date, pattern, language)
  return text.charAt(0).toLocaleUpperCase(language) + text.slice(1)
}

/** "05.03.2021", or "2021-03-05" for the native date input of a phone. */
export const displaySimpleDate = (date: StoredDate, nativeInput = false) =>
  showDate(date, nativeInput ? 'YYYY-MM-DD' : 'DD.MM.YYYY')

/** "05.03.2021 15:05", as tables show it. */
export const displayTableDateTime = (date: StoredDate) => showDate(date, 'DD.MM.YYYY HH:mm')

/** "5 March 2021" */
export const displayBirthday = (date: StoredDate, language: string) => showDate(date, 'D MMMM YYYY', language)

/** "5 March 2021 15:05" */
export const getReadableDateTime = (date: StoredDate, language: string) => showDate(date, 'D MMMM YYYY HH:mm', language)

/** "2 hours ago" */
export const displayFromNow = (date: StoredDate, language: string) =>
  isValidDate(date) ? dayjs(date).locale(language).fromNow() : ''

/** The time alone for a message of today, else with its day. */
export const messageTimestamp = (date: StoredDate, now: Moment) =>
  showDate(date, isPastDay(date, now) ? 'YYYY-MM-DD HH:mm' : 'HH:mm')

/** "05.03", the day on which a birthday returns. */
export const getDateString = (date: StoredDate) => showDate(date, 'DD.MM')

export const isToday = (date: StoredDate, now: Moment = Date.now()) =>
  isValidDate(date) && dayNumber(date) === dayNumber(now)

/** The time of today, and the day of anything else: for where there is no room for more. */
export const shortMoment = (date: StoredDate, now: Moment) =>
  isToday(date, now) ? showDate(date, 'HH:mm') : getDateString(date)

/** For birthdays and the like: nobody who is alive was born in 0190. */
export const isWithinMemory = (date: Date) => date.getFullYear() >= 1900 && date <= endOfDay(Date.now())

/** What "24.12.50" means where somebody was born then. */
export const centuryBefore = (date: Date) => momentOf(clockAt(date).subtract(100, 'year'))

export const isPastDay = (date: StoredDate, now: Moment) => isValidDate(date) && date < startOfDay(now)

/** A span of minutes in the largest unit that fits; minutes have no unit key. */
export function getTimeIdentifier(minutes?: number): { value: number; key?: 'hour' | 'day' } | undefined {
  if (!minutes) return undefined
  if (minutes < 60) return { value: minutes }
  return minutes < 24 * 60 ? { value: minutes / 60, key: 'hour' } : { value: minutes / (24 * 60), key: 'day' }
}

// Periods

/** The time from the first moment to the last one, both included. */
export interface Period {
  start: Date
  end: Date
}

/** Both days belong to it from their first moment to their last, whichever moment of them is given. */
export const wholeDays = ({ start, end }: Period): Period => ({ start: startOfDay(start), end: endOfDay(end) })

/** A condition on a date field; either end may be open. */
interface DateInterval {
  $gte?: Date
  $lte?: Date
}

/**
 * The days from one typed date to another; a bound that is "none" or no date stays open, and without both there is no
 * condition.
 */
export function getDateIntervalQuery(startText?: string | null, endText?: string | null): DateInterval | undefined {
  const start = readDate(startText)
  const end = readDate(endText)
  if (!start && !end) return undefined
  return { ...(start && { $gte: startOfDay(start) }), ...(end && { $lte: endOfDay(end) }) }
}

/** What a date-range field holds: "01.06.2020 - 30.06.2020". */
export const dateRangeText = ({ start, end }: Period) => `${displaySimpleDate(start)} - ${displaySimpleDate(end)}`

/** The same for people. */
export const periodText = ({ start, end }: Period) => `${displaySimpleDate(start)} – ${displaySimpleDate(end)}`

/** The two dates of a date-range field, as typed; ready for `getDateIntervalQuery` and `readPeriod`. */
export const splitDateRange = (text: string): [start: string, end: string] => [text.slice(0, 10), text.slice(-10)]

/** The time from one typed date to another, or nothing where these are no period. */
export function readPeriod(days: readonly string[]): Period | undefined {
  const [start, end] = days.map(day => readDate(day.trim()))
  return start && end && start <= end ? wholeDays({ start, end }) : undefined
}

/** The period before this one, of as many whole days. */
export function previousPeriod({ start, end }: Period): Period {
  const days = toDayFromMilliSecond(end.getTime() - start.getTime())
  return { start: momentOf(clockAt(start).subtract(days, 'day')), end: new Date(start.getTime() - 1) }
}

/** Whole days, whichever of the two moments came first. */
export const toDayFromMilliSecond = (span: number) => Math.abs(Math.round(span / oneDay))

interface Axis {
  unit: 'day' | 'month' | 'year'
  steps: readonly Date[]
}

/** Most charts that are open show one of few periods, and each change asks for all of them again. */
const axes = new Map<string, Axis>()
const keptAxes = 100

/** The days, months or years that a chart of a period has along its side, each by its first moment: some dozens at most. */
export function axisOf(period: Period): Axis {
  const key = `${period.start.getTime()} ${period.end.getTime()}`
  const known = axes.get(key)
  if (known) return known
  if (axes.size === keptAxes) axes.clear()
  const axis = newAxis(period)
  axes.set(key, axis)
  return axis
}

function newAxis({ start, end }: Period): Axis {
  const months = clockAt(end).diff(clockAt(start), 'month')
  const unit = months < 3 ? 'day' : months < 5 * 12 ? 'month' : 'year'
  const first = clockAt(start).startOf(unit)
  const count = clockAt(end).startOf(unit).diff(first, unit) + 1
  return { unit, steps: Array.from({ length: count }, (_, index) => momentOf(first.add(index, unit))) }
}

const presets = [
  ['today', 'day', 0],
  ['yesterday', 'day', 1],
  ['thisWeek', 'week', 0],
  ['lastWeek', 'week', 1],
  ['thisMonth', 'month', 0],
  ['lastMonth', 'month', 1],
  ['thisQuarter', 'quarter', 0],
  ['lastQuarter', 'quarter', 1],
  ['thisYear', 'year', 0],
  ['lastYear', 'year', 1],
] as const

/**
 * The choices of a date-range field, each named by its text key. Ask again whenever the field opens: a page may stand
 * open over midnight. The week begins on Sunday in English, else on Monday.
 */
export function dateRangePresets(language: string, now: Moment = Date.now()) {
  const today = clockAt(now).locale(language)
  return presets.map(([key, unit, back]) => {
    const day = unit === 'quarter' ? today.subtract(back * 3, 'month') : today.subtract(back, unit)
    return { key, start: momentOf(day.startOf(unit)), end: momentOf(day.endOf(unit)) }
  })
}

/** The choices for planning: from the week of the first day to one to six weeks after that day. */
export function planningPresets(language: string, first: Moment = Date.now()) {
  const day = clockAt(first).locale(language)
  const start = momentOf(day.startOf('week'))
  return [1, 2, 3, 4, 5, 6].map(weeks => ({
    key: `week${weeks}` as const,
    start,
    end: momentOf(day.add(weeks, 'week')),
  }))
}

// Calendar tables; every name is also a text key

export const weekDays = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'] as const
type WeekDay = (typeof weekDays)[number]

/** The day numbers that a weekly recurrence keeps. */
export const weekDayMapping: Record<WeekDay, number> = { mon: 1, tue: 2, wed: 3, thu: 4, fri: 5, sat: 6, sun: 0 }

/** The last day on which a yearly recurrence can fall: 28 in February, which every year has. */
export const MonthMaxDays = {
  january: 31,
  february: 28,
  march: 31,
  april: 30,
  may: 31,
  june: 30,
  july: 31,
  august: 31,
  september: 30,
  october: 31,
  november: 30,
  december: 31,
}
type Month = keyof typeof MonthMaxDays
/** In calendar order: a month's number is its place plus 1. */
export const Months = Object.keys(MonthMaxDays) as Month[]
