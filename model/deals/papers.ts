import type { TenantRecord } from 'model/accounts/tenant'
import { dictionary, Id, OptionalId, optionalText, record, text } from 'model/platform/schema'
import type { z } from 'zod'
import type { DealRecord } from './deals'
import type { OfferRecord } from './offers'

/** What stands on the paper of an offer besides the offer itself. */
export const OfferPaper = record({
  /** The company that offers, with its tax number and the picture in its head. */
  sender: record({ name: optionalText(), voen: optionalText(), logo: OptionalId }),
  // Whom it is for, with his tax number.
  contact: optionalText(),
  company: optionalText(),
  voen: optionalText(),
})
export type OfferPaper = z.infer<typeof OfferPaper>

/** The paper as it was when the deal was closed, whose id it has. */
export const KeptPaper = OfferPaper.extend({
  _id: Id,
  contactId: OptionalId,
  companyId: OptionalId,
  /** The names of the stores and branches that sold, by their ids. */
  places: dictionary(text()),
})
export type KeptPaper = z.infer<typeof KeptPaper>

type NamedKind = 'contact' | 'company' | 'store' | 'branch'

type Sender = OfferPaper['sender']
type Company = Pick<TenantRecord, 'name' | 'bankRequisite' | 'profile'>

export const senderOf = ({ name, bankRequisite, profile }: Company): Sender => ({
  name,
  voen: bankRequisite?.bankvoen,
  logo: profile.logo,
})

/** What was still open is filled in. */
export const withOpenFields = (sender: Sender, now: Sender): Sender => ({
  ...now,
  ...Object.fromEntries(Object.entries(sender).filter(([, value]) => value)),
})

/**
 * The paper of a closed deal. What others have changed around the deal since it was `kept`, such as a name, stays as it
 * was then; whoever corrects the deal itself corrects its paper.
 */
export function paperOf(
  deal: DealRecord,
  offers: readonly OfferRecord[],
  tenant: Company,
  kept: KeptPaper | undefined,
  nameOf: (kind: NamedKind, id?: string) => string | undefined,
): KeptPaper {
  const lines = offers.flatMap(({ products }) => products)
  const places = lines.flatMap(({ store, branch }) => [
    [store, nameOf('store', store)],
    [branch, nameOf('branch', branch)],
  ])
  // A deal names nobody any more once he is deleted, or when somebody has taken him out.
  const buyer = (kind: NamedKind, id?: string, before?: string, name?: string) =>
    id === before || (!id && !nameOf(kind, before)) ? [before, name] : [id, nameOf(kind, id)]
  const [contactId, contact] = buyer('contact', deal.contacts, kept?.contactId, kept?.contact)
  const [companyId, company] = buyer('company', deal.company, kept?.companyId, kept?.company)
  return {
    _id: deal._id,
    sender: withOpenFields(kept?.sender ?? {}, senderOf(tenant)),
    contactId,
    contact,
    companyId,
    company,
    voen: deal.voen,
    places: { ...Object.fromEntries(places.filter(([, name]) => name)), ...kept?.places },
  }
}
