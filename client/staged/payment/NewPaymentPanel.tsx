/*
 * Adds a switch for a payment link to the form of a new deal or project, and the payment fields
 * once it is on. It keeps no state of its own: the switch writes `paysOnline` into the form it is
 * given.
 */
import { Switch } from '@mantine/core'
import { t } from 'client/platform/texts'
import type { FieldProps } from 'client/record/fields/field'
import { FieldGrid } from 'client/ui/FieldGrid'
import { Panel } from 'client/ui/Panel'
import { observer } from 'mobx-react-lite'
import { PaymentFields } from './PaymentFields'
import { canBePaidOnline, type NewPayment, type TypedPayment } from './paymentForm'

interface NewPaymentPanelProps {
  currency: string
  form: {
    typed: NewPayment
    field(name: keyof TypedPayment): Pick<FieldProps, 'onChange' | 'error'>
    set(name: 'paysOnline', isWanted: boolean): void
  }
}

/** The customer can pay through a link, which is made with the deal or project. */
export const NewPaymentPanel = observer(function NewPaymentPanel({ currency, form }: NewPaymentPanelProps) {
  const { typed } = form
  // Changing the currency hides the panel but leaves `paysOnline` as it was. `newRequestOf`
  // therefore tests the currency again before it makes a request.
  if (!canBePaidOnline(currency)) return null
  return (
    <Panel title={t('paymentLink')}>
      <FieldGrid isSingle>
        <Switch
          id="paymentLink"
          label={t('createPaymentLink')}
          checked={typed.paysOnline}
          onChange={event => form.set('paysOnline', event.currentTarget.checked)}
        />
        {typed.paysOnline && <PaymentFields field={form.field} typed={typed} />}
      </FieldGrid>
    </Panel>
  )
})
