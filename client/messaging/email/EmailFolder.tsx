/*
 * Shows one folder of the mailbox as a page with a search field, tools for ticked mails, the list
 * and, where needed, a pager. One result of useEmails feeds the tools, the list and the pager, so
 * they agree on rows and ticks.
 */
import { useThrottledValue } from '@mantine/hooks'
import { t } from 'client/platform/texts'
import { Page } from 'client/ui/Page'
import { SearchField } from 'client/ui/SearchField'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import styles from './EmailFolder.module.css'
import { EmailList, EmailPages, EmailTools, hasPages } from './EmailList'
import { useUnread } from './Folders'
import { MailboxTrouble } from './mailboxes'
import { type Folder, useEmails } from './useEmails'

interface EmailFolderProps {
  folder: Folder
  /** It stays as it is behind an open mail. */
  hidden: boolean
}

export const EmailFolder = observer(function EmailFolder({ folder, hidden }: EmailFolderProps) {
  const [typed, setTyped] = useState('')
  // While somebody types, the search changes at most once in 500 ms. Blanks alone are trimmed to
  // nothing, and then no name is passed on.
  const name = useThrottledValue(typed.trim(), 500)
  const emails = useEmails(folder, name ? { name } : {})
  // Undefined for the sent folder, which useUnread does not count; neither that nor 0 puts a
  // number beside the title.
  const unread = useUnread()[folder]
  return (
    <Page
      hidden={hidden}
      title={t(folder === 'sent' ? 'sent' : 'email.inbox')}
      total={unread ? `(${unread})` : undefined}
      tools={<SearchField id="emailName" label={t('searchEmail')} value={typed} onChange={setTyped} />}
      form="table"
      className={styles.folder}
      foot={hasPages(emails) && <EmailPages emails={emails} />}
    >
      {!hidden && <MailboxTrouble />}
      <EmailTools emails={emails} />
      <div className={styles.list}>
        <EmailList emails={emails} />
      </div>
    </Page>
  )
})
