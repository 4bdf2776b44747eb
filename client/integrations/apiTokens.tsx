/*
 * Supplies the list of API tokens: its rows, the dialog that adds one and the one that removes
 * one. TokenForm has two faces, told apart by token: before it is set there is a name field and a
 * button to add, afterwards the token to copy and a warning. Rows come from a subscription, so the
 * form does not hand its result to the list.
 */
import { Button, TextInput } from '@mantine/core'
import { maySend } from 'client/platform/alerts'
import { useSubscription } from 'client/platform/connection'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import type { EntryList } from 'client/record/entries/EntriesPage'
import type { EntryFormProps } from 'client/record/entries/EntryForm'
import { removal } from 'client/record/entries/EntryRemoval'
import { CopyField } from 'client/ui/CopyField'
import { Dialog } from 'client/ui/Dialog'
import { FieldGrid, WideField } from 'client/ui/FieldGrid'
import { Hint } from 'client/ui/Hint'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'

/** Makes a token, and shows it until the dialog is closed: nobody can read it again. */
const TokenForm = observer(function TokenForm({ opened, onClose }: EntryFormProps) {
  const { busy, save } = useSave()
  const [name, setName] = useState('')
  const [isMissing, setMissing] = useState(false)
  const [token, setToken] = useState<string>()

  // Clears the state as the dialog closes, because this component may stay mounted with opened set
  // to false. A token left in state would then be on show at the next opening.
  function close() {
    setName('')
    setMissing(false)
    setToken(undefined)
    onClose()
  }
  async function add() {
    // The check looks at the trimmed name, so three blanks count as missing; what is sent is the
    // name as typed.
    const isNamed = maySend(name.trim() !== '', t('company.ad_bos_ola_bilmez'))
    setMissing(!isNamed)
    // The answer lands in token, and that swaps the name field for the token.
    if (isNamed) await save('generateApiToken', [name], { after: setToken })
  }

  return (
    <Dialog
      id="tokenAddMdl"
      opened={opened}
      onClose={close}
      title={t('users.add')}
      size="sm"
      foot={
        <>
          {!token && (
            <SaveButton id="add_token" busy={busy} onClick={add}>
              {t('settings.add')}
            </SaveButton>
          )}
          <Button variant="default" onClick={close}>
            {t('settings.close')}
          </Button>
        </>
      }
    >
      {token ? (
        <FieldGrid>
          <WideField>
            <CopyField id="show_token" copyId="copy_token" label={t('apiToken')} value={token} data-autofocus />
          </WideField>
          <WideField>
            <Hint isWarning>{t('tokenWillDisappear')}</Hint>
          </WideField>
        </FieldGrid>
      ) : (
        <form
          onSubmit={event => {
            // Enter in the name field submits the form, and without this the browser would load
            // the page anew. The add button is passed to the dialog's foot, outside the form, so
            // it calls add itself.
            event.preventDefault()
            void add()
          }}
        >
          <TextInput
            name="name"
            label={t('_name')}
            withAsterisk
            maxLength={50}
            autoComplete="off"
            data-autofocus
            value={name}
            onChange={event => {
              setName(event.currentTarget.value)
              // The mark goes with the next change of the name and comes back only at another try
              // to add.
              setMissing(false)
            }}
            error={isMissing && t('company.ad_bos_ola_bilmez')}
            classNames={{ input: isMissing ? 'error' : '' }}
          />
        </form>
      )}
    </Dialog>
  )
})

/** What outside programs sign in with, by the names that their owner has given them. */
export const apiTokens: EntryList = {
  title: 'apiKeys',
  heads: ['_name'],
  hint: 'apiIsMissing',
  useRows() {
    const { ready, docs } = useSubscription('apiTokens')
    return { ready, rows: docs.map(token => ({ entry: token, name: token.name })) }
  },
  Form: TokenForm,
  Removal: removal({
    dialog: 'tokenRemoveMdl',
    title: 'removeToken',
    question: 'removeTokenMessage',
    button: {},
    method: 'removeApiToken',
    done: 'settings.melumat_silindi',
  }),
  buttons: { remove: 'removeToken' },
}
