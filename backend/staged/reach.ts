import { Deals } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { type RecordOf, seenRecord } from 'backend/platform/recordTables'
import { stagedOf } from 'backend/record/cards'
import { whoHas } from 'backend/record/similar'
import { canSeeDealsOf, visiblePart } from 'model/accounts/rights'
import type { EmailEntry, PhoneEntry } from 'model/contacts/contacts'
import type { Receiver } from 'model/platform/mergeCodes'
import { type CustomerKind, type OwnerKind, type RecordKind, recordKinds } from 'model/record/recordKinds'
import type { Caller } from 'model/staged/callers'

/** A switchboard may stand in hundreds of records. */
const mostNamed = 10

/** Whose number it is: contacts, their companies and those that have it themselves, and what they are about to buy. */
export function callerOf(me: Me, number: string): Caller {
  const contacts = whoHas(me, 'contact', number).slice(0, mostNamed)
  const employers = contacts.flatMap(({ _id }) => {
    const company = partOf(me, 'contact', _id)?.company
    return (company && seenRecord(me, 'company', company)) || []
  })
  const companies = [...new Set([...employers, ...whoHas(me, 'company', number)])].slice(0, mostNamed)
  const deals = [
    ...contacts.flatMap(({ _id }) => openDealsOf(me, 'contact', _id)),
    ...companies.flatMap(({ _id }) => openDealsOf(me, 'company', _id)),
  ].sort((a, b) => b.createdAt.getTime() - a.createdAt.getTime())
  return {
    contacts: contacts.map(({ _id, contactname }) => ({ _id, contactname })),
    companies: companies.map(({ _id, companyname }) => ({ _id, companyname })),
    leads: [...new Map(deals.map(({ _id, leadname }) => [_id, { _id, leadname }])).values()].slice(0, mostNamed),
  }
}

const openDealsOf = (me: Me, kind: CustomerKind, id: string) =>
  canSeeDealsOf(me.rights, recordKinds[kind].module)
    ? stagedOf(me, kind, id, Deals, 'deals').filter(({ status }) => status === null)
    : []

/** How somebody can be written to or called because of a record. */
export interface Reach {
  /** Of the record. */
  _id: string
  phones: string[]
  emails: string[]
  /** Fills the codes of a text for him: `fillSms(text, receiver)`. */
  receiver: Receiver
}

/** What of a record says how to reach somebody. */
interface Ways {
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
    const phones = ways.find(one => one?.phones?.length)?.phones ?? []
    const emails = ways.find(one => one?.emails?.length)?.emails ?? []
    return {
      _id,
      phones: phones.map(({ number }) => number),
      emails: emails.map(({ value }) => value),
      receiver: { type: recordKinds[kind].filterType, record, related: { contact, companies: company } },
    }
  })

/** What the person may see of the record; nothing where he does not see it at all. */
function partOf<Name extends RecordKind>(me: Me, kind: Name, id?: string | null): Partial<RecordOf[Name]> | undefined {
  const record = id ? seenRecord(me, kind, id) : undefined
  return record && visiblePart(me.rights, recordKinds[kind].module, record)
}
