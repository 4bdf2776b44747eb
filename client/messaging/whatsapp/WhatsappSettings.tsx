/*
 * Lets the company connect, change or delete its account at the WhatsApp gateway. The outer
 * component waits for the stored account, and AccountForm takes its starting values from it, or
 * from blanks where there is none. The address for the webhook is built from a token that is shown
 * for copying and saved along with the fields. Both saving and deleting close the dialog once they
 * succeed.
 */
import { TextInput } from '@mantine/core'
import { useSubscription } from 'client/platform/connection'
import { endpoints } from 'client/platform/endpoints'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { FormDialog } from 'client/record/add/FormDialog'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { CopyField } from 'client/ui/CopyField'
import { DeleteButton } from 'client/ui/DeleteButton'
import type { OpenedProps } from 'client/ui/Dialog'
import { Hint } from 'client/ui/Hint'
import { required } from 'client/ui/required'
import { SecretField } from 'client/ui/SecretField'
import { observer } from 'mobx-react-lite'
import { isWhatsappSimulated, WhatsappAccount } from 'model/messaging/whatsappMethods'
import { randomText } from 'model/platform/ids'
import { useState } from 'react'
import { ChannelRows, newChannel } from './ChannelRows'

/** The company's account at the WhatsApp gateway, and who writes over which of its numbers. */
export const WhatsappSettings = observer(function WhatsappSettings(dialog: OpenedProps) {
  const { ready, docs } = useSubscription('whatsappAccount')
  // The form may mount only when the account is there, because it reads its starting values a
  // single time. Mounted earlier, it would keep the blanks of an account that has not arrived.
  return ready && <AccountForm {...dialog} stored={docs[0]} />
})

const addressWith = (token: string) => `${endpoints().WebAPIWebHooks.Wazzup}${token}`

const AccountForm = observer(function AccountForm({ stored, ...dialog }: OpenedProps & { stored?: WhatsappAccount }) {
  // Made once and kept as state. Made in each render, it would change the address that somebody is
  // just copying. A stored token goes first, so the address of an existing account stays the same.
  const [madeToken] = useState(() => randomText(43))
  const webhookToken = stored?.webhookToken ?? madeToken
  const { save } = useSave()
  // The key starts empty even for a stored account, and SecretField is told by isStored that there
  // is one. An account without channels, or none at all, starts with one blank row, since the rows
  // are never meant to be empty.
  const [start] = useState({
    endpoint: stored?.endpoint ?? '',
    apiKey: '',
    channels: stored?.channels.length ? stored.channels : [newChannel()],
  })
  const form = useRecordForm({
    start,
    schema: WhatsappAccount,
    // The token has no field of its own, so it is added to the typed values here, the same one
    // that the address above the fields shows.
    means: typed => ({ ...typed, webhookToken }),
    labels: { endpoint: 'wzEndpoint', channels: 'wzChannelPhone' },
    method: 'save.wazzupSettings',
    args: account => [account],
    // Only the error 'apiKey' is turned into a message at the field of the key. For other errors
    // this gives false.
    refused: ({ error }) => error === 'apiKey' && { apiKey: required(t('wzApiKey')) },
    done: 'saved',
    onSaved: dialog.onClose,
  })
  // True as soon as the trimmed endpoint differs from the stored one: "123 " against "123" is
  // still the same. Without a stored account it is also true, because no text equals undefined.
  const isElsewhere = form.typed.endpoint.trim() !== stored?.endpoint
  return (
    <FormDialog
      {...dialog}
      id="integrationModal"
      cross={{ id: 'integrationModalClose' }}
      size="lg"
      form={form}
      formId="wzSettings"
      save={t('configure')}
      saveId="configure"
      isEdit
      guardsText
      more={
        stored && (
          <DeleteButton
            text={t('delete')}
            title={t('Wazzup24')}
            confirmId="deleteWzSettings"
            onConfirm={async () => {
              // When deleting fails, false goes back to DeleteButton and the settings stay open.
              if (!(await save('delete.wazzupSettings', [], { done: 'deletedSuccessfully' }))) return false
              dialog.onClose()
            }}
          >
            {t('wzDelete')}
          </DeleteButton>
        )
      }
    >
      {isWhatsappSimulated && <Hint>{t('whatsapp.simulated')}</Hint>}
      <CopyField
        id="wzWebhook"
        label={t('wzWebhookUrl')}
        description={t('webhookUrlHelpText')}
        value={addressWith(webhookToken)}
      />
      <TextInput
        id="wzEndpoint"
        label={t('wzEndpoint')}
        placeholder="12345678"
        inputMode="numeric"
        autoComplete="off"
        required
        data-autofocus
        {...form.field('endpoint')}
      />
      <SecretField
        id="wzApiKey"
        label={t('wzApiKey')}
        isStored={!!stored}
        isElsewhere={isElsewhere}
        required
        {...form.field('apiKey')}
      />
      <ChannelRows
        rows={form.typed.channels}
        onChange={channels => form.form.setFieldValue('channels', channels)}
        error={form.form.errors.channels}
      />
    </FormDialog>
  )
})
