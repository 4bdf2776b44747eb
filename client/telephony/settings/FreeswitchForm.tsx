/*
 * Edits the connection to the sip2 exchange: a server, a registrar with host and port, and
 * extensions with a password each. One record form holds all of it, and blank rows are left out on
 * saving. Stored secrets do not appear in the inputs; these only learn whether a secret is stored
 * and whether the server, host and extension now typed are still those it was stored for.
 */
import { TextInput } from '@mantine/core'
import { t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { FieldGrid } from 'client/ui/FieldGrid'
import { Panel } from 'client/ui/Panel'
import { SecretField } from 'client/ui/SecretField'
import { observer } from 'mobx-react-lite'
import { FreeswitchSettings } from 'model/telephony/exchangeSettings'
import { useState } from 'react'
import { ExchangeForm, missingSecret, type ProviderFormProps } from './ExchangeForm'
import { ExtensionRows, filledRows, typedRows } from './ExtensionRows'

/**
 * The password is no field of the form itself. It is listed so that missingSecret finds a label
 * when the password of a row is refused, and puts the message on the rows.
 */
const labels = { webRtcServer: 'webRtcServer', host: 'host', port: 'port', password: 'password' } as const

export const FreeswitchForm = observer(function FreeswitchForm({ stored }: ProviderFormProps) {
  // Worked out once: a blank row from typedRows gets a new id at each call, so the start would
  // differ from render to render.
  const [start] = useState(() => ({
    webRtcServer: stored?.server ?? '',
    apiSecret: '',
    host: stored?.sipRegistrar?.host ?? '',
    port: stored?.sipRegistrar?.port ?? '',
    mapping: typedRows(stored),
  }))
  const form = useRecordForm({
    start,
    schema: FreeswitchSettings,
    means: ({ mapping, ...server }) => ({ ...server, mapping: filledRows(mapping) }),
    labels,
    refused: missingSecret(labels),
    method: 'configure.sip.settings',
    args: settings => [settings],
    done: 'saved',
  })
  const { webRtcServer, host, mapping } = form.typed
  // With nothing stored this compares with undefined and is true, even while the input is empty.
  const isOtherServer = webRtcServer.trim() !== stored?.server
  // The port is left out of the comparison, so changing it alone does not ask for the passwords
  // again.
  const isOtherHost = host.trim() !== stored?.sipRegistrar?.host
  return (
    <ExchangeForm provider="sip2" form={form} stored={stored}>
      <FieldGrid>
        <TextInput
          id="webRtcServer"
          label={t('webRtcServer')}
          placeholder="wss://"
          autoComplete="off"
          inputMode="url"
          required
          {...form.field('webRtcServer')}
        />
        <SecretField
          id="apiSecret"
          label={t('apiSecret')}
          description={t('telephony.notUsed')}
          isStored={stored?.apisecret !== undefined}
          isElsewhere={isOtherServer}
          {...form.field('apiSecret')}
        />
      </FieldGrid>
      <Panel title={t('sipRegistrarInfo')}>
        <FieldGrid>
          <TextInput id="host" label={t('host')} autoComplete="off" required {...form.field('host')} />
          <TextInput id="port" label={t('port')} autoComplete="off" inputMode="numeric" {...form.field('port')} />
        </FieldGrid>
      </Panel>
      <ExtensionRows
        rows={mapping}
        onChange={rows => form.form.setFieldValue('mapping', rows)}
        isWrong={!!form.form.errors.mapping}
        columns={['password']}
        passwordOf={({ _id, extension }) => {
          // Found by id and not by extension, so that a row whose extension is being changed still
          // finds its stored identity. A newly added row finds none and counts as having no stored
          // password.
          const identity = stored?.identities.find(one => one._id === _id)
          // If 101 is stored and server and host are unchanged, typing 102 makes the password
          // count as elsewhere; typing 101 again, even with a space after it, makes the stored one
          // count once more.
          return {
            isStored: identity?.secret !== undefined,
            isElsewhere: isOtherServer || isOtherHost || extension.trim() !== identity?.username,
          }
        }}
      />
    </ExchangeForm>
  )
})
