/*
 * Suggests customers while a phone number or an e-mail address is being typed. The two exported
 * searches each build a test for one record and leave rights, order and limit to owners. In the
 * other direction, hinted turns ids back into records, dropping repeated ids and those that yield
 * no record.
 */
import type { Document } from 'live/selector'
import type { Test } from 'live/server/Order'
import type { EmailEntry } from 'model/contacts'
import { keyBeginnings } from 'model/phones'
import { type CustomerKind, recordKinds } from 'model/recordKinds'
import { isHidden } from 'model/rights'
import type { Kind } from './kinds'
import type { Me } from './me'
import { mostSuggestions } from './pickers'

interface Reachable extends Document {
  phoneKeys?: string[]
  emails?: EmailEntry[]
}

/** Whose number begins like the one being typed, however each is spelled. */
export function ownersOfNumber<Doc extends Reachable>(me: Me, record: CustomerKind, kind: Kind<Doc>, typed: string) {
  // One typed text may stand for several beginnings; a record fits if any of its keys starts with
  // any of them.
  const beginnings = keyBeginnings(typed)
  const isMeant = (key: string) => beginnings.some(beginning => key.startsWith(beginning))
  return owners(me, record, kind, 'phones', ({ phoneKeys }) => phoneKeys?.some(isMeant) ?? false)
}

/** Whose address begins like the one being typed. */
export function ownersOfAddress<Doc extends Reachable>(me: Me, record: CustomerKind, kind: Kind<Doc>, typed: string) {
  const beginning = typed.trim().toLowerCase()
  const isMeant = ({ value }: EmailEntry) => value.toLowerCase().startsWith(beginning)
  // Every address starts with an empty text, so typing nothing but spaces would otherwise suggest
  // everybody with an address.
  return beginning ? owners(me, record, kind, 'emails', ({ emails }) => emails?.some(isMeant) ?? false) : []
}

function owners<Doc extends Reachable>(
  me: Me,
  record: CustomerKind,
  kind: Kind<Doc>,
  field: 'phones' | 'emails',
  only: Test<Doc>,
): Doc[] {
  const { module, nameField } = recordKinds[record]
  // A hidden field must not be searched either: the mere appearance of a name would tell that the
  // typed number or address belongs to it.
  if (!me.can(module, 'show') || isHidden(me.rights, module, field)) return []
  // Sorted by name and cut to a fixed number, so short input does not bring the whole table.
  return me.page(kind, { sort: { [nameField]: 1 }, only }, 0, mostSuggestions)
}

/** The records that a hint named, as long as the person sees them. */
export const hinted = <Doc extends Reachable>(me: Me, record: CustomerKind, kind: Kind<Doc>, ids: string[]): Doc[] =>
  me.can(recordKinds[record].module, 'show') ? [...new Set(ids)].flatMap(id => me.get(kind, id) ?? []) : []
