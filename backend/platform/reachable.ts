import type { PhoneEntry } from 'model/contacts/contacts'
import { getDateString } from 'model/platform/dates'
import { numbersIn, phoneKey } from 'model/platform/phones'

interface LookedUp {
  phones?: PhoneEntry[]
  phoneKeys?: string[]
  birthday?: Date | null
  birthdayString?: string | null
}

/**
 * A contact or company, or changes to one, with what the back-end finds it by: who has this number in any spelling, and
 * whose birthday is on this day in any year.
 */
export function prepareReachable<Fields extends LookedUp>(fields: Fields): Fields {
  const prepared = { ...fields }
  if ('phones' in fields)
    prepared.phoneKeys = [
      ...new Set(fields.phones?.flatMap(({ number }) => numbersIn(number).map(phoneKey)).filter(Boolean)),
    ]
  if ('birthday' in fields) prepared.birthdayString = getDateString(fields.birthday) || null
  return prepared
}
