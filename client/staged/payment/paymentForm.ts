import { Tenants } from 'client/platform/collections'
import { readAmount, typedAmount } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { currencyName } from 'client/record/names'
import type { PaymentLink } from 'model/deals/deals'
import type { PaymentRequest } from 'model/payments/paymentMethods'
import { Amount, record, text } from 'model/platform/schema'

/** What the form for a payment link holds; its fields are known by these names. */
const texts = {
  paymentName: text(),
  paymentNameRu: text(),
  paymentNameEn: text(),
  paymentDescription: text(),
  paymentDescriptionRu: text(),
  paymentDescriptionEn: text(),
}
/** The form is complete: every text is there, and the price can be read. */
export const PaymentForm = record({ ...texts, paymentPrice: Amount.min(0) })

export type TypedPayment = Record<keyof typeof PaymentForm.shape, string>
export const paymentFields = Object.keys(PaymentForm.shape) as (keyof TypedPayment)[]

export const typedPayment = ({ name, description, amount }: Partial<PaymentLink> = {}): TypedPayment => ({
  paymentName: name?.az ?? '',
  paymentNameRu: name?.ru ?? '',
  paymentNameEn: name?.en ?? '',
  paymentDescription: description?.az ?? '',
  paymentDescriptionRu: description?.ru ?? '',
  paymentDescriptionEn: description?.en ?? '',
  paymentPrice: typedAmount(amount),
})

/** What the fields mean to `PaymentForm`; whatever else stands in the form is not its business. */
export const paymentOf = (typed: TypedPayment) => ({
  ...Object.fromEntries(paymentFields.map(name => [name, typed[name]])),
  paymentPrice: readAmount(typed.paymentPrice),
})

export const requestOf = (typed: TypedPayment): Omit<PaymentRequest, 'paymentId'> => ({
  name: { az: typed.paymentName, ru: typed.paymentNameRu, en: typed.paymentNameEn },
  description: { az: typed.paymentDescription, ru: typed.paymentDescriptionRu, en: typed.paymentDescriptionEn },
  amount: readAmount(typed.paymentPrice) ?? 0,
})

/** The company has a merchant account, which takes nothing but manats. */
export const canBePaidOnline = (currency: string | undefined) =>
  !!Tenants.findOne()?.pulpalSettings && currencyName(currency) === 'AZN'

// With a new deal or project

/** What the form for the record holds beside its own fields. */
export const newPayment = () => ({ ...typedPayment(), paysOnline: false })
export type NewPayment = ReturnType<typeof newPayment>

const isWanted = ({ paysOnline }: NewPayment, currency: string) => paysOnline && canBePaidOnline(currency)
/** Complete, so that nothing is missing where nobody wants a link. */
const noPayment = Object.fromEntries(paymentFields.map(name => [name, '0'])) as TypedPayment

/** What was typed into a payment that is not wanted any more can be no fault. */
export const newPaymentOf = (typed: NewPayment, currency: string) =>
  paymentOf(isWanted(typed, currency) ? typed : noPayment)
export const newRequestOf = (typed: NewPayment, currency: string) =>
  isWanted(typed, currency) ? requestOf(typed) : undefined
export const wrongPayment = Object.fromEntries(paymentFields.map(name => [name, () => t('fillAllPaymentFields')]))
