/*
 * Draws the navigation of the mailbox: a button for a new mail and a link for each folder, with
 * its unread count and address. The choice of folder lives in the address of the page, so a link
 * changes it and the parent hands back the current one. Names, icons, counts and addresses are all
 * looked up by the same folder key.
 */
import { Button } from '@mantine/core'
import { type Icon, IconBuilding, IconInbox, IconPencil, IconSend, IconUser } from '@tabler/icons-react'
import { TotalReceivedEmailsCount } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { type TextKey, t } from 'client/platform/texts'
import { CountBadge } from 'client/ui/CountBadge'
import { observer } from 'mobx-react-lite'
import { Link } from 'react-router'
import styles from './Folders.module.css'
import { useMailboxes } from './mailboxes'
import type { Folder } from './useEmails'

/**
 * The order here is the order on the screen, as the links are made from these keys. Mailbox also
 * tells by them whether a path is a folder, so 'compose' must not become one.
 */
export const folderNames: Record<Folder, TextKey> = {
  full: 'inbox',
  privateEmail: 'emails.private',
  company: 'menu.company',
  sent: 'sent',
}
const icons: Record<Folder, Icon> = {
  full: IconInbox,
  privateEmail: IconUser,
  company: IconBuilding,
  sent: IconSend,
}

/** How many mails nobody has read yet, by folder. */
export function useUnread(): Partial<Record<Folder, number>> {
  // A count is undefined until its document is there. The one for 'full' has a source of its own
  // and is not added up from the other two.
  const own = useSubscription('receivedEmailsCount').docs[0]
  const company = useSubscription('receivedCompanyEmailsCount').docs[0]
  return { full: TotalReceivedEmailsCount.findOne()?.count, privateEmail: own?.count, company: company?.count }
}

interface FoldersProps {
  current: Folder | undefined
  /** Hears of it before the form for a new mail opens. */
  onWrite(): void
}

/** A phone has no room for all of them. */
const showWhole = (link: HTMLElement | null) => link?.scrollIntoView({ block: 'nearest', inline: 'nearest' })

export const Folders = observer(function Folders({ current, onWrite }: FoldersProps) {
  const { own, company } = useMailboxes()
  const unread = useUnread()
  const addresses: Partial<Record<Folder, string>> = { privateEmail: own, company }
  // The folder of a mailbox appears only with an address: a person with his own mailbox and no
  // company one sees full, privateEmail and sent.
  const folders = (Object.keys(folderNames) as Folder[]).filter(
    folder => folder === 'full' || folder === 'sent' || addresses[folder],
  )
  return (
    <nav className={styles.folders} aria-label={t('mail')}>
      <Button
        component={Link}
        to="/inbox?path=compose"
        id="compose"
        className={styles.write}
        leftSection={<IconPencil />}
        onClick={onWrite}
      >
        {t('composeMail')}
      </Button>
      <ul className={styles.list}>
        {folders.map(folder => {
          const Icon = icons[folder]
          // showWhole is the same function in each render, so React calls it when a link becomes
          // the current one and not at each new count. It gets null when the link stops being
          // current.
          return (
            <li key={folder}>
              <Link
                ref={folder === current ? showWhole : undefined}
                to={`/inbox?path=${folder}`}
                className={styles.folder}
                aria-current={folder === current ? 'page' : undefined}
              >
                <Icon size={18} aria-hidden />
                <span>{t(folderNames[folder])}</span>
                <CountBadge count={unread[folder]} isNew />
                {addresses[folder] && <small title={addresses[folder]}>{addresses[folder]}</small>}
              </Link>
            </li>
          )
        })}
      </ul>
    </nav>
  )
})
