import { readAmount } from 'client/platform/numbers'
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import type { DealCustomers } from 'client/record/card/cardSpec'
import { PaymentForm } from 'client/staged/payment/paymentForm'
import { useNewStaged } from 'client/staged/useNewStaged'
import { dateText, dayOf } from 'client/ui/dateText'
import { NewDeal } from 'model/deals/newDeal'
import { NewOffer, OfferFields, offerEndingInTime } from 'model/deals/offerMethods'
import { clean } from 'model/platform/schema'
import { recordKinds } from 'model/record/recordKinds'
import { useState } from 'react'
import { newOffer, offerOf, wrongOffer } from './offers/typedOffer'

/** The fields of the offer stand beside those of the deal: both have the same currency. So do those of the payment. */
const NewDealForm = offerEndingInTime(
  NewDeal.extend({
    ...OfferFields.pick({ name: true, startDate: true, validDate: true, products: true, note: true }).shape,
    ...PaymentForm.shape,
  }),
)

const ownFields = () => ({
  ...newOffer(''),
  leadname: '',
  date: dateText(new Date()),
  contactSource: 'none',
  lead_perc: '',
})

/** The choice is kept on this device. */
const offerChoice = 'leadCreateWithOffer'

/** The form for a new deal, with an offer or without. */
export function useDealForm(customers: DealCustomers) {
  const [withOffer, setWithOffer] = useState(() => localStorage.getItem(offerChoice) === 'true')
  const form = useNewStaged({
    kind: 'deal',
    customers,
    schema: NewDealForm,
    own: ownFields,
    means: typed => ({
      // What was typed into an offer that is not wanted any more can be no fault.
      ...offerOf(withOffer ? typed : newOffer(typed.currency)),
      ...(withOffer && { budget: 0 }),
      date: dayOf(typed.date),
      lead_perc: typed.lead_perc.trim() ? readAmount(typed.lead_perc) : undefined,
    }),
    wrong: {
      leadname: () => t('company.ad_bos_ola_bilmez'),
      contactSource: () => t('contact.menbeyi_sec'),
      date: () => t('validationErrors.invalidDate', { name: t('lead.gozlenilen_tarix') }),
      lead_perc: () => t('percentWrong'),
      ...wrongOffer,
    },
    method: 'addLead',
    args(record): [NewDeal, NewOffer?] {
      const deal = clean(NewDeal, record)
      // Its id is that of the deal, so that both are known again when the form is sent twice.
      return withOffer ? [deal, clean(NewOffer, { ...record, lead: record._id })] : [deal]
    },
    done: 'lead.sozlesme_elave_olundu',
    onAdded: ({ _id }) => go(recordKinds.deal.path + _id),
  })
  return {
    ...form,
    withOffer,
    chooseOffer(isWanted: boolean) {
      localStorage.setItem(offerChoice, String(isWanted))
      setWithOffer(isWanted)
    },
  }
}
export type OpenDealForm = ReturnType<typeof useDealForm>
