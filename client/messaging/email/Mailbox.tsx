import { currentUser } from 'client/platform/account'
import { go, route } from 'client/platform/route'
import { AppNotFound } from 'client/ui/AppNotFound'
import { LeaveDialog } from 'client/ui/ConfirmDialog'
import { isAnythingTyped } from 'client/ui/LeaveGuard'
import { useEver, useLast } from 'client/ui/useLast'
import { observer } from 'mobx-react-lite'
import { canSendEmail } from 'model/accounts/userHelpers'
import { useState } from 'react'
import { EmailFolder } from './EmailFolder'
import { Folders, folderNames } from './Folders'
import styles from './Mailbox.module.css'
import { NewEmail } from './NewEmail'
import { type Answer, OpenEmail } from './OpenEmail'
import type { Folder } from './useEmails'

/** The person's mailboxes: what has come, what has left, and the mail that he is writing. */
export const Mailbox = observer(function Mailbox() {
  return canSendEmail(currentUser()!) ? <OpenMailbox /> : <AppNotFound />
})

const isFolder = (path: string): path is Folder => path in folderNames

const answersNone: Answer = { email: '', to: [] }

const OpenMailbox = observer(function OpenMailbox() {
  const path = route.query.get('path') ?? ''
  const receivedId = path ? null : route.query.get('emailId')
  const sentId = path ? null : route.query.get('sentEmailId')
  const openId = receivedId || sentId
  const isWriting = path === 'compose'
  // A mail that is opened leads back to where it lies.
  const folder = useLast(isFolder(path) ? path : undefined) ?? (sentId ? 'sent' : 'full')
  // Once begun, it stays whatever else is looked at.
  const wasWriting = useEver(isWriting)
  const [draft, setDraft] = useState(answersNone)
  const [asked, setAsked] = useState<Answer>()
  function write(answer: Answer) {
    setDraft(answer)
    void go('/inbox?path=compose')
  }
  return (
    <div className={styles.mailbox}>
      <Folders current={isWriting ? undefined : folder} onWrite={() => isAnythingTyped() || setDraft(answersNone)} />
      <EmailFolder folder={folder} hidden={isWriting || !!openId} />
      {openId && (
        <OpenEmail
          key={openId}
          id={openId}
          isSent={!receivedId}
          folder={folder}
          // What is half written to somebody else is not thrown away without a question.
          onAnswer={answer => (isAnythingTyped() && draft.email !== answer.email ? setAsked(answer) : write(answer))}
        />
      )}
      {wasWriting && <NewEmail key={draft.email} answer={draft} hidden={!isWriting} />}
      <LeaveDialog opened={!!asked} onClose={() => setAsked(undefined)} onConfirm={() => write(asked!)} />
    </div>
  )
})
