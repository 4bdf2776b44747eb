import type { EmailEntry, PhoneEntry } from 'model/contacts/contacts'
import { getDateString } from 'model/platform/dates'
import { phoneKeysIn } from 'model/platform/phones'

interface LookedUp {
  phones?: PhoneEntry[]
  phoneKeys?: string[]
  emails?: EmailEntry[]
  birthday?: Date | null
  birthdayString?: string | null
}

/**
 * A contact or company, or changes to one, with what the back-end finds it by: who has this number in any spelling, and
 * whose birthday is on this day in any year.
 */
export function prepareReachable<Fields extends LookedUp>(fields: Fields): Fields {
  const prepared = { ...fields }
  // An outside account or a file may have entries with nothing in them.
  if (fields.phones) prepared.phones = fields.phones.filter(({ number }) => number?.trim())
  if (fields.emails) prepared.emails = fields.emails.filter(({ value }) => value?.trim())
  if ('phones' in fields)
    prepared.phoneKeys = [...new Set(prepared.phones?.flatMap(({ number }) => phoneKeysIn(number)))]
  if ('birthday' in fields) prepared.birthdayString = getDateString(fields.birthday) || null
  return prepared
}
