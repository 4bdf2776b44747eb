import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { logout } from '../activity/push'
import { type TextKey, t } from '../platform/texts'
import { SaveButton } from '../ui/SaveButton'
import styles from './accountStates.module.css'

/** Stands in place of the working frame: why there is none, and the way out. */
const StateScreen = observer(function StateScreen({ title, about }: { title: TextKey; about: TextKey }) {
  const [busy, setBusy] = useState(false)
  return (
    <main className={styles.screen}>
      <p className={`logo-name ${styles.brand}`}>CRM</p>
      <h1 className={styles.title}>{t(title)}</h1>
      <h2 className={styles.about}>{t(about)}</h2>
      <SaveButton
        id="logout"
        variant="default"
        busy={busy}
        onClick={() => {
          setBusy(true)
          void logout()
        }}
      >
        {t('accounts.logout')}
      </SaveButton>
      <p className={styles.footer}>Tolvan © {new Date().getFullYear()}</p>
    </main>
  )
})

export const DeactivProfile = () => <StateScreen title="accounts.profile_deactive" about="accounts.admin_muraciyet" />
export const MobileConfirmation = () => (
  <StateScreen title="accountStates.unconfirmed" about="accountStates.unconfirmedAbout" />
)
export const SecondStepAccount = () => (
  <StateScreen title="accountStates.unfinished" about="accountStates.unfinishedAbout" />
)
export const CompanyModeration = () => (
  <StateScreen title="accountStates.moderation" about="accountStates.moderationAbout" />
)
