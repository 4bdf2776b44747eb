/*
 * Shows the SMS account kept in the tenant's `smsSettings` and lets it be changed or deleted.
 * SmsAccount reads that record and holds the one editing flag, and from the two it chooses between
 * a locked view and a form. The edit button sets the flag; a finished save or Cancel clears it, so
 * control comes back to the same choice. The two views hand each other no data: both get what the
 * collection holds.
 */
import { Button, TextInput } from '@mantine/core'
import { Tenants } from 'client/platform/collections'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { Form } from 'client/record/add/Form'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { DeleteButton } from 'client/ui/DeleteButton'
import { FieldGrid } from 'client/ui/FieldGrid'
import { Hint } from 'client/ui/Hint'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import { SelectField } from 'client/ui/SelectField'
import { useEver } from 'client/ui/useLast'
import { observer } from 'mobx-react-lite'
import { SMS_ProviderNames } from 'model/messaging/sms'
import { SmsAccount as Account } from 'model/messaging/smsMethods'
import type { SmsSettings } from 'model/messaging/smsSettings'
import { useState } from 'react'
import styles from './SmsAccount.module.css'

/**
 * The client's view of the settings leaves the password out, so neither the locked view nor the
 * form can fill it in from here.
 */
type Stored = Omit<SmsSettings, 'pass'>

/** The company's account at the service that sends its SMS. */
export const SmsAccount = observer(function SmsAccount() {
  const [isEditing, setEditing] = useState(false)
  // Becomes the autofocus of the edit button: on the first showing of the page nothing has been
  // edited, so the button does not take the focus then.
  const wasEdited = useEver(isEditing)
  const stored = Tenants.findOne()?.smsSettings
  // A record without a login counts as no account and leads to the form, even when it names a
  // provider. So with an empty login the form stays, whatever `isEditing` says.
  const isStored = !!stored?.login && !isEditing
  return (
    <Page title={t('menu.sms_settings')}>
      {isStored ? (
        <StoredAccount stored={stored} wasEdited={wasEdited} onEdit={() => setEditing(true)} />
      ) : (
        <AccountForm stored={stored} onClose={() => setEditing(false)} />
      )}
    </Page>
  )
})

/**
 * Shared by the locked field and the one in the form, so that both show the same names for the
 * same keys.
 */
const provider = {
  name: 'provider',
  choices: SMS_ProviderNames.map(({ key, name }) => ({ value: key, label: name })),
}

/**
 * Looks the key up in the list of providers; a key that is not in it finds nothing, and then no
 * hint is shown.
 */
const SimulatedHint = observer(function SimulatedHint({ provider }: Pick<Stored, 'provider'>) {
  const chosen = SMS_ProviderNames.find(({ key }) => key === provider)
  return chosen?.isSimulated && <Hint>{t('sms.simulated')}</Hint>
})

interface StoredAccountProps {
  stored: Stored
  /** The keyboard goes on where it was. */
  wasEdited: boolean
  onEdit(): void
}

/**
 * Every field here is disabled. The dots of the password are a fixed text that tells nothing of
 * its real length, and the provider's `onChange` does nothing because its value comes from
 * `stored`.
 */
const StoredAccount = observer(function StoredAccount({ stored, wasEdited, onEdit }: StoredAccountProps) {
  const { save } = useSave()
  return (
    <form id="saveSmsSettings" className={styles.form}>
      <SimulatedHint provider={stored.provider} />
      <FieldGrid isSingle>
        <SelectField
          {...provider}
          label={t('smsProvider')}
          value={stored.provider as Account['provider']}
          onChange={() => {}}
          disabled
        />
        <TextInput name="login" label={t('smsLogin')} value={stored.login} disabled />
        <TextInput name="pass" label={t('smsPass')} type="password" value="••••••••••••••" disabled />
      </FieldGrid>
      <div className={styles.buttons}>
        <Button id="editSettings" name="saveSettings" variant="default" autoFocus={wasEdited} onClick={onEdit}>
          {t('users.edit')}
        </Button>
        <DeleteButton
          text={t('delete')}
          id="smsConfigDeleteModal"
          confirmId="deleteSmsConfig"
          title={t('smsSettingsDelete')}
          onConfirm={() => save('deleteSMSSettings', [], { done: 'smsSettingsDeleteSuccess' })}
        >
          {t('deleteQuestion')}
        </DeleteButton>
      </div>
    </form>
  )
})

/** The password has to be typed again, whatever has changed. */
const AccountForm = observer(function AccountForm({ stored, onClose }: { stored?: Stored; onClose(): void }) {
  // Starts from the stored provider and login, or from the first provider and an empty login when
  // there is no record. The password starts empty in both cases, since `Stored` has none to offer.
  const form = useRecordForm({
    start: { provider: stored?.provider ?? SMS_ProviderNames[0].key, login: stored?.login ?? '', pass: '' },
    schema: Account,
    labels: { login: 'smsLogin', pass: 'smsPass' },
    method: 'saveSmsSettings',
    args(account): [Account] {
      // The later key wins in the spread, so the password sent is the one the form holds right
      // now, whatever `account` has under `pass`. `form` is named inside its own initializer,
      // which works only because `args` runs after `useRecordForm` has returned.
      return [{ ...account, pass: form.form.getValues().pass }]
    },
    done: 'smsSettingsSaved',
    onSaved: onClose,
  })
  // The hint follows the provider being chosen, not the stored one. Cancel appears only with a
  // stored login: without one, clearing the flag would lead straight back to this form.
  return (
    <Form form={form} id="saveSmsSettings" className={styles.form} onSend={() => form.submit()}>
      <LeaveGuard isTyped={form.isTyped} />
      <SimulatedHint provider={form.typed.provider} />
      <FieldGrid isSingle>
        <SelectField {...provider} label={t('smsProvider')} {...form.field('provider')} />
        <TextInput
          name="login"
          label={t('smsLogin')}
          autoComplete="off"
          autoFocus={!!stored}
          withAsterisk
          {...form.field('login')}
        />
        <TextInput
          type="password"
          name="pass"
          label={t('smsPass')}
          autoComplete="new-password"
          withAsterisk
          {...form.field('pass')}
        />
      </FieldGrid>
      <div className={styles.buttons}>
        <SaveButton type="submit" id={stored?.login ? 'editSettings' : undefined} name="saveSettings" busy={form.busy}>
          {t('save')}
        </SaveButton>
        {stored?.login && (
          <Button variant="default" disabled={form.busy} onClick={onClose}>
            {t('cancel')}
          </Button>
        )}
      </div>
    </Form>
  )
})
