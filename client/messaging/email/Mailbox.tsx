import { useThrottledValue } from '@mantine/hooks'
import { currentUser } from 'client/platform/account'
import { go, route } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { AppNotFound } from 'client/ui/AppNotFound'
import { LeaveDialog } from 'client/ui/ConfirmDialog'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { SearchField } from 'client/ui/SearchField'
import { observer } from 'mobx-react-lite'
import { canSendEmail } from 'model/accounts/userHelpers'
import { useEffect, useRef, useState } from 'react'
import { type Folder, useEmails } from './EmailFolder'
import { EmailForm } from './EmailForm'
import { Folders, folderNames, useUnread } from './Folders'
import styles from './Mailbox.module.css'
import { NoMailbox, RefusedMailbox, useMailboxes } from './mailboxes'
import { type Answer, useEmail } from './OpenEmail'

const newEmail: Answer = { email: '', to: [] }

/** The person's mailboxes: what has come, what has left, and the mail that he is writing. */
export const Mailbox = () => (canSendEmail(currentUser()!) ? <OpenMailbox /> : <AppNotFound />)

const OpenMailbox = observer(function OpenMailbox() {
  const { ready, own, company } = useMailboxes()
  const wanted = route.query.get('path') ?? ''
  const isWriting = wanted === 'compose'
  const folder = useRef<Folder>(route.query.has('sentEmailId') ? 'sent' : 'full')
  // A mail that is opened leads back to where it lies.
  if (wanted in folderNames) folder.current = wanted as Folder
  const [typed, setTyped] = useState('')
  const name = useThrottledValue(typed.trim(), 500)
  const unread = useUnread()[folder.current]
  const list = useEmails(folder.current, name ? { name } : {})

  const [draft, setDraft] = useState(newEmail)
  // From then on it stays, whatever else is looked at.
  const wasWriting = useRef(false)
  wasWriting.current ||= isWriting
  const [asked, setAsked] = useState<Answer>()
  const isTyped = useRef((): boolean => false)
  function write(next: Answer) {
    setDraft(next)
    void go('/inbox?path=compose')
  }
  const email = useEmail({
    query: wanted ? undefined : route.query,
    folder: folder.current,
    // What is half written to somebody else is not thrown away without a question.
    onAnswer: next => (isTyped.current() && draft.email !== next.email ? setAsked(next) : write(next)),
  })
  const place = String(route.query)
  // What was pressed may have gone with the list or the mail: a keyboard goes on from the new heading.
  useEffect(() => {
    if (document.activeElement === document.body) document.querySelector<HTMLElement>('main h1')?.focus()
  }, [place])

  const view = isWriting
    ? { title: t('composeMail') }
    : (email ?? {
        title: t(folder.current === 'sent' ? 'sent' : 'email.inbox'),
        total: unread ? `(${unread})` : undefined,
        tools: <SearchField id="emailName" label={t('searchEmail')} value={typed} onChange={setTyped} />,
        form: 'table' as const,
        className: styles.folder,
        foot: list.pager,
        content: (
          <>
            {list.tools}
            <div className={styles.list}>{list.list}</div>
          </>
        ),
      })
  const { content, ...page } = { content: undefined, ...view }
  return (
    <div className={styles.mailbox}>
      <Folders
        current={isWriting ? undefined : folder.current}
        onWrite={() => isTyped.current() || setDraft(newEmail)}
      />
      <Page {...page}>
        {ready && !own && !company && !isWriting && <NoMailbox />}
        <RefusedMailbox />
        {wasWriting.current && (
          <div hidden={!isWriting}>
            <EmailForm
              key={draft.email}
              known={draft.to.map(email => ({ email }))}
              guard={typed => {
                isTyped.current = typed
                return <LeaveGuard isTyped={typed} />
              }}
            />
          </div>
        )}
        {content}
      </Page>
      <LeaveDialog opened={!!asked} onClose={() => setAsked(undefined)} onConfirm={() => write(asked!)} />
    </div>
  )
})
