import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { Outlet } from 'react-router'
import { currentUser } from '../platform/account'
import { setLanguage } from '../platform/texts'
import styles from './AccountsLayout.module.css'
import { ConnectionLine } from './ConnectionLine'
import { LanguageTop } from './LanguageTop'
import { removeStartLoader } from './startLoader'

/** Frames the screens of people who are not signed in, and the not-found page. */
export const AccountsLayout = observer(function AccountsLayout() {
  const [ownLanguage] = useState(() => currentUser()?.profile.language)
  useEffect(() => {
    setLanguage(ownLanguage ?? firstLanguage())
    removeStartLoader()
  }, [ownLanguage])

  return (
    <div className={styles.layout}>
      <p className={styles.brand}>
        <a href="/">Tolvan</a>
      </p>
      <div className={styles.side}>
        <LanguageTop className={styles.languages} />
        <main className={styles.main}>
          <Outlet />
        </main>
        <p className={styles.footer}>Tolvan © {new Date().getFullYear()}</p>
      </div>
      <ConnectionLine />
    </div>
  )
})

/** A Russian browser gets Russian on its first visit; everybody else starts in Azerbaijani. */
function firstLanguage() {
  const isFirstVisit = localStorage.getItem('currentLanguage') === null
  if (!isFirstVisit || !navigator.language.includes('ru')) return 'az'
  localStorage.setItem('currentLanguage', 'ru')
  return 'ru'
}
