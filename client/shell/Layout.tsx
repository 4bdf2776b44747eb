/*
 * Decides from the data of the signed-in user whether to draw the working frame or a screen in its
 * place. Layout subscribes to the user, shows the loading window until language and settings are
 * there, and then checks the states of the account in a fixed order. Only an account that passes
 * them all mounts WorkingFrame. The subscriptions, sounds and menu state shared by the pages live
 * in that inner component, so none of them starts for an account that is held back.
 */
import 'client/ui/frameStyles.css'
import { playEmailSound, playNotificationSound } from 'client/activity/sounds'
import { currentUser } from 'client/platform/account'
import { SipSettings, TotalMissedCallbacks, TotalReceivedEmailsCount } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { isDesktop } from 'client/platform/device'
import { lazy } from 'client/platform/lazy'
import { LeaveQuestion } from 'client/ui/LeaveGuard'
import { WindowLoading } from 'client/ui/Loading'
import { SkipButton } from 'client/ui/SkipButton'
import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { CompanyModeration, DeactivProfile, MobileConfirmation, SecondStepAccount } from './accountStates'
import { ConnectionLine } from './ConnectionLine'
import { useFirstLanguage } from './firstLanguage'
import styles from './Layout.module.css'
import { useMenuForm } from './menuForm'
import { Navigation } from './Navigation'
import { RoutePage, useRouteRow } from './RoutePage'
import { removeStartLoader } from './startLoader'
import { TopNavbar } from './TopNavbar'
import { loadPage } from './templates'

export { loadPage }

/** The frame around every page of a signed-in person, or the screen that says why there is none. */
export const Layout = observer(function Layout() {
  useSubscription('ownUser')
  useSubscription('user_access')
  const user = currentUser()
  // Until the profile has come this passes undefined; a profile without a language passes 'az'.
  // The hook can so tell "not known yet" from "none chosen".
  const isReadable = useFirstLanguage(user?.profile && (user.profile.language ?? 'az'))
  // TypeScript carries the check of `user` through this constant, which is why the code after the
  // early return may read user without asking again.
  const isKnown = isReadable && !!user?.settings
  const { path } = useRouteRow()
  // The code of the page is fetched while the user's data is still on its way, so the two waits
  // overlap. If the path changes meanwhile, the new page is fetched too.
  useEffect(() => {
    if (isKnown) removeStartLoader()
    else void loadPage(path)
  }, [isKnown, path])

  if (!isKnown)
    return (
      <>
        <WindowLoading />
        <ConnectionLine />
      </>
    )
  const { isActive, isRoot, completedProfile, companyActive } = user.profile
  // The order decides which screen wins. A root user who is not active sees MobileConfirmation
  // even if the profile is incomplete and the company inactive as well.
  if (!isActive) return isRoot ? <MobileConfirmation /> : <DeactivProfile />
  if (!completedProfile) return <SecondStepAccount />
  if (!companyActive) return <CompanyModeration />
  return <WorkingFrame />
})

const WorkingFrame = observer(function WorkingFrame() {
  useSubscription('languages')
  useSubscription('currencies')
  useSubscription('totalReceivedEmailsCount')
  useSubscription('totalMissedCallbacks')
  useSubscription('companyWazzupSettings', true)
  useSubscription('userSipSettings')
  useSounds()
  const { form, toggle } = useMenuForm()
  // The target of SkipButton. The main element carries tabIndex -1 because without it a script
  // could not move the focus there.
  const page = useRef<HTMLElement>(null)
  // State in place of a ref: when TopNavbar hands over an element through the setter, the frame
  // renders again and PhonePanel gets that element instead of null.
  const [phoneTools, setPhoneTools] = useState<HTMLElement | null>(null)

  return (
    <div className={`${styles.frame} ${styles[form]}`}>
      <SkipButton text="menu.skip" to={page} />
      <Navigation form={form} />
      <div className={`body ${styles.workspace}`}>
        <TopNavbar onToggleMenu={toggle} isMenuNarrow={form === 'icons'} phoneTools={setPhoneTools} />
        <main ref={page} tabIndex={-1} className={styles.page}>
          <RoutePage />
        </main>
        <ConnectionLine isUnderPage />
      </div>
      <LeaveQuestion />
      {/* Other devices dial by themselves. */}
      {isDesktop() && SipSettings.findOne() && <PhonePanel bar={phoneTools} />}
    </div>
  )
})

/** Where its code cannot be fetched, all other work goes on without it. */
const PhonePanel = lazy(
  () => import('client/telephony/PhonePanel').catch(() => ({ PhonePanel: (_: { bar: HTMLElement | null }) => null })),
  'PhonePanel',
)

/** New e-mail and every change of the call-back requests can be heard. */
function useSounds() {
  // E-mail sounds only when the count rises: from 3 to 4 it plays, from 4 to 3 it is silent. Both
  // watchers must be stopped on unmount, or a later mount would play each sound twice.
  useEffect(() => {
    const stopCallbacks = TotalMissedCallbacks.watch({ changed: playNotificationSound })
    const stopEmails = TotalReceivedEmailsCount.watch({
      changed: (now, before) => now.count > before.count && playEmailSound(),
    })
    return () => {
      stopCallbacks()
      stopEmails()
    }
  }, [])
}
