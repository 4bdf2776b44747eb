import { t } from 'client/platform/texts'
import { dateText, dayOf } from 'client/ui/dateText'
import { required } from 'client/ui/required'
import type { OfferRow } from 'model/deals/offerMethods'
import { itemOf, type OfferLine, typedLine } from './lines'

/** An offer as its form holds it. */
export interface TypedOffer {
  name: string
  currency: string
  startDate: string
  validDate: string
  products: OfferLine[]
  note: string
}

export const newOffer = (currency: string): TypedOffer => ({
  name: '0001',
  currency,
  startDate: dateText(new Date()),
  validDate: dateText(new Date()),
  products: [],
  note: '',
})

export const typedOffer = ({
  name,
  currency,
  startDate,
  validDate,
  products = [],
  note = '',
}: OfferRow): TypedOffer => ({
  name,
  // Who may not see it sees it in the lines: all of them have the same.
  currency: currency ?? products.find(line => line.currency)?.currency ?? '',
  startDate: dateText(startDate),
  validDate: dateText(validDate),
  products: products.map(typedLine),
  note,
})

/** What the fields mean to the record; whatever else stands in the form is not its business. */
export const offerOf = ({ name, currency, startDate, validDate, products, note }: TypedOffer) => ({
  name,
  currency,
  note,
  startDate: dayOf(startDate),
  validDate: dayOf(validDate),
  products: products.map(itemOf),
})

/** What is said under its wrong fields. */
export const wrongOffer = {
  name: () => required(t('offer_number')),
  startDate: () => t('validationErrors.invalidDate', { name: t('startDate') }),
  validDate: (type: string) =>
    type === 'invalid' ? t('offer.endsBeforeStart') : t('validationErrors.invalidDate', { name: t('offer_end_date') }),
}
