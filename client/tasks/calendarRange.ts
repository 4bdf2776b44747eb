import { clockAt, dateHeading, momentOf, showDate, startOfDay } from 'model/platform/dates'
import { useState } from 'react'

export type CalendarView = 'day' | 'week' | 'month'

interface Shown {
  view: CalendarView
  /** Any moment of the day, week or month. */
  moment: Date
}

/** The time from the first moment to the one after the last. Weeks begin on Monday. */
export function rangeOf({ view, moment }: Shown): { start: Date; end: Date } {
  const day = clockAt(moment).startOf('day')
  const start = view === 'week' ? day.subtract((day.day() + 6) % 7, 'day') : day.startOf(view)
  return { start: momentOf(start), end: momentOf(start.add(1, view)) }
}

/** "December 2026", "21 – 27 December 2026", "Friday, 25 December 2026" */
export function rangeTitle(shown: Shown, language: string): string {
  const { start, end } = rangeOf(shown)
  if (shown.view === 'month') return dateHeading(start, 'MMMM YYYY', language)
  if (shown.view === 'day') return dateHeading(start, 'dddd, D MMMM YYYY', language)
  const last = new Date(end.valueOf() - 1)
  const isOneMonth = clockAt(start).month() === clockAt(last).month()
  return `${showDate(start, isOneMonth ? 'D' : 'D MMMM', language)} – ${showDate(last, 'D MMMM YYYY', language)}`
}

/** Which days a calendar shows, and how one gets to others. */
export function useCalendarRange(first: CalendarView) {
  const [shown, setShown] = useState<Shown>({ view: first, moment: startOfDay(Date.now()) })
  const { view, moment } = shown
  return {
    ...shown,
    ...rangeOf(shown),
    show: (view: CalendarView, moment = shown.moment) => setShown({ view, moment }),
    turn: (by: 1 | -1) => setShown({ view, moment: momentOf(clockAt(moment).add(by, view)) }),
  }
}
export type CalendarRange = ReturnType<typeof useCalendarRange>
