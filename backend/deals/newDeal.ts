import { firstLink } from 'backend/payments/payments'
import { answers, slow } from 'backend/platform/answers'
import type { Me } from 'backend/platform/me'
import { tellStored } from 'backend/record/happened'
import { madeBy, store } from 'backend/record/newRecords'
import { begun, close } from 'backend/staged/staged'
import { DealRecord, type PaymentLink } from 'model/deals/deals'
import { type NewDeal, newDealMethods } from 'model/deals/newDeal'
import type { NewOffer } from 'model/deals/offerMethods'
import { clean } from 'model/platform/schema'
import { Deals } from './kinds'
import { addOffer } from './offers'
import { followOffers } from './sale'
import { settleDeal } from './settle'

export const newDealAnswers = answers(newDealMethods, {
  addLead: slow(async (me, typed, offer) => {
    const paymentLink = await firstLink(me.needs('deals', 'add'), 'deal', typed)
    return me.transaction(() => addDeal(me, { ...typed, paymentLink }, { offer }))
  }),
})

interface ComesWith {
  offer?: Omit<NewOffer, 'lead'>
  /** The form on a web site that it came from. */
  webform?: string
  /** The ids of people who are told besides those whom it concerns. */
  tell?: string[]
}

/** The deal with all that comes of it. It is part of a transaction, in which its customer may be stored as well. */
export function addDeal(
  me: Me,
  { status, ...typed }: Omit<NewDeal, 'paymentLink'> & { paymentLink?: PaymentLink },
  { offer, webform, tell }: ComesWith = {},
): true {
  const { _id } = typed
  const start = begun(me.needs('deals', 'add'), 'deal', typed, !!webform)
  if (!start) return true
  const deal = clean(DealRecord, madeBy(me, { ...typed, ...start, webform }))
  const taken = store(me, Deals, deal, { status })
  tellStored(me, 'lead', deal, taken, tell)
  if (offer) addOffer(me, { ...offer, lead: _id })
  else followOffers(me, _id)
  // Who sends it again does not close what others have reopened meanwhile.
  if (status && taken.has('status')) {
    close(me, 'deal', _id, { status, endDay: new Date() })
    settleDeal(me, _id)
  }
  return true
}
