import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { Chats } from 'backend/messaging/kinds'
import { withKey } from 'backend/platform/correspondence'
import { mostOwners, ownersNow, saidKinds } from 'backend/platform/customers'
import { type Guarded, isOfGroup, type Kind, seenByAnyway } from 'backend/platform/kinds'
import { Me } from 'backend/platform/me'
import { Projects } from 'backend/projects/kinds'
import type { Document } from 'live/selector'
import type { ContactRecord } from 'model/contacts/contacts'
import { fold } from 'model/platform/letters'
import { type CustomerKind, nameOf } from 'model/record/recordKinds'
import type { Customer } from 'model/staged/callers'
import { customerField } from './cards'
import { addresses, Former, type FormerRecord } from './kinds'
import { mayKnowOwners } from './similar'

// What was said with a customer stays when he is deleted. His company, deals and projects go on to have it, and so does he
// himself once he is entered anew. Whoever else has his number or address at that moment was entered twice, or shares it: he
// has what came over it, too. Whoever gets it later has nothing of it.

export function keepCustomers(me: Me, kind: CustomerKind, customers: readonly Document[]) {
  const going = new Set(customers.map(({ _id }) => _id))
  for (const customer of customers) {
    const { _id, phoneKeys = [], emails, company } = customer as Document & Partial<ContactRecord>
    const { groupId, responsibleUser, followers, author } = customer as Document & Guarded
    const ways = [...new Set([...phoneKeys, ...addresses({ emails })])]
    const name = nameOf(kind, customer)
    const selves = selvesOf(me, _id, name, ways)
    if (!wasSpokenWith(me, selves, ways)) continue
    passOn(me, customer, ways, going)
    const naming = ([Deals, Projects] as unknown as Kind<Document>[]).flatMap(staged =>
      me.table(staged).lookUp(customerField[kind], _id),
    )
    const records = [...naming.map(record => record._id), ...(company ? [company] : [])]
    const ownWays = ways.filter(at => isHisAlone(me, name, at))
    const former = { _id, name, groupId, responsibleUser, followers, author, customer: kind, ways, ownWays, records }
    me.backend.store.database.put(me.table(Former), former)
  }
}

/** To those who have a number or an address of his now, are not deleted with him and no more open than he was. */
function passOn(me: Me, customer: Document & Guarded, ways: readonly string[], going: ReadonlySet<string>) {
  const heirs = ways.flatMap(at => {
    const others = ownersNow(me)(at).filter(({ _id }) => !going.has(_id))
    return others.length > mostOwners
      ? []
      : others.filter(({ _id }) => isNoMoreOpen(me, customerNow(me, _id)!, customer))
  })
  if (heirs.length === 0) return
  const { _id: id } = customer
  const { database } = me.backend.store
  const passed = <Doc extends { customers?: Customer[] }>(said: Doc): Doc[] => {
    const { customers = [] } = said
    const ofHim = customers.filter(({ _id }) => _id === id).map(({ at }) => at)
    const isNew = ({ _id, at }: Customer) => ofHim.includes(at) && customers.every(known => known._id !== _id)
    const added = heirs.filter(isNew)
    return added.length > 0 ? [{ ...said, customers: [...customers, ...added] }] : []
  }
  for (const kind of saidKinds)
    for (const entry of me.entries(kind).lookUp(withKey(id)).flatMap(passed)) database.put(me.entries(kind), entry)
  for (const chat of me.table(Chats).lookUp('customer', id).flatMap(passed)) database.put(me.table(Chats), chat)
}

/** Whoever sees the one has seen the other. */
function isNoMoreOpen(me: Me, one: Guarded, other: Document & Guarded): boolean {
  if (!isOfGroup(other)) return true
  const people = me.colleagues().filter(({ _id }) => seenByAnyway(one).includes(_id))
  return one.groupId === other.groupId && people.every(({ _id }) => new Me(me.backend, _id).maySee(Former, other))
}

