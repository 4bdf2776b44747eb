import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import type { WazzupContactRecord } from 'model/messaging/messages'
import { phoneKey } from 'model/platform/phones'
import type { Customer } from 'model/staged/callers'
import { Calls, IncomingEmails, type Said, type SaidKind, SentEmails, SentSms } from './correspondence'
import type { PutEntry } from './entries'
import type { Me } from './me'

// Whom calls and messages were with. It stays so, whoever has the number or the address later.

export const saidKinds = [Calls, IncomingEmails, SentEmails, SentSms] as unknown as SaidKind<Said>[]

/** A chat is with whom its last message was. */
export const chatWays = { waysOf: ({ phone }: WazzupContactRecord) => [phoneKey(phone)] }

/** A switchboard may stand in hundreds of records: what came from there is found by its number. */
export const mostOwners = 10

/** The entry with those whom it was with. */
export function withCustomers<Doc extends { customers?: Customer[] }>(
  kind: { waysOf(entry: Doc): string[] },
  entry: Doc,
  ownersOf: (way: string) => Customer[],
): Doc {
  const customers = [...new Set(kind.waysOf(entry))].flatMap(way => {
    const owners = way ? ownersOf(way) : []
    return owners.length > mostOwners ? [] : owners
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
