import { TextInput } from '@mantine/core'
import { t } from 'client/platform/texts'
import type { FieldProps } from 'client/record/fields/field'
import { AmountField } from 'client/ui/AmountField'
import { observer } from 'mobx-react-lite'
import { paymentFields, type TypedPayment } from './paymentForm'

export const paymentLabels = {
  paymentName: 'paymentName',
  paymentNameRu: 'paymentNameRu',
  paymentNameEn: 'paymentNameEn',
  paymentDescription: 'paymentDesc',
  paymentDescriptionRu: 'paymentDescRu',
  paymentDescriptionEn: 'paymentDescEn',
  paymentPrice: 'paymentPrice',
} as const

interface PaymentFieldsProps {
  /** Ties an input to its place in the form, which may hold more than the payment. */
  field(name: keyof TypedPayment): Pick<FieldProps, 'onChange' | 'error'>
  typed: TypedPayment
}

/** What a customer reads in his language before he pays, and how much it is. */
export const PaymentFields = observer(function PaymentFields({ field, typed }: PaymentFieldsProps) {
  return paymentFields.map(name => {
    const common = { id: name, label: t(paymentLabels[name]), required: true, ...field(name), value: typed[name] }
    return name === 'paymentPrice' ? (
      <AmountField key={name} {...common} rightSection="AZN" rightSectionWidth={48} />
    ) : (
      <TextInput key={name} {...common} autoComplete="off" />
    )
  })
})
