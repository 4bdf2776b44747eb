/*
 * Checks the reckoning of repeating tasks in three tables: the next time after a moment, the place
 * where a task stands once its rule is set, and the tidying of a rule. Moments are written and
 * compared as day-first text, and an empty text means that no time is left.
 */
import { displayTableDateTime, readDate } from 'model/platform/dates'
import { expect, test } from 'vitest'
import { nextTime, placeOf, tidyRule } from './recurrence'
import type { Recurrence } from './tasks'

/**
 * A daily rule at nine, so that a row names only the fields it is about.
 */
const rule = (fields: Partial<Recurrence>): Recurrence => ({
  freq: 'day',
  time: '09:00',
  timezone: 'Asia/Baku',
  weekDays: [],
  ...fields,
})
const at = (text: string) => readDate(text)!

// The next time is strictly later than the moment: 08:59 still gets nine o'clock that day, 09:00
// itself gets the day after. Week days count from Sunday as 0, so [1, 0] on a Saturday leads to
// the 27th.
test.each<[after: string, rule: Partial<Recurrence>, next: string]>([
  ['23.12.2026 08:59', {}, '23.12.2026 09:00'],
  ['23.12.2026 09:00', {}, '24.12.2026 09:00'],
  ['31.12.2026 23:59', { time: '00:00' }, '01.01.2027 00:00'],
  ['23.12.2026 10:00', { freq: 'week', weekDays: [5] }, '25.12.2026 09:00'],
  ['25.12.2026 09:00', { freq: 'week', weekDays: [5] }, '01.01.2027 09:00'],
  ['26.12.2026 12:00', { freq: 'week', weekDays: [1, 0] }, '27.12.2026 09:00'],
  ['31.01.2027 12:00', { freq: 'month', day: 'lastDay' }, '28.02.2027 09:00'],
  ['05.01.2027 12:00', { freq: 'month', day: '5' }, '05.02.2027 09:00'],
  ['28.02.2027 09:00', { freq: 'year', month: 2, day: '28' }, '28.02.2028 09:00'],
  ['23.12.2026 10:00', { ends: at('24.12.2026 23:59') }, '24.12.2026 09:00'],
  ['24.12.2026 10:00', { ends: at('24.12.2026 23:59') }, ''],
])('after %s, %o comes on %s', (after, fields, next) =>
  expect(displayTableDateTime(nextTime(rule(fields), at(after)))).toBe(next),
)

/**
 * As rule and as `before` alike it shows that only the days are compared: a new hour leaves the
 * task on its Wednesday at 15:00, while Thursday instead of Friday moves it to the 24th.
 */
const fridays = { freq: 'week', weekDays: [5] } as const satisfies Partial<Recurrence>
// The 23rd is a Wednesday.
test.each<[string, Partial<Recurrence>, before: Partial<Recurrence> | undefined, place: string]>([
  ['stands on its first day, also when the hour has passed', {}, undefined, '23.12.2026 09:00'],
  ['stands on the next day of its rule', fridays, undefined, '25.12.2026 09:00'],
  ['stays where it was moved', { ...fridays, time: '15:00', ends: at('31.12.2026') }, fridays, '23.12.2026 15:00'],
  ['follows another rule', { ...fridays, weekDays: [4] }, fridays, '24.12.2026 09:00'],
  ['cannot begin after its end', { ...fridays, ends: at('22.12.2026') }, fridays, ''],
])('a repeating task %s', (_, fields, before, place) =>
  expect(displayTableDateTime(placeOf(rule(fields), at('23.12.2026 15:00'), before && rule(before)))).toBe(place),
)

// Missing days come from the start, Wednesday the 23rd of December. A monthly 31 becomes 28, which
// every month has, and an empty day becomes 1.
test.each<[Partial<Recurrence>, Partial<Recurrence>]>([
  [{ freq: 'week' }, { weekDays: [3] }],
  [
    { freq: 'year', month: 2, day: '31' },
    { month: 2, day: '28' },
  ],
  [{ freq: 'year' }, { month: 12, day: '23' }],
  [{ freq: 'month' }, { day: '23' }],
  [{ freq: 'month', day: '31' }, { day: '28' }],
  [{ freq: 'month', day: '' }, { day: '1' }],
  [{ freq: 'day', day: '3', month: 2, weekDays: [1] }, {}],
])('%o would never come round, or says too much', (fields, tidied) =>
  expect(tidyRule(rule(fields), at('23.12.2026'))).toEqual(rule({ freq: fields.freq, ...tidied })),
)
