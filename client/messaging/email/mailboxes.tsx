import { currentUser } from 'client/platform/account'
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { Link } from 'react-router'
import styles from './mailboxes.module.css'

/** The addresses that the person can write from. Until they are there, one seems to be missing. */
export function useMailboxes() {
  const { ready, docs } = useSubscription('thisUserCompanyEmailSettingsLimited')
  return {
    ready,
    own: currentUser()?.email_settings?.auth.user,
    company: docs[0]?.email_settings.auth.user,
  }
}

/** What is wrong with the mailboxes leads to where it is mended. */
const Trouble = ({ text }: { text: string }) => (
  <p className={styles.trouble} role="status">
    <Link to="/emailSettings">{text}</Link>
  </p>
)

export const NoMailbox = observer(function NoMailbox() {
  return <Trouble text={t('emailNotConfiguredError')} />
})

/** Says that mails do not come in any more: a password may have changed. */
export const RefusedMailbox = observer(function RefusedMailbox() {
  const { docs } = useSubscription('refusedMailboxes')
  return docs.length > 0 && <Trouble text={t('emailSettings.smtpError')} />
})

/** Whatever keeps mails from coming or leaving. */
export const MailboxTrouble = observer(function MailboxTrouble() {
  const { ready, own, company } = useMailboxes()
  return (
    <>
      {ready && !own && !company && <NoMailbox />}
      <RefusedMailbox />
    </>
  )
})
