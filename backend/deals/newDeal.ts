import { withLink } from 'backend/payments/payments'
import { answers, slow } from 'backend/platform/answers'
import { Deals } from 'backend/platform/kinds'
import { settleSale } from 'backend/products/stock'
import { tellStored } from 'backend/record/happened'
import { isClosedForm, madeBy, store } from 'backend/record/newRecords'
import { close, firstPlace } from 'backend/record/staged'
import { visiblePart } from 'model/accounts/rights'
import { DealRecord } from 'model/deals/deals'
import { newDealMethods } from 'model/deals/newDeal'
import { clean } from 'model/platform/schema'
import { addOffer, followOffers } from './offers'

export const newDealAnswers = answers(newDealMethods, {
  addLead: slow(async (me, { paymentLink: payment, status, createdAt, ...typed }, offer) => {
    me.needs('deals', 'add')
    const { _id, line, currency } = typed
    const paymentLink = payment && (await withLink(me, { ...payment, paymentId: _id }, currency))

    return me.transaction((): true => {
      const known = me.table(Deals).get(_id)
      if (isClosedForm(me, known)) return true
      const { pipe, lineDates, index } = known?.line === line ? known : firstPlace(me, 'deal', line)
      const { customFields } = visiblePart(me.rights, 'deals', typed)
      const dated = me.isRoot && createdAt ? { createdAt } : {}
      const deal = clean(
        DealRecord,
        madeBy(me, { ...typed, customFields, paymentLink, pipe, lineDates, index, ...dated }),
      )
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
