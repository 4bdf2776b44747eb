/*
 * Provides the full-page screens that explain why an account cannot work yet or any longer. Each
 * exported state picks its texts and a way on, and `StateScreen` lays them out around a shared
 * notice. Signing out is offered in all four account states, the support line in three.
 */
import { logout } from 'client/activity/push'
import { type TextKey, t } from 'client/platform/texts'
import { Notice } from 'client/ui/Notice'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useState } from 'react'
import styles from './accountStates.module.css'
import { SupportLine } from './SupportLine'

interface StateScreenProps {
  title: TextKey
  /**
   * Left out of the notice when missing, for a screen whose title says enough.
   */
  about?: TextKey
  /** The way on, if it is not the start page. */
  way?: ReactNode
}

/** Stands in place of the working frame and says why there is none. */
export const StateScreen = observer(function StateScreen({ title, about, way }: StateScreenProps) {
  return (
    <main className={styles.screen}>
      <Notice
        picture={<p className={`logo-name ${styles.brand}`}>CRM</p>}
        title={t(title)}
        about={about && t(about)}
        way={way}
      />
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
        // Set before the sign-out begins, so that the button already shows as busy while the call
        // runs.
        setBusy(true)
        void logout()
      }}
    >
      {t('accounts.logout')}
    </SaveButton>
  )
})

/**
 * Built once when the module loads and shared by three screens. That works because an element is
 * only a description: each screen that mounts it gets its own `Logout` with its own busy state.
 */
const support = (
  <div className={styles.ways}>
    <Logout />
    <SupportLine />
  </div>
)

/**
 * Gets the sign-out button alone, without the support line.
 */
export const DeactivProfile = () => (
  <StateScreen title="accounts.profile_deactive" about="accounts.admin_muraciyet" way={<Logout />} />
)
export const MobileConfirmation = () => (
  <StateScreen title="accountStates.unconfirmed" about="accountStates.unconfirmedAbout" way={support} />
)
export const SecondStepAccount = () => (
  <StateScreen title="accountStates.unfinished" about="accountStates.unfinishedAbout" way={support} />
)
export const CompanyModeration = () => (
  <StateScreen title="accountStates.moderation" about="accountStates.moderationAbout" way={support} />
)
