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

/** The paper of a deal as it would be written now. */
export function paperOf(
  { _id, contacts: contactId, company: companyId, voen }: DealRecord,
  offers: readonly OfferRecord[],
  { name, bankRequisite, profile }: Pick<TenantRecord, 'name' | 'bankRequisite' | 'profile'>,
  nameOf: (kind: NamedKind, id?: string) => string | undefined,
): KeptPaper {
  const lines = offers.flatMap(({ products }) => products)
  const places = lines.flatMap(({ store, branch }) => [
    [store, nameOf('store', store)],
    [branch, nameOf('branch', branch)],
  ])
  return {
    _id,
    sender: { name, voen: bankRequisite?.bankvoen, logo: profile.logo },
    contactId,
    contact: nameOf('contact', contactId),
    companyId,
    company: nameOf('company', companyId),
    voen,
    places: Object.fromEntries(places.filter(([, name]) => name)),
  }
}
