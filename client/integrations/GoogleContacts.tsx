/*
 * Dialog that connects a person's Google account and copies its contacts here. The subscription
 * alone decides what is shown: placeholder rows until it is ready, then the request for access if
 * there is no account, or else the account with its settings, past results and buttons. Neither
 * part reports back to the dialog; a change in the subscribed documents switches the view.
 */
import { Button, TextInput } from '@mantine/core'
import { IconExternalLink, IconRefresh } from '@tabler/icons-react'
import { showAlert } from 'client/platform/alerts'
import { useSubscription } from 'client/platform/connection'
import { login } from 'client/platform/login'
import { numberText } from 'client/platform/numbers'
import { useSave } from 'client/platform/save'
import { language, t } from 'client/platform/texts'
import { GroupSelect, PersonSelect } from 'client/record/fields/selects'
import { DeleteButton } from 'client/ui/DeleteButton'
import { Dialog, DialogFoot, type OpenedProps } from 'client/ui/Dialog'
import { FieldGrid } from 'client/ui/FieldGrid'
import { Hint } from 'client/ui/Hint'
import { SaveButton } from 'client/ui/SaveButton'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import type { ContactsAccount } from 'model/integrations/connectionMethods'
import { getReadableDateTime } from 'model/platform/dates'
import { useState } from 'react'
import styles from './GoogleContacts.module.css'
import { useOtherWindow } from './useOtherWindow'

/** Copies the contacts of the person's own account here, one way. */
export const GoogleContacts = observer(function GoogleContacts(dialog: OpenedProps) {
  // An empty docs means "no account" only once ready is true. Without that check, somebody already
  // connected could be asked for access while the data is still on its way.
  const { ready, docs } = useSubscription('userGoogleAPI')
  const [account] = docs
  return (
    <Dialog {...dialog} id="integrationModal" cross={{ id: 'integrationModalClose' }}>
      {!ready && <SkeletonRows />}
      {ready && !account && <AskForAccess />}
      {ready && account && <Account account={account} onClose={dialog.onClose} />}
    </Dialog>
  )
})

const AskForAccess = observer(function AskForAccess() {
  // The button is busy as long as isOpen says so, not merely while the method runs.
  const { isOpen, open } = useOtherWindow()
  const { save } = useSave()
  return (
    <form
      id="configureEmail"
      className={styles.ask}
      onSubmit={event => {
        // Otherwise the browser would submit the form itself and load the page anew, closing the
        // dialog.
        event.preventDefault()
        // The result of the method travels through after to show, which useOtherWindow hands in.
        // open is called directly in the submit event, before the server has answered.
        open(show => save('googleContact.getOathUrl', [], { after: show }))
      }}
    >
      <Hint>{t('authorisation.simulated')}</Hint>
      <SaveButton id="authorize" type="submit" busy={isOpen} rightSection={<IconExternalLink />}>
        {t('authorize')}
      </SaveButton>
    </form>
  )
})

/**
 * The person and the group chosen here are local state. Changing them saves nothing; they are sent
 * as arguments when the synchronize button is pressed, and closing before that drops them.
 */
const Account = observer(function Account({ account, onClose }: { account: ContactsAccount; onClose(): void }) {
  // Without results, or with an empty list, the table is left out; a missing count reads as 0. The
  // rows are keyed by the time of their date, so no two results may share the same millisecond.
  const { defaultFields, syncResults } = account
  // Synchronizing and disconnecting go through the same save, so they share one busy state, which
  // the synchronize button shows.
  const { busy, save } = useSave()
  // The stored defaults count only at the first render; a later change to the account does not
  // move the selects. An empty string also falls back to the person logged in, which ?? would not
  // do. The exclamation mark relies on somebody being logged in.
  const [responsibleUser, setResponsible] = useState(defaultFields?.responsibleUser || login.userId!)
  // A missing or empty group becomes 'none', as in the report form.
  const [groupId, setGroup] = useState(defaultFields?.groupId || 'none')
  return (
    <>
      <FieldGrid>
        <TextInput id="username" label={t('googleAccount')} value={account.account ?? ''} readOnly />
        <TextInput id="syncType" label={t('syncType')} value={t('fromGoogleToCRM')} readOnly />
      </FieldGrid>
      <h3 className={styles.heading}>{t('fieldsToSetWhenNewContactCreated')}</h3>
      <FieldGrid>
        <PersonSelect id="responsibleUser" value={responsibleUser} onChange={setResponsible} />
        <GroupSelect id="groupId" value={groupId} onChange={setGroup} />
      </FieldGrid>
      {!!syncResults?.length && (
        <div className={styles.results}>
          <table>
            <thead>
              <tr>
                <th>{t('syncDate')}</th>
                <th>{t('totalGoogleContacts')}</th>
                <th>{t('createdContacts')}</th>
                <th>{t('updatedContacts')}</th>
              </tr>
            </thead>
            <tbody>
              {syncResults.map(({ date, totalCount = 0, createdCount = 0, updatedCount = 0 }) => (
                <tr key={date.getTime()}>
                  <td>{getReadableDateTime(date, language.ofDates)}</td>
                  <td>{numberText(totalCount)}</td>
                  <td>{numberText(createdCount)}</td>
                  <td>{numberText(updatedCount)}</td>
                </tr>
              ))}
            </tbody>
          </table>
        </div>
      )}
      <DialogFoot>
        <SaveButton
          id="syncGoogle"
          busy={busy}
          leftSection={<IconRefresh />}
          onClick={() =>
            save('googleContact.importSync', [responsibleUser, groupId], {
              // The method's result only picks the message: a truthy one reports success, a falsy
              // one warns that there was nothing to synchronize.
              after: isNew =>
                isNew
                  ? showAlert('success', t('synchronizationSuccessful'))
                  : showAlert('warning', t('nothingToSynchronize')),
            })
          }
        >
          {t('synchronize')}
        </SaveButton>
        <Button variant="default" onClick={onClose}>
          {t('settings.close')}
        </Button>
        <DeleteButton
          text={t('delete')}
          title={t('disconnectAccount')}
          confirmId="deleteConfig"
          onConfirm={() => save('googleContact.removeTokens', [], { done: 'deletedSuccessfully' })}
        />
      </DialogFoot>
    </>
  )
})
