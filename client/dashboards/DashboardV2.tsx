/*
 * Lists the pages offered by the context, one card for each group of links. A group with several
 * links gets a heading, while a single link speaks for itself.
 */
import { observer } from 'mobx-react-lite'
import { useContext } from 'react'
import { Link } from 'react-router'
import { OfferedPagesContext } from '../platform/offeredPages'
import { t } from '../platform/texts'
import { Page } from '../ui/Page'
import styles from './DashboardV2.module.css'

/** Where the login leads: the way to everything that the person may open. */
export const DashboardV2 = observer(function DashboardV2() {
  // Nothing is filtered here, so the provider has to leave out what may not be opened. The first
  // link of a group is its key and should differ between groups.
  const offered = useContext(OfferedPagesContext)
  return (
    <Page title={t('menu.dashboard')}>
      <ul className={styles.cards}>
        {offered.map(({ text, icon: Icon, links }) => (
          <li key={links[0]?.to} className={styles.card}>
            {Icon && <Icon size={20} stroke={1.75} aria-hidden />}
            {links.length > 1 && <h2>{t(text)}</h2>}
            {links.map(link => (
              <Link key={link.to} to={link.to}>
                {t(link.text)}
              </Link>
            ))}
          </li>
        ))}
      </ul>
    </Page>
  )
})
