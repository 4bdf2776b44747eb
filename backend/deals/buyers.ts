import type { Me } from 'backend/platform/me'
import { Projects } from 'backend/projects/kinds'
import { isSame } from 'live/merge'
import type { DealRecord } from 'model/deals/deals'
import { Deals } from './kinds'
import { hasOffer } from './offers'
import { settlePaper } from './papers'

type Buyer = Pick<DealRecord, 'contacts' | 'company' | 'voen'>
const buyerOf = ({ contacts, company, voen }: Buyer) => ({ contacts, company, voen })

/** Whoever corrects the buyer of a deal corrects that of its project and of its paper, whether he may edit those or not. */
export function correctDeal(me: Me, id: string, correct: () => true): true {
  const before = me.table(Deals).get(id)!
  correct()
  const deal = me.table(Deals).get(id)!
  const project = me.table(Projects).get(deal.project_id ?? '')
  if (project && !isSame(buyerOf(deal), buyerOf(before)))
    me.backend.store.database.put(me.table(Projects), { ...project, ...correctedBuyer(project, before, deal) })
  return settlePaper(me, id)
}

/** The other way round, too, but an offer goes on to name whom it was made for. */
export function correctProject(me: Me, id: string, correct: () => true): true {
  const before = me.table(Projects).get(id)!
  correct()
  const project = me.table(Projects).get(id)!
  if (isSame(buyerOf(project), buyerOf(before))) return true
  for (const deal of me.table(Deals).lookUp('project_id', id)) {
    if (hasOffer(me, deal._id)) continue
    me.backend.store.database.put(me.table(Deals), { ...deal, ...correctedBuyer(deal, before, project) })
    settlePaper(me, deal._id)
  }
  return true
}

/** What was different before is meant to be: the work may be for a daughter of the company that pays. */
function correctedBuyer(twin: Buyer, before: Buyer, { contacts, company, voen }: Buyer): Buyer {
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
