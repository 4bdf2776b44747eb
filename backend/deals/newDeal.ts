import { withLink } from 'backend/payments/payments'
import { answers, slow } from 'backend/platform/answers'
import { Deals } from 'backend/platform/kinds'
import { settleSale } from 'backend/products/stock'
import { tellStored } from 'backend/record/happened'
import { madeBy, store } from 'backend/record/newRecords'
import { begun, close } from 'backend/record/staged'
import { DealRecord } from 'model/deals/deals'
import { newDealMethods } from 'model/deals/newDeal'
import { clean } from 'model/platform/schema'
import { addOffer, followOffers } from './offers'

export const newDealAnswers = answers(newDealMethods, {
  addLead: slow(async (me, { paymentLink: payment, status, ...typed }, offer) => {
    me.needs('deals', 'add')
    const { _id, currency } = typed
    const paymentLink = payment && (await withLink(me, { ...payment, paymentId: _id }, currency))

    return me.transaction((): true => {
      const start = begun(me, 'deal', typed)
      if (!start) return true
      const deal = clean(DealRecord, madeBy(me, { ...typed, ...start, paymentLink }))
      tellStored(me, 'lead', deal, store(me, Deals, deal))
      if (offer) addOffer(me, { ...offer, lead: _id })
      else followOffers(me, _id)
      if (status) {
        close(me, 'deal', _id, { status, endDay: new Date() })
        settleSale(me, me.wants(Deals, _id))
      }
      return true
    })
  }),
})
