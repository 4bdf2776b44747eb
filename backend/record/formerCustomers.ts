import { Deals } from 'backend/deals/kinds'
import { Chats } from 'backend/messaging/kinds'
import { withKey } from 'backend/platform/correspondence'
import { ownersNow, saidKinds } from 'backend/platform/customers'
import type { Guarded, Kind } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { recordTables } from 'backend/platform/recordTables'
import { Projects } from 'backend/projects/kinds'
import type { Document } from 'live/selector'
import type { ContactRecord } from 'model/contacts/contacts'
import { fold } from 'model/platform/letters'
import { type CustomerKind, nameOf } from 'model/record/recordKinds'
import type { Customer } from 'model/staged/callers'
import { customerField } from './cards'
import { addresses, Former } from './kinds'
import { mayKnowOwners } from './similar'

// What was said with a customer stays with him when he is deleted: his company, deals and projects go on to have it, and
// so does he himself once he is entered anew. Nobody else gets it.

export function keepCustomers(me: Me, kind: CustomerKind, customers: readonly Document[]) {
  const going = new Set(customers.map(({ _id }) => _id))
  for (const customer of customers) {
    const { _id, phoneKeys = [], emails, company } = customer as Document & Partial<ContactRecord>
    const { groupId, responsibleUser, followers, author } = customer as Document & Guarded
    // Somebody may have been entered twice.
    const isHe = (other: Document) => going.has(other._id) || fold(nameOf(kind, other)) === fold(nameOf(kind, customer))
    const ways = [...phoneKeys, ...addresses({ emails })].filter(at => ownersOf(me, kind, at).every(isHe))
    if (!wasSpokenWith(me, _id, ways)) continue
    const naming = ([Deals, Projects] as unknown as Kind<Document>[]).flatMap(staged =>
      me.table(staged).lookUp(customerField[kind], _id),
    )
    const records = [...naming.map(record => record._id), ...(company ? [company] : [])]
    const former = { _id, groupId, responsibleUser, followers, author, customer: kind, ways, records }
    me.backend.store.database.put(me.table(Former), former)
  }
}

/** Who has a number or an address now, of one kind. */
const ownersOf = (me: Me, kind: CustomerKind, at: string): Document[] =>
  ownersNow(me)(at).flatMap(({ _id }) => me.table<Document>(recordTables[kind]).get(_id) ?? [])

const wasSpokenWith = (me: Me, id: string, ways: string[]) =>
  saidKinds.some(kind => me.entries(kind).newest({ key: [withKey(id), ...ways] }, 0, 1).length > 0) ||
  me.table(Chats).lookUp('customer', id).length > 0

/** Those who had a number or an address, or whom a record named, as far as the person saw them and may know it. */
export const formerCustomers = (
  me: Me,
  kind: CustomerKind,
  path: 'ways' | 'records',
  value: string,
  field: 'phones' | 'emails',
) => (mayKnowOwners(me, kind, field) ? me.lookUp(Former, path, value).filter(({ customer }) => customer === kind) : [])

/** Of those whom a call was with, the ones that the person saw until they were deleted. */
export const seenUntilDeleted = (me: Me, customers: readonly Customer[]): Customer[] =>
  customers.filter(({ _id }) => {
    const { customer } = me.get(Former, _id) ?? {}
    return customer && mayKnowOwners(me, customer)
  })

/** Whoever was deleted is nobody any more, or himself once he is entered anew. */
export const customersNow = (me: Me, customers: readonly Customer[]): Customer[] =>
  customers.flatMap(customer => {
    if (!me.table(Former).get(customer._id)) return customer
    const { customer: kind, ways = [] } = me.get(Former, customer._id) ?? {}
    if (!kind) return []
    const selves = new Set(ways.flatMap(at => ownersOf(me, kind, at)).map(({ _id }) => _id))
    return [...selves].map(_id => ({ ...customer, _id }))
  })
