import { firstLink } from 'backend/payments/payments'
import { answers, slow } from 'backend/platform/answers'
import { Deals } from 'backend/platform/kinds'
import { settleSale } from 'backend/products/stock'
import { tellStored } from 'backend/record/happened'
import { madeBy, store } from 'backend/record/newRecords'
import { begun, close } from 'backend/staged/staged'
import { DealRecord } from 'model/deals/deals'
import { newDealMethods } from 'model/deals/newDeal'
import { clean } from 'model/platform/schema'
import { addOffer, followOffers } from './offers'

export const newDealAnswers = answers(newDealMethods, {
  addLead: slow(async (me, { status, ...typed }, offer) => {
    const { _id } = typed
    const paymentLink = await firstLink(me.needs('deals', 'add'), 'deal', typed)

    return me.transaction((): true => {
      const start = begun(me, 'deal', typed)
      if (!start) return true
      const deal = clean(DealRecord, madeBy(me, { ...typed, ...start, paymentLink }))
      const taken = store(me, Deals, deal, { status })
      tellStored(me, 'lead', deal, taken)
      if (offer) addOffer(me, { ...offer, lead: _id })
      else followOffers(me, _id)
      // Who sends it again does not close what others have reopened meanwhile.
      if (status && taken.has('status')) {
        close(me, 'deal', _id, { status, endDay: new Date() })
        settleSale(me, me.wants(Deals, _id))
      }
      return true
    })
  }),
})
