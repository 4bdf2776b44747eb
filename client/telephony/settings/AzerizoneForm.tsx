/*
 * Connects the company to the sip1 exchange with a pair of keys and rows that give extensions to
 * people. Without stored settings the keys are first used to fetch the extensions, and only after
 * that do the rows and the save button appear. With stored settings both are there at once and the
 * fetch button is gone. The typed values live in the record form, and filledRows thins out the
 * rows on the way to saving.
 */
import { TextInput } from '@mantine/core'
import { endpoints } from 'client/platform/endpoints'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { CopyField } from 'client/ui/CopyField'
import { FieldGrid } from 'client/ui/FieldGrid'
import { Hint } from 'client/ui/Hint'
import { SaveButton } from 'client/ui/SaveButton'
import { SecretField } from 'client/ui/SecretField'
import { observer } from 'mobx-react-lite'
import { AzerizoneSettings } from 'model/telephony/exchangeSettings'
import { useState } from 'react'
import { ExchangeForm, missingSecret, type ProviderFormProps } from './ExchangeForm'
import { ExtensionRows, filledRows, typedRow, typedRows } from './ExtensionRows'

/**
 * Field names on the left, text keys on the right; missingSecret looks up a refused field here to
 * name it in its message.
 */
const labels = { publicKey: 'publicKey', privateKey: 'privateKey' } as const

export const AzerizoneForm = observer(function AzerizoneForm({ stored }: ProviderFormProps) {
  // Worked out once, so that a stored document that changes later does not give the form another
  // start under the user's hands. The private key starts empty even when one is stored.
  const [start] = useState(() => ({
    publicKey: stored?.apiusername ?? '',
    privateKey: '',
    mapping: stored ? typedRows(stored) : [],
  }))
  const form = useRecordForm({
    start,
    schema: AzerizoneSettings,
    // A fetched extension without a person has text in it, so it passes filledRows and is saved
    // too.
    means: ({ mapping, ...keys }) => ({ ...keys, mapping: filledRows(mapping) }),
    labels,
    refused: missingSecret(labels),
    method: 'configure.azerizone.settings',
    args: settings => [settings],
    done: 'saved',
  })
  const { publicKey, privateKey, mapping } = form.typed
  const { busy, save } = useSave()
  // Undefined until a fetch has come back. An empty list is something else: it already lets the
  // rows and the save button appear.
  const [fetched, setFetched] = useState<string[]>()
  const setRows = (rows: typeof mapping) => form.form.setFieldValue('mapping', rows)

  /** Whoever has an extension keeps it, also when it is fetched again. */
  const fetchExtensions = () =>
    save('get.sip.Extensions', [publicKey.trim(), privateKey.trim()], {
      failed: 'errorCheckCredentials',
      after(extensions) {
        const numbers = extensions.map(({ number }) => number)
        const rowOf = (number: string) => mapping.find(({ extension }) => extension === number)
        // Rows that have a person but are not among the fetched numbers are kept, so that no
        // assignment is lost unseen. With rows 101 (u1), 102 (nobody) and 103 (u3), and 101 and
        // 104 fetched, the result is 101 (u1), 104 (nobody) and 103 (u3).
        const others = mapping.filter(({ extension, userId }) => userId && !numbers.includes(extension))
        setRows([...numbers.map(extension => rowOf(extension) ?? typedRow({ extension })), ...others])
        // Kept besides the rows, since comparing the two tells which rows to mark as gone.
        setFetched(numbers)
      },
    })

  const { AzerizoneEventEndpoint, AzerizoneRedirectEndpoint } = endpoints().Telephony_Service
  // The addresses to copy exist only with a stored token, which is joined to each endpoint without
  // a separator.
  const token = stored?.apiWebhookToken
  return (
    <ExchangeForm provider="sip1" form={form} stored={stored} isUnfinished={!stored && !fetched}>
      <Hint>
        {t('telephony.dialOnPhone')} {!stored && t('telephony.exampleExtensions')}
      </Hint>
      {token && (
        <>
          <CopyField
            id="callEventUrl"
            label={t('callEventUrl')}
            description={t('callEventUrlHelpText')}
            value={AzerizoneEventEndpoint + token}
          />
          <CopyField
            id="responsibleRedirectUrl"
            label={t('responsibleRedirectUrl')}
            description={t('callEventUrlHelpText')}
            value={AzerizoneRedirectEndpoint + token}
          />
        </>
      )}
      <FieldGrid>
        <TextInput id="publicKey" label={t('publicKey')} autoComplete="off" required {...form.field('publicKey')} />
        <SecretField
          id="privateKey"
          label={t('privateKey')}
          required
          isStored={stored?.apisecret !== undefined}
          isElsewhere={publicKey.trim() !== stored?.apiusername}
          {...form.field('privateKey')}
        />
      </FieldGrid>
      {!stored && (
        <div>
          <SaveButton id="getExtensions" variant="default" busy={busy} onClick={fetchExtensions}>
            {t('getExtensions')}
          </SaveButton>
        </div>
      )}
      {(stored || fetched) && (
        <ExtensionRows
          rows={mapping}
          onChange={setRows}
          isWrong={!!form.form.errors.mapping}
          columns={['autoTransfer']}
          gone={fetched && mapping.map(({ extension }) => extension).filter(one => one && !fetched.includes(one))}
        />
      )}
    </ExchangeForm>
  )
})
