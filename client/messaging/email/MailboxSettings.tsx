/*
 * Connects, changes and disconnects the mailbox of a person or of the company, one component
 * serving both through a table of texts, methods and element names. The address typed decides the
 * way: some services need an authorisation on a page of their own, while others ask for a password
 * and servers. On the first way the browser leaves and the return is handled by MailboxSettings;
 * on the second the form is saved and locks itself again. A saved mailbox is shown locked until
 * somebody edits it.
 */
import { Button, Switch, TextInput } from '@mantine/core'
import { currentUser } from 'client/platform/account'
import { showAlert } from 'client/platform/alerts'
import { useSubscription } from 'client/platform/connection'
import { go } from 'client/platform/route'
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import { useReturn } from 'client/platform/useReturn'
import { Form } from 'client/record/add/Form'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { QuietDelete } from 'client/ui/DeleteButton'
import { FieldGrid, WideField } from 'client/ui/FieldGrid'
import { Hint } from 'client/ui/Hint'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Loading } from 'client/ui/Loading'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import { SelectField } from 'client/ui/SelectField'
import { finishTyping, useReadable } from 'client/ui/typing'
import { useEver } from 'client/ui/useLast'
import type { CallError } from 'live/CallError'
import { observer } from 'mobx-react-lite'
import { MailboxForm, type MailboxSettingsRow, type MailboxType } from 'model/messaging/emailMethods'
import { Auth_Needed_Services } from 'model/platform/codes'
import { isEmailChecker } from 'model/platform/emailAddress'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { isStandInHost } from 'model/platform/standIns'
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import styles from './MailboxSettings.module.css'
import { RefusedMailbox } from './mailboxes'

interface MailboxSettingsProps {
  type: MailboxType
}

/** What the two have of their own. Styles, tests and outside scripts know the elements by these names. */
const facts = {
  private: {
    title: 'settings.account_email',
    about: 'settings.account_email_tip',
    save: 'save.privateEmail.settings',
    remove: 'delete.privateEmail.settings',
    ids: {
      form: 'configurePrivateEmail',
      edit: 'editPrivateEmail',
      delete: 'deletePrivateEmail',
      authorize: 'authorizePrivate',
    },
    // 'Host' becomes 'privateEmailHost'.
    field: (name: string) => `privateEmail${name}`,
  },
  company: {
    title: 'settings.system_email',
    about: 'settings.system_email_tip',
    save: 'save.email.settings',
    remove: 'delete.companyEmail.settings',
    ids: { form: 'configureEmail', edit: 'editEmail', delete: 'deleteCompanyEmail', authorize: 'authorize' },
    // Two names go without the prefix: 'Username' becomes 'username', while 'Host' becomes
    // 'emailHost'.
    field: (name: string) => (name === 'Username' || name === 'Password' ? name.toLowerCase() : `email${name}`),
  },
} as const

/** The mailbox of the person or of the company: how it is reached, or how it is connected. */
export const MailboxSettings = observer(function MailboxSettings({ type }: MailboxSettingsProps) {
  const { title, about } = facts[type]
  const { ready, docs } = useSubscription('thisUserCompanyEmailSettingsLimited')
  // The person's settings lie in his user document, the company's come with the subscription.
  const mailbox = type === 'private' ? currentUser()?.email_settings : docs[0]?.email_settings
  const { save } = useSave()
  // Runs when the person comes back from the page of the mail service. The permission is saved
  // together with the type, so the server knows which mailbox it is for; without one he is told
  // that it was denied.
  const isConfirming = useReturn(async permission => {
    if (permission) await save('email.saveCompanyOathToken', [{ type, ...permission }], { done: 'emailSettings.saved' })
    else showAlert('danger', t('emailSettings.denied'))
    // Replaces the address instead of adding one, so that going back does not lead to the return a
    // second time.
    void go(`/emailSettings?tab=${type}`, { replace: true })
  })
  return (
    <Page title={t(title)}>
      <p className={styles.about}>{t(about)}</p>
      <RefusedMailbox />
      {!ready || isConfirming ? <Loading /> : <MailboxFields key={mailbox?.auth.user} type={type} mailbox={mailbox} />}
    </Page>
  )
})

/**
 * Compares what follows the @, in lower case and without blanks around. Text without an @ has no
 * second piece, and '' is looked up in its place.
 */
const needsAuthorisation = (address: string) =>
  Auth_Needed_Services.includes(address.trim().toLowerCase().split('@')[1] ?? '')

/** Where nobody says others. */
const usualPorts = { port: '465', imapPort: '993' }

