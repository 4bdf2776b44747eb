import type { EmailEntry, PhoneEntry, SocialEntry } from 'model/contacts/contacts'
import {
  detailTypeLabels,
  emailTypes,
  phoneTypes,
  socialTypes,
  usualEmailTypes,
  usualPhoneTypes,
} from 'model/platform/codes'
import { newId } from 'model/platform/ids'

/** One way to reach somebody, as a form holds it. */
export interface ValueRow {
  key: string
  /** Empty while none was chosen. */
  type: string
  text: string
  /** Added in this form: it offers the usual types only. */
  isAdded?: boolean
}

interface Entries {
  phones: PhoneEntry
  emails: EmailEntry
  social: SocialEntry
}
export type ValueKind = keyof Entries

/** How the entries of each list are called, and what is chosen where nobody chose. */
export const valueKinds = {
  phones: { field: 'number', standard: 'work', types: phoneTypes, usualTypes: usualPhoneTypes },
  emails: { field: 'value', standard: 'private', types: emailTypes, usualTypes: usualEmailTypes },
  social: { field: 'link', standard: 'facebook', types: socialTypes, usualTypes: socialTypes },
} as const

export const typeLabel = (kind: ValueKind, type: string): string =>
  kind === 'social' ? `social.${type}` : detailTypeLabels[type as keyof typeof detailTypeLabels]

export const newRow = (kind: ValueKind): ValueRow => ({
  key: newId(),
  type: kind === 'social' ? '' : valueKinds[kind].standard,
  text: '',
  isAdded: true,
})

/** The rows of a form that opens; there is always a first one to type into. Take them once: later changes are not for it. */
export function valueRows<Kind extends ValueKind>(kind: Kind, entries: readonly Entries[Kind][] = []): ValueRow[] {
  const { field, standard } = valueKinds[kind]
  const rows = entries.map(entry => ({
    key: newId(),
    type: entry.type,
    text: String((entry as unknown as Record<string, string>)[field]),
  }))
  return rows.length > 0 ? rows : [{ key: newId(), type: standard, text: '' }]
}

/** What the record keeps of the rows: numbers and links as they were typed, and nothing of empty ones. */
export function collectEntries<Kind extends ValueKind>(kind: Kind, rows: readonly ValueRow[]): Entries[Kind][] {
  const { field, standard } = valueKinds[kind]
  return rows
    .filter(({ text }) => text.trim())
    .map(({ type, text }) => ({
      type: type || standard,
      [field]: kind === 'emails' ? text.trim() : text,
    })) as unknown as Entries[Kind][]
}
