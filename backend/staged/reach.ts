import { Deals } from 'backend/deals/kinds'
import { withKey } from 'backend/platform/correspondence'
import { ownersNow } from 'backend/platform/customers'
import type { Me } from 'backend/platform/me'
import { type RecordOf, seenRecord } from 'backend/platform/recordTables'
import { customerField, stagedOf } from 'backend/record/cards'
import { customersNow, formerCustomers, seenUntilDeleted, selvesOf } from 'backend/record/formerCustomers'
import { Former } from 'backend/record/kinds'
import { seenCustomers } from 'backend/record/similar'
import { canSeeDealsOf, isHidden, visiblePart } from 'model/accounts/rights'
import type { EmailEntry, PhoneEntry } from 'model/contacts/contacts'
import { fold } from 'model/platform/letters'
import type { Receiver } from 'model/platform/mergeCodes'
import { phoneKey, phoneKeysIn, separateNumbers } from 'model/platform/phones'
import { type CustomerKind, nameOf, type OwnerKind, type RecordKind, recordKinds } from 'model/record/recordKinds'
import type { Caller, Customer } from 'model/staged/callers'

/** A switchboard may stand in hundreds of records. */
const mostNamed = 10

/**
 * Whose number it is: contacts, their companies and those that have it themselves, and what they are about to buy. Of a
 * call or a message that was, its own `customers` say it.
 */
export function callerOf(me: Me, number: string, customers: readonly Customer[] = []): Caller {
  const owners = customers.length > 0 ? customersNow(me, customers) : ownersNow(me)(phoneKey(number))
  const contacts = seenCustomers(me, 'contact', owners).slice(0, mostNamed)
  const hidesEmployers = isHidden(me.rights, 'contacts', 'company')
  const employed = contacts.map(({ _id, company }) => owners.find(owner => owner._id === _id)?.company ?? company)
  const employers = [...employed, ...seenUntilDeleted(me, customers).map(({ company }) => company)].flatMap(
    employer => (employer && !hidesEmployers && seenRecord(me, 'company', employer)) || [],
  )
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
  /** With whom its calls and messages were; nobody where the person may not see numbers or addresses. */
  byPhone: Side[]
  byEmail: Side[]
  /** Fills the codes of a text for him: `fillSms(text, receiver)`. */
  receiver: Receiver
}

/** A customer behind a record, by his numbers or by his addresses. */
interface Side {
  /** Those that he has now. */
  ways: string[]
  /** The same as they are compared, for what was said before anybody had them. */
  keys: string[]
  /** He, and whoever was deleted and is the same person. */
  ids: string[]
}

type Field = 'phones' | 'emails'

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
    const sidesBy = (field: Field): Side[] => {
      if (kind === 'contact' || kind === 'company') return sideOf(me, kind, record, field)
      return upToFirst([
        ...(record.contacts ? sideOf(me, 'contact', contact, field) : formerSides(me, kind, _id, 'contact', field)),
        ...(record.company ? sideOf(me, 'company', company, field) : formerSides(me, kind, _id, 'company', field)),
      ])
    }
    const [byPhone, byEmail] = [sidesBy('phones'), sidesBy('emails')]
    return {
      _id,
      phones: byPhone.at(-1)?.ways ?? [],
      emails: byEmail.at(-1)?.ways ?? [],
      byPhone,
      byEmail,
      receiver: { type: recordKinds[kind].filterType, record, related: { contact, companies: company } },
    }
  })

function sideOf(me: Me, kind: CustomerKind, record: Ways | undefined, field: Field): Side[] {
  if (!record?.[field]) return []
  const { _id = '', phones = [], emails = [] } = record
  const ways = {
    phones: phones.flatMap(({ number }) => separateNumbers(number)),
    emails: emails.map(({ value }) => value),
  }
  const keys = { phones: ways.phones.flatMap(phoneKeysIn), emails: ways.emails.map(fold) }
  const ids = selvesOf(me, _id, nameOf(kind, record), [...keys.phones, ...keys.emails])
  return [{ ways: ways[field], keys: keys[field], ids }]
}

/**
 * Each who was deleted is compared with all who had his number. Where a whole staff had one, that would keep everybody else
 * waiting.
 */
const mostCompared = 10_000

/** Whom a record named until he was deleted. */
export const formerSides = (me: Me, kind: OwnerKind, id: string, customer: CustomerKind, field: Field): Side[] =>
  isHidden(me.rights, recordKinds[kind].module, customerField[customer])
    ? []
    : formerCustomers(me, customer, id, field).map(({ _id, name = '', ways = [] }, _index, { length }) => {
        const quick = ways.filter(at => length * me.table(Former).howMany('ways', at) <= mostCompared)
        return { ways: [], keys: ways, ids: selvesOf(me, _id, name, quick) }
      })

/** Up to the first who has any: what was said with those before him stays. */
function upToFirst(sides: Side[]): Side[] {
  const first = sides.findIndex(({ ways }) => ways.length > 0)
  return first < 0 ? sides : sides.slice(0, first + 1)
}

/** What calls and messages with the customers behind records are found by. */
const keysOf = (sides: readonly Side[]) => sides.flatMap(({ ids, keys }) => [...ids.map(withKey), ...keys])
export const keysByPhone = (reached: readonly Reach[]): string[] => reached.flatMap(({ byPhone }) => keysOf(byPhone))
export const keysByEmail = (reached: readonly Reach[]): string[] => reached.flatMap(({ byEmail }) => keysOf(byEmail))

/** What the person may see of the record; nothing where he does not see it at all. */
function partOf<Name extends RecordKind>(me: Me, kind: Name, id?: string | null): Partial<RecordOf[Name]> | undefined {
  const record = id ? seenRecord(me, kind, id) : undefined
  return record && visiblePart(me.rights, recordKinds[kind].module, record)
}
