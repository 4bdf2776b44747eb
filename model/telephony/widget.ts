import { type Clock, clockAt, momentOf, readDate } from 'model/platform/dates'
import type { CallbackSettings } from './callbackSettings'

/** What the call-back widget asks for before it shows itself. */
export interface OpenWidget {
  title: string
  mainColor: string
  fontColor: string
  position: string
  /** Somebody is there: seconds until he calls, and how the widget says so. */
  now?: { seconds: number; text: string }
  /** When somebody calls back: each day with what is left of its hours. */
  days: { day: string; name: string; hours: string[] }[]
  texts: Record<
    'askForCall' | 'close' | 'day' | 'later' | 'name' | 'now' | 'phone' | 'time' | 'thanks' | 'failed',
    string
  >
}

/** What became of a request: what to say about it. */
export interface WidgetAnswer {
  done: boolean
  text: string
  /** Somebody is there and calls at once: the widget may count the seconds. */
  isNow?: boolean
}

const daysAhead = 7

type Hours = Pick<CallbackSettings, 'schedule'>

const hoursOf = (day: Clock, { schedule }: Hours) => schedule[day.day() || 7] ?? []

/**
 * The days of the coming week on which somebody calls back, by the company's clock, with what is left of their hours. Each
 * visitor of the company's site asks for them, so no hour is read as a date.
 */
export function openDays(settings: Hours, now = Date.now()) {
  const today = clockAt(now)
  const time = today.format('HH:mm')
  return Array.from({ length: daysAhead }, (_, ahead) => {
    const clock = today.add(ahead, 'day')
    const hours = hoursOf(clock, settings).filter(hour => ahead > 0 || hour > time)
    return { day: clock.format('YYYY-MM-DD'), date: momentOf(clock), hours }
  }).filter(({ hours }) => hours.length > 0)
}

/** The moment that a visitor has chosen, if it is still open. */
export function chosenMoment(settings: Hours, day: string, hour: string, now = Date.now()): Date | undefined {
  const isOpen = openDays(settings, now).some(open => open.day === day && open.hours.includes(hour))
  return isOpen ? readDate(`${day} ${hour}`) : undefined
}

/** It is one of the company's hours, and somebody takes requests for a call at once. */
export function canCallNow(settings: Hours & Pick<CallbackSettings, 'assigned'>, now = Date.now()): boolean {
  const clock = clockAt(now)
  return settings.assigned.some(({ online }) => online) && hoursOf(clock, settings).includes(clock.format('HH:00'))
}

/** Whether a page is one of these, or lies below one. Sites are reached with and without encryption. */
export function isPageUnder(page: string, addresses: readonly string[]): boolean {
  const placeOf = (address: string) => {
    if (!URL.canParse(address)) return undefined
    const { host, pathname } = new URL(address)
    return `${host}${pathname.replace(/\/$/, '')}/`
  }
  const place = placeOf(page)
  return !!place && addresses.some(address => place.startsWith(placeOf(address) ?? '\0'))
}
