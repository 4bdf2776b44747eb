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

/** Leads to where one is connected. */
export const NoMailbox = observer(function NoMailbox() {
  return (
    <p className={styles.none} role="status">
      <Link to="/emailSettings">{t('emailNotConfiguredError')}</Link>
    </p>
  )
})
