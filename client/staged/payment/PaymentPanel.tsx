/*
 * Shows the payment link of a saved deal or project, and lets those with the right to edit change
 * its texts and price or refresh it. Both ways call the same method of the kind, with the record's
 * id as `paymentId`. Refreshing sends the stored values once more, while the edit form sends what
 * was typed, after checking it.
 */
import { IconRefresh } from '@tabler/icons-react'
import { maySend } from 'client/platform/alerts'
import { can } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { EditForm, EditPanel } from 'client/record/card/EditPanel'
import { SiteLink } from 'client/record/SiteLink'
import { required } from 'client/ui/required'
import { SaveButton } from 'client/ui/SaveButton'
import { useForm } from 'client/ui/useForm'
import { observer } from 'mobx-react-lite'
import type { PaymentLink } from 'model/deals/deals'
import { validate } from 'model/platform/schema'
import { recordKinds, type StagedKind } from 'model/record/recordKinds'
import { PaymentFields, paymentLabels } from './PaymentFields'
import { canBePaidOnline, PaymentForm, paymentOf, requestOf, type TypedPayment, typedPayment } from './paymentForm'

const ids = { edit: 'paymentLinkEdit', cancel: 'paymentLinkEditCancel' }

interface PaymentPanelProps {
  kind: StagedKind
  record: { _id: string; currency?: string; paymentLink?: PaymentLink }
}

const methods = { deal: 'lead.paymentLink', project: 'project.paymentLink' } as const

/** The link through which a customer pays for a deal or a project. */
export const PaymentPanel = observer(function PaymentPanel({ kind, record }: PaymentPanelProps) {
  const { busy, save } = useSave()
  const { _id, currency, paymentLink } = record
  if (!canBePaidOnline(currency)) return null
  // Governs the edit form and the refresh button alike; the link itself is shown without this
  // right.
  const mayEdit = can(recordKinds[kind].module, 'edit')
  return (
    <EditPanel
      name={ids}
      title={t('paymentLink')}
      canEdit={mayEdit}
      form={close => <PaymentEdit kind={kind} record={record} onClose={close} />}
    >
      {paymentLink?.link ? <SiteLink typed={paymentLink.link} /> : t('noPaymentLink')}
      {paymentLink && mayEdit && (
        <SaveButton
          id="refreshPaymentLink"
          variant="subtle"
          leftSection={<IconRefresh />}
          busy={busy}
          onClick={() =>
            save(methods[kind], [{ paymentId: _id, ...requestOf(typedPayment(paymentLink)) }], {
              done: 'contact.melumat_redakte',
            })
          }
        >
          {t('refresh')}
        </SaveButton>
      )}
    </EditPanel>
  )
})

const PaymentEdit = observer(function PaymentEdit({ kind, record, onClose }: PaymentPanelProps & { onClose(): void }) {
  const { busy, save } = useSave()
  // Where there is no link yet, `typedPayment` falls back to empty texts, so the same form serves
  // for the first link and for later changes.
  const form = useForm({ initialValues: typedPayment(record.paymentLink) })

  // The arguments are given as a function, so the checks and `finish` run as part of the save.
  // Where a check fails or `finish` answers false, it returns undefined instead of arguments.
  const submit = (finish: () => Promise<boolean>) =>
    save(
      methods[kind],
      async () => {
        const typed = form.getValues()
        // `paymentOf` reads the typed price into an amount first, because the schema expects an
        // amount there and not the text of the input.
        const wrong = validate(PaymentForm, paymentOf(typed)).map(({ name }) => name as keyof TypedPayment)
        // This runs on each try, also with no fault: the object is then empty and takes the place
        // of the errors from the try before.
        form.setErrors(
          Object.fromEntries(
            wrong.map(name => [name, name === 'paymentPrice' ? t('amountMissing') : required(t(paymentLabels[name]))]),
          ),
        )
        // The order matters: `finish` is called only once the fields are complete, as `&&` stops
        // at the first false.
        if (maySend(wrong.length === 0, t('fillAllPaymentFields')) && (await finish()))
          return [{ paymentId: record._id, ...requestOf(typed) }]
      },
      { done: 'contact.melumat_redakte', after: onClose },
    )

  return (
    <EditForm
      name={ids}
      busy={busy}
      onSave={submit}
      onCancel={onClose}
      isTyped={form.isDirty}
      button={{ id: 'paymentLinkEditSave' }}
      needsButton
    >
      <PaymentFields field={form.getInputProps} typed={form.values} />
    </EditForm>
  )
})
