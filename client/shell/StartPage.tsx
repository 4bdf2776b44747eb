/*
 * Draws the start page as a grid of cards with links, one card per item of the menu table, and the
 * person's own calendar below. The table passes two sieves: `offered` drops what the person may
 * not see, then `stands` drops paths that it does not accept. What is left decides between the
 * cards and the empty notice.
 */
import { lazy } from 'client/platform/lazy'
import { login } from 'client/platform/login'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { observer } from 'mobx-react-lite'
import { Link } from 'react-router'
import { isGroup, linkOf, menu, offered } from './menu'
import styles from './StartPage.module.css'
import { stands } from './templates'

/**
 * The module exports the calendar by name, so it is wrapped into the `default` shape that a lazy
 * component is loaded from.
 */
const PersonCalendar = lazy(async () => ({ default: (await import('client/tasks/PersonCalendar')).PersonCalendar }))

/**
 * Where the login leads, until dashboards stand there: the way to everything that the person may open, and what he has to
 * do today.
 */
export const StartPage = observer(function StartPage() {
  const cards = offered(menu).flatMap(item => {
    // A plain item becomes a list of itself, so both kinds are drawn alike. A group of three
    // entries of which `stands` accepts one gives a card with a single link and no heading.
    const entries = (isGroup(item) ? item.entries : [item]).filter(({ path }) => stands(path))
    return entries.length > 0 ? [{ ...item, entries }] : []
  })
  return (
    <Page title={t('menu.dashboard')}>
      {cards.length === 0 && <EmptyState text={t('menu.noPages')} />}
      <ul className={styles.cards}>
        {cards.map(({ text, icon: Icon, entries }) => (
          <li key={text} className={styles.card}>
            {Icon && <Icon size={20} stroke={1.75} aria-hidden />}
            {entries.length > 1 && <h2>{t(text)}</h2>}
            {entries.map(entry => (
              <Link key={entry.path} to={linkOf(entry)}>
                {t(entry.text)}
              </Link>
            ))}
          </li>
        ))}
      </ul>
      {can('tasks', 'show') && login.userId && (
        <section className={styles.day}>
          <h2>{t('profile.to_do_task')}</h2>
          <PersonCalendar userId={login.userId} />
        </section>
      )}
    </Page>
  )
})
