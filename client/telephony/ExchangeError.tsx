/*
 * Shows the reason as an alert and adds a link to the settings for a root user who is on another
 * page.
 */
import { IconAlertCircle } from '@tabler/icons-react'
import { isRoot } from 'client/platform/account'
import { route } from 'client/platform/route'
import { t, textOf } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { Link } from 'react-router'
import styles from './ExchangeError.module.css'

/** Why nobody can be called; whoever may change the settings gets there from it. */
export const ExchangeError = observer(function ExchangeError({ text }: { text: string }) {
  // Serves both as the target of the link and to hide the link on that very page.
  const settings = '/callSettings'
  return (
    <p role="alert" className={`error ${styles.error}`}>
      <IconAlertCircle aria-hidden />
      <span>
        {textOf(text)} {isRoot() && route.path !== settings && <Link to={settings}>{t('goToCallSettings')}</Link>}
      </span>
    </p>
  )
})
