import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { removeWithFiles } from 'backend/files/attachments'
import { Branches, Stores } from 'backend/organisation/kinds'
import type { Me } from 'backend/platform/me'
import { seesOrSaw } from 'backend/record/former'
import { isHidden } from 'model/accounts/rights'
import type { OfferItem } from 'model/deals/offers'
import { type KeptPaper, OfferPaper, paperOf, senderOf, withOpenFields } from 'model/deals/papers'
import { partOf } from 'model/platform/schema'
import { Deals, Offers, Papers } from './kinds'

/** While a deal is closed, its offers say who sold what to whom on that day. The papers of an open deal follow. */
export function settlePaper(me: Me, id: string): true {
  const deal = me.table(Deals).get(id)!
  const kept = me.table(Papers).get(id)
  if (deal.status === null) return !kept || removeWithFiles(me, Papers, kept)
  const paper = paperOf(deal, me.table(Offers).lookUp('lead', id), me.tenant, kept, (kind, id = '') => {
    if (kind === 'contact') return me.table(Contacts).get(id)?.contactname
    if (kind === 'company') return me.table(ClientCompanies).get(id)?.companyname
    return me.table(kind === 'store' ? Stores : Branches).get(id)?.name
  })
  me.backend.store.database.put(me.table(Papers), paper)
  return true
}

/** What the company lacked when deals were closed comes onto their papers once it is there. */
export function fillingPapers(me: Me, company: typeof me.tenant): (() => void)[] {
  const now = senderOf(company)
  const lacks = ({ sender }: KeptPaper) =>
    (['name', 'voen', 'logo'] as const).some(field => now[field] && !sender[field])
  return me.find(Papers, lacks).map(({ _id }) => () => {
    const paper = me.get(Papers, _id)
    if (paper) me.change(Papers, _id, { sender: withOpenFields(paper.sender, now) })
  })
}

/** What the person may know of the paper of a closed deal. */
export function visiblePaper(me: Me, dealId: string): OfferPaper | undefined {
  const paper = me.table(Papers).get(dealId)
  if (!paper) return undefined
  const shows = (field: string) => !isHidden(me.rights, 'deals', field)
  const { contact, contactId, company, companyId, voen } = paper
  const knowsContact = shows('contacts') && me.can('contacts', 'show') && seesOrSaw(me, Contacts, contactId)
  const knowsCompany = shows('company') && me.can('companies', 'show') && seesOrSaw(me, ClientCompanies, companyId)
  return {
    ...partOf(OfferPaper, paper),
    contact: knowsContact ? contact : undefined,
    company: knowsCompany ? company : undefined,
    // The buyer may have told it only after the deal was closed.
    voen: shows('voen') ? voen || me.table(Deals).get(dealId)?.voen : undefined,
  }
}

/** What store and branch of a line were called when its deal was closed. */
export function placeNames(me: Me, dealId: string, { store = '', branch = '' }: OfferItem) {
  const places = me.table(Papers).get(dealId)?.places
  return {
    storeName: seesOrSaw(me, Stores, store) ? places?.[store] : undefined,
    branchName: seesOrSaw(me, Branches, branch) ? places?.[branch] : undefined,
  }
}
