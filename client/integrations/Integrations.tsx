/*
 * Draws the groups from services as cards and starts the setup of one. An entry with a page gets a
 * link to it; any other gets a button that opens the entry through useOpened, and its Dialog is
 * then drawn below the groups. The cards hold no state: what is open is known to the page
 * component.
 */
import { Button } from '@mantine/core'
import { IconDownload } from '@tabler/icons-react'
import { t, textOf } from 'client/platform/texts'
import { useOpened } from 'client/record/entries/useOpened'
import { Page } from 'client/ui/Page'
import { observer } from 'mobx-react-lite'
import { Link } from 'react-router'
import styles from './Integrations.module.css'
import { type Integration, integrations } from './services'

/** What can be connected. Whoever may not set a service up reads what it is for. */
export const Integrations = observer(function Integrations() {
  const { opened, open } = useOpened<Integration>()
  // Both come from the opened entry, so one without a Dialog draws nothing here. The dialog is
  // keyed by the opening, and a new key mounts it afresh.
  const { Dialog, name = '' } = opened?.entry ?? {}
  return (
    <Page title={t('integrations')}>
      <div className={styles.groups}>
        {integrations.map(({ title, entries }) => (
          <section key={title}>
            <h2>{t(title)}</h2>
            <ul className={styles.cards}>
              {entries.map(entry => (
                <IntegrationCard key={entry.key} entry={entry} onOpen={() => open('edit', entry)} />
              ))}
            </ul>
          </section>
        ))}
      </div>
      {opened && Dialog && <Dialog key={opened.opening} title={textOf(name)} {...opened.dialog} />}
    </Page>
  )
})

interface IntegrationCardProps {
  entry: Integration
  onOpen(): void
}

const IntegrationCard = observer(function IntegrationCard({ entry, onOpen }: IntegrationCardProps) {
  const { key, about, needs, icon: Icon, page, isFor } = entry
  const name = textOf(entry.name)
  // Shared by the link and the button, so both look and read the same. The label adds the
  // service's name, since the visible word is the same on each card.
  const button = {
    variant: 'default',
    className: `install ${styles.install}`,
    'data-key': key,
    'aria-label': `${t('install')}: ${name}`,
    leftSection: <IconDownload />,
    children: t('install'),
  }
  return (
    <li className={styles.card}>
      <Icon className={styles.sign} size={20} aria-hidden />
      <div>
        <h3>{name}</h3>
        <p className={styles.about}>
          {t(about)} {needs && t(needs)}
        </p>
      </div>
      {isFor() && (page ? <Button component={Link} to={page} {...button} /> : <Button {...button} onClick={onOpen} />)}
    </li>
  )
})
