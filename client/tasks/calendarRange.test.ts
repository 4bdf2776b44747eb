/*
 * Checks the ranges and titles of the calendar on days at the edge of a week, month or year. Dates
 * go in and come out as day.month.year, and the import of the locale registers the Azerbaijani
 * month names with dayjs.
 */
import 'dayjs/locale/az'
import { displaySimpleDate, readDate } from 'model/platform/dates'
import { expect, test } from 'vitest'
import { type CalendarView, rangeOf, rangeTitle } from './calendarRange'

// The end is the first day after the range. 27.12.2026 is a Sunday, so its week starts six days
// earlier, on the 21st; the 28th is a Monday and starts its own.
test.each<[CalendarView, day: string, start: string, end: string, title: string]>([
  ['month', '31.12.2026', '01.12.2026', '01.01.2027', 'December 2026'],
  ['week', '27.12.2026', '21.12.2026', '28.12.2026', '21 – 27 December 2026'],
  ['week', '28.12.2026', '28.12.2026', '04.01.2027', '28 December – 3 January 2027'],
  ['day', '25.12.2026', '25.12.2026', '26.12.2026', 'Friday, 25 December 2026'],
])('the %s of %s', (view, day, start, end, title) => {
  const shown = { view, moment: readDate(day)! }
  const range = rangeOf(shown)
  expect([displaySimpleDate(range.start), displaySimpleDate(range.end)]).toEqual([start, end])
  expect(rangeTitle(shown, 'en')).toBe(title)
})

test('a title begins with a capital letter where months have none', () => {
  expect(rangeTitle({ view: 'month', moment: readDate('31.12.2026')! }, 'az')).toBe('Dekabr 2026')
})
