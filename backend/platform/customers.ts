import { setImmediate as nextTurn } from 'node:timers/promises'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Chats } from 'backend/messaging/kinds'
import type { WazzupContactRecord } from 'model/messaging/messages'
import { phoneKey } from 'model/platform/phones'
import type { Customer } from 'model/staged/callers'
import type { Backend } from './backend'
import { Calls, IncomingEmails, type Said, type SaidKind, SentEmails, SentSms, withKey } from './correspondence'
import type { PutEntry } from './entries'
import { DeletedCustomers } from './kinds'
import { CompanyMe, type Me } from './me'

// Whom calls and messages were with. It stays so, whoever has the number or the address later.

export const saidKinds = [Calls, IncomingEmails, SentEmails, SentSms] as unknown as SaidKind<Said>[]

/** A chat is with whom its last message was. */
export const chatWays = { waysOf: ({ phone }: WazzupContactRecord) => [phoneKey(phone)] }

/** A switchboard may stand in hundreds of records: what came from there is found by its number. */
const mostKept = 10

/** The entry with those whom it was with. */
export function withCustomers<Doc extends { customers?: Customer[] }>(
  kind: { waysOf(entry: Doc): string[] },
  entry: Doc,
  ownersOf: (way: string) => Customer[],
): Doc {
  const customers = [...new Set(kind.waysOf(entry))].flatMap(way => {
    const owners = way ? ownersOf(way) : []
    return owners.length > mostKept ? [] : owners
  })
  return customers.length > 0 ? { ...entry, customers } : entry
}

/** Who has a number or an address now, whoever may see it. */
export const ownersNow =
  (me: Me) =>
  (at: string): Customer[] => {
    const path = at.includes('@') ? 'addresses' : 'phoneKeys'
    const contacts = me.table(Contacts).lookUp(path, at)
    const companies = me.table(ClientCompanies).lookUp(path, at)
    return [
      ...contacts.map(({ _id, company }) => ({ _id, at, company: company || undefined })),
      ...companies.map(({ _id }) => ({ _id, at })),
    ]
  }

/** Stores what is said now with those whom it is with: `putSaid(me)(Calls, call)`. */
export function putSaid(me: Me): PutEntry {
  const ownersOf = ownersNow(me)
  return (kind, entry) => {
    const said = saidKinds.find(({ name }) => name === kind.name)
    const kept = said ? (withCustomers(said, entry, ownersOf) as typeof entry) : entry
    me.backend.store.database.put(me.entries(kind), kept)
  }
}

/** Whoever deletes a customer may enter him anew: what was said with him is found by number and address again. */
export function letGoOf(me: Me, customers: readonly string[]) {
  me.insertMissing(
    DeletedCustomers,
    customers.map(_id => ({ _id })),
  )
  me.afterwards(() => releaseCorrespondence(me.backend))
}

/** Some at a time, as there may be thousands of calls. What a process that ended has left goes on an hour later. */
export async function releaseCorrespondence(backend: Backend) {
  for (const tenant of backend.tenants) {
    const me = new CompanyMe(backend, tenant)
    while (!backend.store.isClosed && !me.transaction(() => releaseSome(me))) await nextTurn()
  }
}

const atOnce = 200

/** Says whether that was all. */
function releaseSome(me: Me): boolean {
  const { database } = me.backend.store
  let left = atOnce
  for (const { _id } of me.find(DeletedCustomers)) {
    const others = (customers: Customer[] = []) => customers.filter(customer => customer._id !== _id)
    for (const kind of saidKinds) {
      const entries = me.entries(kind)
      const found = entries.newest({ key: withKey(_id) }, 0, left)
      for (const entry of found) database.put(entries, { ...entry, customers: others(entry.customers) })
      left -= found.length
      if (left === 0) return false
    }
    for (const chat of me.lookUp(Chats, 'customer', _id))
      me.change(Chats, chat._id, { customers: others(chat.customers) })
    me.remove(DeletedCustomers, _id)
    if (--left === 0) return false
  }
  return true
}
