import { Deals } from 'backend/deals/kinds'
import { withKey } from 'backend/platform/correspondence'
import { ownersNow } from 'backend/platform/customers'
import type { Me } from 'backend/platform/me'
import { type RecordOf, seenRecord } from 'backend/platform/recordTables'
import { stagedOf } from 'backend/record/cards'
import { seenCustomers } from 'backend/record/similar'
import { canSeeDealsOf, isHidden, visiblePart } from 'model/accounts/rights'
import type { EmailEntry, PhoneEntry } from 'model/contacts/contacts'
import { fold } from 'model/platform/letters'
import type { Receiver } from 'model/platform/mergeCodes'
import { phoneKey, phoneKeysIn, separateNumbers } from 'model/platform/phones'
import { type CustomerKind, type OwnerKind, type RecordKind, recordKinds } from 'model/record/recordKinds'
import type { Caller, Customer } from 'model/staged/callers'

/** A switchboard may stand in hundreds of records. */
const mostNamed = 10

/**
 * Whose number it is: contacts, their companies and those that have it themselves, and what they are about to buy. Of a
 * call or a message that was, its own `customers` say it.
 */
export function callerOf(me: Me, number: string, customers: readonly Customer[] = []): Caller {
  const owners = customers.length > 0 ? customers : ownersNow(me)(phoneKey(number))
  const contacts = seenCustomers(me, 'contact', owners).slice(0, mostNamed)
  const hidesEmployers = isHidden(me.rights, 'contacts', 'company')
  const employers = contacts.flatMap(({ _id, company }) => {
    const employer = customers.find(customer => customer._id === _id)?.company ?? company
    return (employer && !hidesEmployers && seenRecord(me, 'company', employer)) || []
  })
  const companies = [...new Set([...employers, ...seenCustomers(me, 'company', owners)])].slice(0, mostNamed)
  const deals = [
    ...contacts.flatMap(({ _id }) => openDealsOf(me, 'contact', _id)),
    ...companies.flatMap(({ _id }) => openDealsOf(me, 'company', _id)),
  ].sort((a, b) => b.createdAt.getTime() - a.createdAt.getTime())
  return {
    contacts: contacts.map(({ _id, contactname }) => ({ _id, contactname })),
    companies: companies.map(({ _id, companyname }) => ({ _id, companyname })),
    leads: [...new Map(deals.map(({ _id, leadname }) => [_id, { _id, leadname }])).values()].slice(0, mostNamed),
    ...(owners.length > 0 && contacts.length + companies.length === 0 && { isKnown: true }),
  }
}

const openDealsOf = (me: Me, kind: CustomerKind, id: string) =>
  canSeeDealsOf(me.rights, recordKinds[kind].module)
    ? stagedOf(me, kind, id, Deals, 'deals').filter(({ status }) => status === null)
    : []

/** How somebody can be written to or called because of a record. */
interface Reach {
  _id: string
  phones: string[]
  emails: string[]
  /** Whose they are, and who has none any more; nobody where the person may not see any. */
  phonesOf: string[]
  emailsOf: string[]
  /** Fills the codes of a text for him: `fillSms(text, receiver)`. */
  receiver: Receiver
}

/** What of a record says how to reach somebody. */
interface Ways {
  _id?: string
  phones?: PhoneEntry[]
  emails?: EmailEntry[]
  company?: string | null
  /** One, for a deal or a project. */
  contacts?: string | string[]
}

/**
 * The numbers and addresses that the person may see of these records. A deal or a project has those of its contact, else
 * those of its company. Records that he does not see are left out.
 */
export const reachOf = (me: Me, kind: OwnerKind, ids: readonly string[]): Reach[] =>
  [...new Set(ids)].flatMap(_id => {
    const record: Ways | undefined = partOf(me, kind, _id)
    if (!record) return []
    const contact = typeof record.contacts === 'string' ? partOf(me, 'contact', record.contacts) : undefined
    const company = partOf(me, 'company', record.company)
    const ways: (Ways | undefined)[] = kind === 'deal' || kind === 'project' ? [contact, company] : [record]
    const [withPhones, withEmails] = [askedOf(ways, 'phones'), askedOf(ways, 'emails')]
    return {
      _id,
      phones: (withPhones.at(-1)?.phones ?? []).flatMap(({ number }) => separateNumbers(number)),
      emails: (withEmails.at(-1)?.emails ?? []).map(({ value }) => value),
      phonesOf: withPhones.flatMap(({ _id }) => _id ?? []),
      emailsOf: withEmails.flatMap(({ _id }) => _id ?? []),
      receiver: { type: recordKinds[kind].filterType, record, related: { contact, companies: company } },
    }
  })

/** Up to the first who has any: what was said with those before him stays. */
function askedOf(ways: (Ways | undefined)[], field: 'phones' | 'emails'): Ways[] {
  const seen = ways.flatMap(one => (one?.[field] ? [one] : []))
  const first = seen.findIndex(one => one[field]!.length > 0)
  return first < 0 ? seen : seen.slice(0, first + 1)
}

/** What calls and messages with the customers behind records are found by. */
export const keysByPhone = (reached: readonly Reach[]): string[] =>
  reached.flatMap(({ phonesOf, phones }) => [...phonesOf.map(withKey), ...phones.flatMap(phoneKeysIn)])
export const keysByEmail = (reached: readonly Reach[]): string[] =>
  reached.flatMap(({ emailsOf, emails }) => [...emailsOf.map(withKey), ...emails.map(fold)])

/** What the person may see of the record; nothing where he does not see it at all. */
function partOf<Name extends RecordKind>(me: Me, kind: Name, id?: string | null): Partial<RecordOf[Name]> | undefined {
  const record = id ? seenRecord(me, kind, id) : undefined
  return record && visiblePart(me.rights, recordKinds[kind].module, record)
}
