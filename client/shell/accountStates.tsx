import { logout } from 'client/activity/push'
import { type TextKey, t } from 'client/platform/texts'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useState } from 'react'
import styles from './accountStates.module.css'
import { SupportLine } from './SupportLine'

interface StateScreenProps {
  title: TextKey
  about?: TextKey
  /** The ways on from here. */
  children?: ReactNode
}

/** Stands in place of the working frame and says why there is none. */
export const StateScreen = observer(function StateScreen({ title, about, children = <Logout /> }: StateScreenProps) {
  return (
    <main className={styles.screen}>
      <p className={`logo-name ${styles.brand}`}>CRM</p>
      <h1 className={styles.title}>{t(title)}</h1>
      {about && <h2 className={styles.about}>{t(about)}</h2>}
      <div className={styles.ways}>{children}</div>
      <p className={styles.footer}>Tolvan © {new Date().getFullYear()}</p>
    </main>
  )
})

const Logout = observer(function Logout() {
  const [busy, setBusy] = useState(false)
  return (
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
  )
})

const Support = () => (
  <>
    <Logout />
    <SupportLine />
  </>
)

export const DeactivProfile = () => <StateScreen title="accounts.profile_deactive" about="accounts.admin_muraciyet" />
export const MobileConfirmation = () => (
  <StateScreen title="accountStates.unconfirmed" about="accountStates.unconfirmedAbout">
    <Support />
  </StateScreen>
)
export const SecondStepAccount = () => (
  <StateScreen title="accountStates.unfinished" about="accountStates.unfinishedAbout">
    <Support />
  </StateScreen>
)
export const CompanyModeration = () => (
  <StateScreen title="accountStates.moderation" about="accountStates.moderationAbout">
    <Support />
  </StateScreen>
)
