import type { Me } from 'backend/platform/me'
import { type RecordOf, recordTables, seenRecord } from 'backend/platform/recordTables'
import type { Test } from 'live/server/tests'
import { isHidden } from 'model/accounts/rights'
import { addressesLike } from 'model/platform/emailAddress'
import { keyBeginnings, phoneKey } from 'model/platform/phones'
import { type CustomerKind, recordKinds } from 'model/record/recordKinds'
import { orderBy } from './lists'
import { mostSuggestions } from './pickers'

/** Whose number begins like the one being typed, however each is spelled. */
export function ownersOfNumber<Name extends CustomerKind>(me: Me, kind: Name, typed: string) {
  const beginnings = keyBeginnings(typed)
  const owner = whoHas(me, kind, typed)
  if (owner.length > 0) return owner
  const isMeant = (key: string) => beginnings.some(beginning => key.startsWith(beginning))
  return owners(me, kind, 'phones', ({ phoneKeys }) => phoneKeys?.some(isMeant) ?? false)
}

/** Whose number it is, in any spelling; as quick for one caller as for many. */
export function whoHas<Name extends CustomerKind>(me: Me, kind: Name, number: string): RecordOf[Name][] {
  const { module } = recordKinds[kind]
  if (!me.can(module, 'show') || isHidden(me.rights, module, 'phones')) return []
  return me.lookUp(recordTables[kind], 'phoneKeys', phoneKey(number))
}

/** Whose address begins like the one being typed. */
export function ownersOfAddress<Name extends CustomerKind>(me: Me, kind: Name, typed: string) {
  const isMeant = addressesLike(typed)
  return owners(me, kind, 'emails', ({ emails }) => emails?.some(({ value }) => isMeant(value)) ?? false)
}

function owners<Name extends CustomerKind>(
  me: Me,
  kind: Name,
  field: 'phones' | 'emails',
  only: Test<RecordOf[Name]>,
): RecordOf[Name][] {
  const { module, nameField } = recordKinds[kind]
  if (!me.can(module, 'show') || isHidden(me.rights, module, field)) return []
  return me.page(recordTables[kind], { sort: orderBy(nameField, 1), only }, 0, mostSuggestions)
}

/** The records that a hint named, as long as the person sees them. */
export const hinted = <Name extends CustomerKind>(me: Me, kind: Name, ids: string[]): RecordOf[Name][] =>
  [...new Set(ids)].flatMap(id => seenRecord(me, kind, id) ?? [])
