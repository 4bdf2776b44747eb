import { ownersNow } from 'backend/platform/customers'
import type { Me } from 'backend/platform/me'
import { type RecordOf, recordTables, seenRecord } from 'backend/platform/recordTables'
import type { Test } from 'live/server/tests'
import { isHidden } from 'model/accounts/rights'
import { addressesLike } from 'model/platform/emailAddress'
import { fold } from 'model/platform/letters'
import { keyBeginnings, phoneKey, phoneKeysIn } from 'model/platform/phones'
import { type CustomerKind, recordKinds } from 'model/record/recordKinds'
import type { Customer } from 'model/staged/callers'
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

/** Whether the person may learn whose number it is. */
export const mayKnowOwners = (me: Me, kind: CustomerKind, field: 'phones' | 'emails' = 'phones') =>
  me.can(recordKinds[kind].module, 'show') && !isHidden(me.rights, recordKinds[kind].module, field)

/** Whose number it is, in any spelling; as quick for one caller as for many. */
export const whoHas = <Name extends CustomerKind>(me: Me, kind: Name, number: string): RecordOf[Name][] =>
  mayKnowOwners(me, kind) ? me.lookUp(recordTables[kind], 'phoneKeys', phoneKey(number)) : []

export const whoseAddress = <Name extends CustomerKind>(me: Me, kind: Name, address: string): RecordOf[Name][] =>
  mayKnowOwners(me, kind, 'emails') ? me.lookUp(recordTables[kind], 'addresses', fold(address)) : []

/** Those that the person sees, if he may know whose numbers or addresses they are. */
export const seenCustomers = <Name extends CustomerKind>(
  me: Me,
  kind: Name,
  customers: readonly Customer[],
  field: 'phones' | 'emails' = 'phones',
) => (mayKnowOwners(me, kind, field) ? customers.flatMap(({ _id }) => seenRecord(me, kind, _id) ?? []) : [])

/**
 * Whether a whole number or address is known though the person sees nobody who has it. He learns no more than that, so
 * that he does not write a customer down once more.
 */
export function isOfHidden(me: Me, typed: string): boolean {
  const [field, ways] = typed.includes('@')
    ? (['emails', [fold(typed.trim())]] as const)
    : (['phones', phoneKeysIn(typed)] as const)
  const owners = ways.flatMap(ownersNow(me))
  const sees = (kind: CustomerKind) => seenCustomers(me, kind, owners, field).length > 0
  return owners.length > 0 && !sees('contact') && !sees('company')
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
  if (!mayKnowOwners(me, kind, field)) return []
  return me.page(recordTables[kind], { sort: orderBy(recordKinds[kind].nameField, 1), only }, 0, mostSuggestions)
}

/** The records that a hint named, as long as the person sees them. */
export const hinted = <Name extends CustomerKind>(me: Me, kind: Name, ids: string[]): RecordOf[Name][] =>
  [...new Set(ids)].flatMap(id => seenRecord(me, kind, id) ?? [])
