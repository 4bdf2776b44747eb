/*
 * Waits for the first language and for a login in progress, then draws the header, the routed
 * screen and the footer. Until then a loading view stands in their place, while the connection
 * line is shown in both cases. The start loader is removed once the layout is ready.
 */
import { currentUser } from 'client/platform/account'
import { login } from 'client/platform/login'
import { lastLanguage } from 'client/platform/texts'
import { WindowLoading } from 'client/ui/Loading'
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { Outlet } from 'react-router'
import styles from './AccountsLayout.module.css'
import { ConnectionLine } from './ConnectionLine'
import { linkLanguage, useFirstLanguage, visitorsLanguage } from './firstLanguage'
import { LanguageTop } from './LanguageTop'
import { removeStartLoader } from './startLoader'

/** Frames the screens of people who are not signed in, and the not-found page. */
export const AccountsLayout = observer(function AccountsLayout() {
  // The language of the link comes first, then the person's own, then the visitor's. It is settled
  // once per mount, so a later login does not choose it anew.
  const [firstLanguage] = useState(() => linkLanguage() ?? ownLanguage() ?? visitorsLanguage())
  // The hook stands before the && so that it runs on each render.
  const isReady = useFirstLanguage(firstLanguage) && !login.inProgress
  useEffect(() => {
    if (isReady) removeStartLoader()
  }, [isReady])

  return (
    <>
      {isReady ? (
        <div className={styles.layout}>
          <header className={styles.head}>
            <p className={styles.brand}>
              <a href="/">Tolvan</a>
            </p>
            <LanguageTop className={styles.languages} />
          </header>
          <main className={styles.main}>
            <Outlet />
          </main>
          <footer className={styles.footer}>Tolvan © {new Date().getFullYear()}</footer>
        </div>
      ) : (
        <WindowLoading />
      )}
      <ConnectionLine />
    </>
  )
})

/** The language of the person who is signed in, is about to be, or has just left. */
const ownLanguage = () =>
  currentUser()?.profile.language ?? (login.inProgress || login.hasLeft ? lastLanguage() : undefined)
