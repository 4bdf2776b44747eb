import { isDesktop } from 'client/platform/device'
import { centuryBefore, displaySimpleDate, isWithinMemory, readDate, showDate } from 'model/platform/dates'

/** Phones and tablets have a date field of their own, whose value is "1991-03-05". Elsewhere people type "05.03.1991". */
export const hasOwnDateField = !isDesktop()

/** What a date field starts with. `readDate` leads back from what it holds, whichever the device. */
export const dateText = (date: Date | null | undefined) => displaySimpleDate(date, hasOwnDateField)

/** For a record: a text that is no day of the calendar gives a date that none takes. */
export const dayOf = (text: string) => (text.trim() ? (readDate(text.trim()) ?? new Date(Number.NaN)) : null)

/** Something is typed, but it is no day of the calendar. */
export const isWrongDate = (text: string) => text.trim() !== '' && !readDate(text.trim())

/** Nobody was born tomorrow, or in 0190. */
export const isWrongBirthday = (text: string) =>
  isWrongDate(text) || (text.trim() !== '' && !isWithinMemory(readDate(text.trim())!))

/** Six digits alone are two for each part, and no year 327. */
const typedForms = [
  /^(\d\d)(\d\d)(\d\d)$/,
  /^(\d{1,2})[./\- ]?(\d{1,2})[./\- ]?(\d{4})$/,
  /^(\d{1,2})[./\- ](\d{1,2})[./\- ](\d\d)$/,
]

/**
 * "5.3.1991", "5/3/1991" and "05031991" as "05.03.1991", "5.3.27" and "050327" as "05.03.2027"; anything else as it is. A
 * day without its year may be the last one or the next.
 */
export function tidyDate(text: string): string {
  const copied = text.trim()
  const [, day, month, year] = typedForms.map(form => form.exec(copied)).find(found => found) ?? []
  const tidied = day && month ? `${day.padStart(2, '0')}.${month.padStart(2, '0')}.${year!.padStart(4, '20')}` : copied
  return readDate(tidied) ? tidied : copied
}

/** The same where somebody was born then: "5.3.91" as "05.03.1991". */
export function tidyBirthday(text: string): string {
  const tidied = tidyDate(text)
  const date = readDate(tidied)
  const isGuess = !text.includes(tidied.slice(-4))
  return date && isGuess && !isWithinMemory(date) ? displaySimpleDate(centuryBefore(date)) : tidied
}

/** A leap year, which has every day of the calendar. */
const anyYear = 2000

/** The same for a day that returns every year: "5.3" as "05.03". */
export const isWrongDayOfYear = (text: string) => text.trim() !== '' && isWrongDate(`${text.trim()}.${anyYear}`)
export function tidyDayOfYear(text: string): string {
  const [, day] = /^(\d\d\.\d\d)\.\d{4}$/.exec(tidyDate(`${text.trim()}.${anyYear}`)) ?? []
  return day ?? text.trim()
}

export const isWrongYear = (text: string) => text.trim() !== '' && isWrongDate(`01.01.${text.trim()}`)

/** The day as calendars know it: "1991-03-05". */
export const isoDay = (text: string) => showDate(readDate(text.trim()), 'YYYY-MM-DD') || null
export const typedDay = (iso: string) => displaySimpleDate(readDate(iso))