/** What a mail server does not take, under the field that it is about. */
function refusedField({ error, reason = '' }: CallError) {
  // The reason holds a field name and perhaps a second word. 'host' alone says that the server was
  // not reached, 'host' with any second word that its certificate is wrong, and 'auth_pass' always
  // that the password is. An empty reason leaves no field, and the answer is false.
  const [field = '', why] = reason.split(' ')
  if (error !== TolvanErrorReasons.notValidSMTP || !field) return false
  if (field === 'auth_pass') return { [field]: t('emailSettings.wrongPassword') }
  return { [field]: t(why ? 'emailSettings.wrongCertificate' : 'emailSettings.notReached') }
}

/**
 * An undefined setting counts as yes: undefined gives '1', false gives '0'.
 */
const yesOrNo = (isYes = true) => (isYes ? '1' : '0')

const MailboxFields = observer(function MailboxFields({
  type,
  mailbox,
}: MailboxSettingsProps & { mailbox?: MailboxSettingsRow }) {
  const { save: method, ids, field: nameOf } = facts[type]
  // Read once at mounting: without a mailbox the fields are open at once. MailboxSettings keys
  // this component by the address of the mailbox, so connecting, disconnecting or changing the
  // address starts it afresh.
  const [isEditing, setEditing] = useState(!mailbox)
  // Lets the edit button take the focus after a cancel or a save, but not when a saved mailbox is
  // first shown.
  const wasEdited = useEver(isEditing)
  // Apart from the save of the form, so that each button is busy with its own call.
  const authorisation = useSave()
  // The password starts empty even for a saved mailbox; the dots in the locked field are just a
  // placeholder.
  const form = useRecordForm({
    start: {
      auth_user: mailbox?.auth.user ?? '',
      auth_pass: '',
      host: mailbox?.host ?? '',
      port: `${mailbox?.port ?? ''}`,
      secure: yesOrNo(mailbox?.secure),
      imapHost: mailbox?.imapHost ?? '',
      imapPort: `${mailbox?.imapPort ?? ''}`,
      imapSecure: yesOrNo(mailbox?.imapSecure),
    },
    schema: MailboxForm,
    // Turns the flat texts of the fields into the shape that is saved: user and password move
    // under auth, '1' and '0' become booleans, and host and imapHost pass unchanged. An empty port
    // becomes '465' and an empty imapPort '993', while ' 587 ' becomes '587'.
    means: ({ auth_user: user, auth_pass: pass, port, imapPort, secure, imapSecure, ...servers }) => ({
      ...servers,
      port: port.trim() || usualPorts.port,
      imapPort: imapPort.trim() || usualPorts.imapPort,
      secure: secure === '1',
      imapSecure: imapSecure === '1',
      auth: { user, pass },
    }),
    labels: {
      auth_user: 'emailSettings.auth.user',
      auth_pass: 'emailSettings.auth.pass',
      host: 'emailSettings.host',
      port: 'emailSettings.port',
      imapHost: 'emailSettings.imapHost',
      imapPort: 'emailSettings.imapPort',
    },
    method,
    args: settings => [settings],
    refused: refusedField,
    done: 'emailSettings.saved',
    onSaved: () => setEditing(false),
  })
  const { typed, field, busy } = form
  const address = typed.auth_user.trim()
  // While it is being corrected, the fields that the one before has brought stay.
  const whole = useRef('')
  // Still '' until a first complete address is typed; a saved address fills it in the first
  // render. Clearing the field does not empty it again.
  if (isEmailChecker(address)) whole.current = address
  // Says that the service needs an authorisation, not that one was given. A connected mailbox of
  // this sort gets no edit button, only the one to disconnect.
  const isAuthorised = needsAuthorisation(whole.current)
  // With neither this nor isAuthorised, just the address field is open and the save button is
  // disabled. Sending the form then does not submit it.
  const hasServers = !isAuthorised && whole.current !== ''
  const isUnreadable = address !== '' && !isEmailChecker(address)
  // The error is taken out of the rest, so that the field's own error can go before it; the rest
  // is spread onto the input.
  const { error: unreadable, ...reading } = useReadable(
    () => isUnreadable && t('validationErrors.regEx', { name: t('emailSettings.auth.user') }),
  )
  const select = (name: 'secure' | 'imapSecure', id: string) => (
    <SelectField
      name={nameOf(id)}
      label={t('emailSettings.secure')}
      value={typed[name]}
      onChange={value => form.form.setFieldValue(name, value)}
      choices={[
        { value: '1', label: t('yes') },
        { value: '0', label: t('no') },
      ]}
      disabled={!isEditing}
    />
  )
  // What is in more is spread last and so wins over the usual properties, as the error of the
  // address field does.
  const input = (name: keyof typeof typed, id: string, label: TextKey, more: object = {}) => (
    <TextInput {...field(name)} name={nameOf(id)} label={t(label)} disabled={!isEditing} spellCheck={false} {...more} />
  )
  // Brings up digits on a phone while the value stays text, which may be left empty for the usual
  // port.
  const port = { inputMode: 'numeric' }

  return (
    <Form
      form={form}
      id={ids.form}
      className={styles.form}
      onSend={() => (hasServers ? form.submit() : finishTyping(form.element.current!))}
    >
      {/* Whoever allows us in leaves the page for that. */}
      <LeaveGuard isTyped={() => !isAuthorised && form.isTyped()} />
      {isStandInHost(typed.host) && <Hint>{t('emails.simulated')}</Hint>}
      <FieldGrid>
        <WideField>
          {input('auth_user', 'Username', 'emailSettings.auth.user', {
            type: 'email',
            maxLength: 100,
            ...reading,
            error: field('auth_user').error || unreadable,
          })}
        </WideField>
        {hasServers && (
          <WideField>
            {input('auth_pass', 'Password', 'emailSettings.auth.pass', {
              type: 'password',
              // A browser would offer the person's own password for this site.
              autoComplete: 'new-password',
              placeholder: isEditing ? undefined : '••••••••',
            })}
          </WideField>
        )}
        {hasServers && <WideField>{input('host', 'Host', 'emailSettings.host')}</WideField>}
        {hasServers && input('port', 'Port', 'emailSettings.port', { ...port, placeholder: usualPorts.port })}
        {hasServers && select('secure', 'Secure')}
        {hasServers && <WideField>{input('imapHost', 'ImapHost', 'emailSettings.imapHost')}</WideField>}
        {hasServers &&
          input('imapPort', 'ImapPort', 'emailSettings.imapPort', { ...port, placeholder: usualPorts.imapPort })}
        {hasServers && select('imapSecure', 'ImapSecure')}
      </FieldGrid>
      <div className={styles.buttons}>
        {isEditing && !isAuthorised && (
          <SaveButton
            type={hasServers ? 'submit' : 'button'}
            id={mailbox ? ids.edit : undefined}
            busy={busy}
            disabled={!hasServers}
          >
            {t('save')}
          </SaveButton>
        )}
        {isEditing && isAuthorised && (
          <SaveButton
            id={ids.authorize}
            busy={authorisation.busy}
            onClick={() =>
              authorisation.save('email.getOathUrl', [{ type, address }], {
                // The method answers with the address of the page on which access is allowed, and
                // the browser goes there.
                after: page => window.location.assign(page),
              })
            }
          >
            {t('authorize')}
          </SaveButton>
        )}
        {!isEditing && !isAuthorised && (
          <Button
            id={ids.edit}
            variant="default"
            autoFocus={wasEdited}
            onClick={() => {
              // A disabled input cannot take the focus. flushSync has the fields enabled in the
              // page before focusFirst runs; a plain setEditing would render too late.
              flushSync(() => setEditing(true))
              form.focusFirst()
            }}
          >
            {t('users.edit')}
          </Button>
        )}
        {isEditing && mailbox && (
          <Button
            variant="default"
            disabled={busy}
            onClick={() => {
              // Offered only with a saved mailbox, as without one there is nothing to go back to.
              form.empty()
              setEditing(false)
            }}
          >
            {t('cancel')}
          </Button>
        )}
        {!isEditing && <Disconnect type={type} />}
      </div>
    </Form>
  )
})

/**
 * Asks before it disconnects, and sends along whether the mails are to be deleted too.
 */
const Disconnect = observer(function Disconnect({ type }: MailboxSettingsProps) {
  const { save } = useSave()
  const [isAsking, setAsking] = useState(false)
  const [deleteEmails, setDelete] = useState(false)
  return (
    <>
      <QuietDelete
        id={facts[type].ids.delete}
        onClick={() => {
          // Set back at each opening, so that a switch turned on in a question that was then
          // cancelled does not count for the next one.
          setDelete(false)
          setAsking(true)
        }}
      >
        {t('delete')}
      </QuietDelete>
      <ConfirmDialog
        id="emailDeleteModal"
        confirmClass="delete_email_button"
        opened={isAsking}
        onClose={() => setAsking(false)}
        title={t('deleteEmailConfig')}
        onConfirm={() => save(facts[type].remove, [{ deleteEmails }], { done: 'deleted' })}
      >
        <Switch
          name="deleteEmails"
          label={t('deleteEmail')}
          checked={deleteEmails}
          onChange={({ currentTarget }) => setDelete(currentTarget.checked)}
        />
      </ConfirmDialog>
    </>
  )
})
