import { CompanyMe, type Me } from 'backend/platform/me'
import { recordTables, seenRecord } from 'backend/platform/recordTables'
import { Projects } from 'backend/projects/kinds'
import { tellEdit } from 'backend/record/cards'
import { hasMoney, mustKeepCurrency } from 'backend/record/payments'
import { isSame } from 'live/merge'
import type { DealRecord } from 'model/deals/deals'
import { offerInForce } from 'model/deals/offers'
import type { StagedKind } from 'model/record/recordKinds'
import { Deals, Offers, Papers } from './kinds'
import { settlePaper } from './papers'

// A deal and the project that was made from it are one sale, with one price and one buyer: whoever corrects the one corrects
// the other, whether he may edit that or not.

type Sale = Pick<DealRecord, '_id' | 'budget' | 'currency' | 'contacts' | 'company' | 'voen'>

/** Its budget and currency are those of an offer, whoever may see that, and cannot be typed. */
export const hasOffer = (me: Me, dealId: string) => me.table(Offers).lookUp('lead', dealId).length > 0

/**
 * The newest offer says what the deal is worth, whoever may see them. When the last one has gone, that stays; so does the
 * currency in which a deal is paid for.
 */
export function followOffers(me: Me, dealId: string) {
  const deal = me.table(Deals).get(dealId)
  const offer = offerInForce(me.table(Offers).lookUp('lead', dealId))
  if (!deal || !offer) return
  const { total: budget, currency } = offer
  if (deal.currency !== currency) mustKeepCurrency(me, deal.project_id, currency)
  const changed = { ...deal, budget, currency }
  me.backend.store.database.put(me.table(Deals), changed)
  passPrice(me, changed)
}

export function correctDeal(me: Me, id: string, correct: () => true): true {
  const before = me.table(Deals).get(id)!
  correct()
  const deal = me.table(Deals).get(id)!
  if (isRepriced(deal, before)) passPrice(me, deal)
  if (!isResold(deal, before)) return true
  const project = me.table(Projects).get(deal.project_id ?? '')
  if (project) adapt(me, 'project', project._id, correctedBuyer(project, before, deal))
  return settlePaper(me, id)
}

/**
 * The deal may be won by now: nobody owes a part that was let off. But an offer goes on to name whom it was made for, and only
 * gets the tax number that he had not told yet.
 */
export function correctProject(me: Me, id: string, correct: () => true): true {
  const before = me.table(Projects).get(id)!
  correct()
  const project = me.table(Projects).get(id)!
  const { budget, currency, voen } = project
  const isSameBuyer = isSame(buyerOf(project), buyerOf({ ...before, voen }))
  for (const deal of me.table(Deals).lookUp('project_id', id)) {
    if (isRepriced(project, before) && deal.currency === currency) adapt(me, 'deal', deal._id, { budget })
    const isOffered = hasOffer(me, deal._id)
    const { voen: printed } = me.table(Papers).get(deal._id) ?? deal
    if (!isResold(project, before) || (isOffered && (printed || !isSameBuyer))) continue
    adapt(me, 'deal', deal._id, correctedBuyer(deal, before, project))
    if (!isOffered) settlePaper(me, deal._id)
  }
  return true
}

/** To the project, unless that is closed; the currency of money that is booked on it stays. */
function passPrice(me: Me, { project_id = '', budget, currency }: DealRecord) {
  const project = me.table(Projects).get(project_id)
  if (project?.status !== null || (project.currency !== currency && hasMoney(me, project._id))) return
  adapt(me, 'project', project._id, { budget, currency })
}

/** Its history tells of it, too: as a deed of the company's where whoever did it does not see the record. */
function adapt(me: Me, kind: StagedKind, id: string, changes: Partial<Sale>) {
  const table = me.table<Sale>(recordTables[kind])
  const before = table.get(id)!
  me.backend.store.database.put(table, { ...before, ...changes })
  tellEdit(seenRecord(me, kind, id) ? me : new CompanyMe(me.backend, me.tenantId, me.tenant.name), kind, before)
}

const isRepriced = (sale: Sale, before: Sale) => sale.budget !== before.budget || sale.currency !== before.currency
const isResold = (sale: Sale, before: Sale) => !isSame(buyerOf(sale), buyerOf(before))
const buyerOf = ({ contacts, company, voen }: Sale) => ({ contacts, company, voen })

/** What was different before is meant to be: the work may be for a daughter of the company that pays. */
function correctedBuyer(twin: Sale, before: Sale, { contacts, company, voen }: Sale): Partial<Sale> {
  const isOfCompany = twin.company === before.company
  // An empty number and none are the same.
  const hadSameNumber = (twin.voen || '') === (before.voen || '')
  const takesNumber = isOfCompany && (company !== before.company || hadSameNumber)
  return {
    contacts: twin.contacts === before.contacts ? contacts : twin.contacts,
    company: isOfCompany ? company : twin.company,
    voen: takesNumber ? voen : twin.voen,
  }
}
