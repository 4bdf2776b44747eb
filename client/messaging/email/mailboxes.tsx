import { currentUser } from 'client/platform/account'
import { useSubscription } from 'client/platform/connection'
import { can } from 'client/platform/rights'
import { type TextKey, t } from 'client/platform/texts'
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

interface TroubleProps {
  text: TextKey
  /** For those who cannot mend it. */
  advice: TextKey
}

/** What is wrong with the mailboxes leads to where it is mended. */
const Trouble = observer(function Trouble({ text, advice }: TroubleProps) {
  return (
    <p className={styles.trouble} role="status">
      {can('settings', 'show') ? <Link to="/emailSettings">{t(text)}</Link> : t(advice)}
    </p>
  )
})

export const NoMailbox = observer(function NoMailbox() {
  return <Trouble text="emailNotConfiguredError" advice="emailSettings.askForMailbox" />
})

/** Says that mails do not come in any more: a password may have changed. */
export const RefusedMailbox = observer(function RefusedMailbox() {
  const { docs } = useSubscription('refusedMailboxes')
  return docs.length > 0 && <Trouble text="emailSettings.smtpError" advice="emailSettings.askAboutServer" />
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
