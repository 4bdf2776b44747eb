/*
 * Sets up a company's account at the payment gateway in one dialog with two faces. Without stored
 * settings, MerchantForm makes a delivery token, takes a key and a salt, and after the save hands
 * them up to PaymentSettings, which swaps the form for ShownOnce. Once a merchant is stored, the
 * form asks for its id and name and offers to delete the settings. The secrets on show are held in
 * component state, which onRead clears.
 */
import { Anchor, Button, TextInput } from '@mantine/core'
import { Tenants } from 'client/platform/collections'
import { endpoints } from 'client/platform/endpoints'
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import { FormDialog } from 'client/record/add/FormDialog'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { ConfirmDialog, type LeaveDialogProps } from 'client/ui/ConfirmDialog'
import { CopyField } from 'client/ui/CopyField'
import { DeleteButton } from 'client/ui/DeleteButton'
import { Dialog, type OpenedProps } from 'client/ui/Dialog'
import { FieldGrid, WideField } from 'client/ui/FieldGrid'
import { Hint } from 'client/ui/Hint'
import { useLeaving } from 'client/ui/useLeaving'
import { observer } from 'mobx-react-lite'
import { PulpalSettings } from 'model/payments/paymentSettings'
import { randomText } from 'model/platform/ids'
import { useState } from 'react'

type Secrets = Pick<PulpalSettings, 'key' | 'salt' | 'deliveryToken'>

/** The company's account at the payment gateway. What both share is made here, and shown once after the first save. */
export const PaymentSettings = observer(function PaymentSettings(dialog: OpenedProps) {
  const [saved, setSaved] = useState<Secrets>()
  const merchant = Tenants.findOne()?.pulpalSettings
  // Checked before the merchant, because the stored settings may arrive while the secrets are
  // still on show.
  if (saved) return <ShownOnce {...dialog} secrets={saved} onRead={() => setSaved(undefined)} />
  // The key changes from undefined to 'later' when a merchant turns up, so the form mounts anew.
  // Otherwise the delivery token, and whatever else the form keeps in state, would carry over from
  // the first setup.
  return <MerchantForm key={merchant && 'later'} {...dialog} merchant={merchant} onFirstSave={setSaved} />
})

/**
 * Nothing is put between the two, so the endpoint has to end with its own separator.
 */
const deliveryUrl = (token: string) => `${endpoints().WebAPIWebHooks.Pulpal}${token}`

interface MerchantFormProps extends OpenedProps {
  merchant?: Pick<PulpalSettings, 'merchantId' | 'merchantName'>
  onFirstSave(secrets: Secrets): void
}

const MerchantForm = observer(function MerchantForm({ merchant, onFirstSave, ...dialog }: MerchantFormProps) {
  // Made once for each mounted form, not at each render: the address on show and the token that is
  // saved have to be the same.
  const [deliveryToken] = useState(() => randomText(43))
  const { save } = useSave()
  // A first setup is checked against the full schema. Later the form has no fields for key and
  // salt, so the check is cut down to the merchant's id and name, and both are then required.
  const form = useRecordForm({
    start: { key: '', salt: '', merchantId: merchant?.merchantId ?? '', merchantName: merchant?.merchantName ?? '' },
    schema: merchant ? PulpalSettings.pick({ merchantId: true, merchantName: true }).required() : PulpalSettings,
    // The token has no field of its own, so it joins the typed values here.
    means: typed => ({ ...typed, deliveryToken }),
    labels: { key: 'Key', salt: 'Salt', merchantId: 'pulpalMerchantId', merchantName: '_companyname' },
    method: 'save.pulpalSettings',
    args: settings => [settings],
    done: 'saved',
    // Later saves carry no new key or salt, so there is nothing to show after them.
    onSaved: ({ record }) => !merchant && onFirstSave(record as PulpalSettings),
  })
  // Draws a field whose link fills it with a random text: secret('salt', 'Salt', 6) puts
  // randomText(6) into the form's salt. That changes the form alone, until it is saved. The link
  // is of type button, because a plain button inside a form would submit it.
  const secret = (name: 'key' | 'salt', label: TextKey, length: number) => (
    <TextInput
      id={name === 'key' ? 'pulpalKey' : 'pulpalSalt'}
      label={t(label)}
      autoComplete="off"
      spellCheck={false}
      required
      description={t('pulpalHelpText')}
      rightSectionWidth="auto"
      rightSection={
        <Anchor
          component="button"
          type="button"
          id={name === 'key' ? 'generateKey' : 'generateSalt'}
          px="xs"
          onClick={() => form.form.setFieldValue(name, randomText(length))}
        >
          {t('generate')}
        </Anchor>
      }
      {...form.field(name)}
    />
  )
  return (
    <FormDialog
      {...dialog}
      id="integrationModal"
      cross={{ id: 'integrationModalClose' }}
      form={form}
      formId="pulpalSettings"
      save={t('configure')}
      saveId="configure"
      isEdit
      guardsText
      more={
        merchant && (
          <DeleteButton
            text={t('delete')}
            title={t('pulpalDelete')}
            confirmId="deletePulpalSettings"
            onConfirm={() => save('delete.pulpalSettings', [], { done: 'deletedSuccessfully' })}
          />
        )
      }
    >
      <Hint>{t('pulpalSimulated')}</Hint>
      {!merchant && (
        <CopyField
          id="pulpalDelivery"
          label={t('Delivery URL')}
          description={t('pulpalRedirectUrlHelpText')}
          value={deliveryUrl(deliveryToken)}
        />
      )}
      {!merchant && secret('key', 'Key', 20)}
      {!merchant && secret('salt', 'Salt', 6)}
      <TextInput
        id="pulpalMerchantId"
        label={t('pulpalMerchantId')}
        description={t('pulpalMerchantIdHelpText')}
        required
        {...form.field('merchantId')}
      />
      <TextInput
        id="pulpalMerchant"
        label={t('_companyname')}
        description={t('pulpalMerchantHelpText')}
        required={!!merchant}
        {...form.field('merchantName')}
      />
    </FormDialog>
  )
})

interface ShownOnceProps extends OpenedProps {
  secrets: Secrets
  onRead(): void
}

/** Nobody closes it by mistake: afterwards the gateway could only be set up anew. */
const ShownOnce = observer(function ShownOnce({ secrets, onRead, onClose, ...dialog }: ShownOnceProps) {
  // The condition is always true, so a try to close goes through StillNeeded first. The OK button
  // does not: it calls onRead, which clears the secrets above and brings the form back.
  const { leave, question } = useLeaving(() => true, onClose, StillNeeded)
  return (
    <Dialog
      {...dialog}
      id="integrationModal"
      onClose={leave}
      foot={
        <Button id="okMessage" onClick={onRead}>
          {t('OK')}
        </Button>
      }
    >
      <FieldGrid>
        <WideField>
          <Hint isWarning>{t('pulpalWarningText')}</Hint>
        </WideField>
        <WideField>
          <CopyField id="pulpalDelivery" label={t('Delivery URL')} value={deliveryUrl(secrets.deliveryToken)} />
        </WideField>
        <CopyField id="pulpalKey" label={t('Key')} value={secrets.key} />
        <CopyField id="pulpalSalt" label={t('Salt')} value={secrets.salt} />
      </FieldGrid>
      {question}
    </Dialog>
  )
})

const StillNeeded = observer(function StillNeeded(props: LeaveDialogProps) {
  return <ConfirmDialog {...props} title={t('pulpalWarningText')} confirm={t('settings.close')} />
})