const wasSpokenWith = (me: Me, selves: readonly string[], ways: readonly string[]) =>
  saidKinds.some(kind => me.entries(kind).newest({ key: [...selves.map(withKey), ...ways] }, 0, 1).length > 0) ||
  selves.some(self => me.table(Chats).lookUp('customer', self).length > 0)

/** Neither is it anybody else's, nor was it until he was deleted. */
const isHisAlone = (me: Me, name: string, at: string) =>
  ownersNow(me)(at).length === 1 &&
  me
    .table(Former)
    .lookUp('ways', at)
    .every(one => isSame(one, name, at))

/** Some delete their customers each week and import them anew. More with one number would take too long to compare. */
const mostFormer = 1_000

/** Whether whoever has it now may be somebody who was deleted: what many have is a switchboard's. */
function tellsOfFormer(me: Me, at: string): boolean {
  const former = me.table(Former).howMany('ways', at)
  if (former === 0 || former > mostFormer) return false
  const path = at.includes('@') ? 'addresses' : 'phoneKeys'
  return me.table(Contacts).howMany(path, at) + me.table(ClientCompanies).howMany(path, at) <= mostOwners
}

/**
 * Whether the one who was deleted is whoever has his number or address now. Neither spelling nor order makes a difference
 * between their names; the shorter one may lack words where it was his alone.
 */
function isSame({ name = '', ownWays = [] }: FormerRecord, nameNow: string, at: string): boolean {
  const [few, many] = [name, nameNow]
    .map(one => [...new Set<string>(fold(one).match(/[\p{L}\p{M}\p{N}]+/gu))])
    .sort((a, b) => a.length - b.length)
  const isWhole = few!.length === many!.length || ownWays.includes(at)
  return few!.length > 0 && isWhole && few!.every(word => many!.includes(word))
}

/** Those whom a record named, as far as the person saw them and may know it. */
export const formerCustomers = (me: Me, kind: CustomerKind, record: string, field: 'phones' | 'emails') =>
  mayKnowOwners(me, kind, field) ? me.lookUp(Former, 'records', record).filter(({ customer }) => customer === kind) : []

/** A customer, and whoever was deleted and is the same person: he was entered twice, or anew. */
export function selvesOf(me: Me, id: string, name: string, ways: readonly string[]): string[] {
  const former = ways
    .filter(at => tellsOfFormer(me, at))
    .flatMap(at =>
      me
        .lookUp(Former, 'ways', at)
        .filter(({ customer }) => mayKnowOwners(me, customer!, at.includes('@') ? 'emails' : 'phones'))
        .filter(one => isSame(one, name, at)),
    )
  return [...new Set([id, ...former.map(({ _id }) => _id)])]
}

/** Of those whom a call was with, the ones that the person saw until they were deleted. */
export const seenUntilDeleted = (me: Me, customers: readonly Customer[]): Customer[] =>
  customers.filter(({ _id }) => {
    const { customer } = me.get(Former, _id) ?? {}
    return customer && mayKnowOwners(me, customer)
  })

/** Whoever was deleted is nobody any more, unless he was entered twice, or anew. */
export function customersNow(me: Me, customers: readonly Customer[]): Customer[] {
  const now = customers.flatMap(customer => {
    if (!me.table(Former).get(customer._id)) return customer
    const former = me.get(Former, customer._id)
    if (!former?.customer) return []
    const owners = (former.ways ?? [])
      .filter(at => tellsOfFormer(me, at))
      .flatMap(ownersNow(me))
      .filter(({ _id, at }) => isSame(former, nameNow(me, _id), at))
    return owners.map(({ _id }) => ({ ...customer, _id }))
  })
  return [...new Map(now.map(customer => [customer._id, customer])).values()]
}

const customerNow = (me: Me, id: string) => me.table(Contacts).get(id) ?? me.table(ClientCompanies).get(id)

const nameNow = (me: Me, id: string): string =>
  me.table(Contacts).get(id)?.contactname ?? me.table(ClientCompanies).get(id)?.companyname ?? ''
