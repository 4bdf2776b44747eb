import { Button } from '@mantine/core'
import { IconAlertTriangle, IconCheck, IconClock, IconMailOpened, IconPaperclip, IconTrash } from '@tabler/icons-react'
import { showAlert } from 'client/platform/alerts'
import { useSubscription } from 'client/platform/connection'
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import { useOpened } from 'client/record/entries/useOpened'
import { PageSteps } from 'client/record/list/PageSteps'
import { ChooseAll, RowBox } from 'client/record/list/selection'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { EmptyState } from 'client/ui/EmptyState'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observable } from 'mobx'
import { observer } from 'mobx-react-lite'
import type { EmailSearch, emailFolders, ReceivedEmailRow, SentEmailRow } from 'model/messaging/emailMethods'
import { Email_Limit, EmailSentStatus } from 'model/platform/codes'
import { messageTimestamp } from 'model/platform/dates'
import { type ReactNode, useEffect, useState } from 'react'
import { Link } from 'react-router'
import styles from './EmailFolder.module.css'

export type Folder = (typeof emailFolders)[number] | 'sent'

interface EmailRow {
  _id: string
  who: string
  subject: string
  date: Date
  hasFiles: boolean
  isUnread?: boolean
  state?: SentEmailRow['sent']
}

/** "Ann", or "Ann and 2 more". */
const firstOf = ([first = '', ...others]: string[]) =>
  others.length > 0 ? `${first} ${t('and')} ${t('more', { count: others.length })}` : first

const common = ({ _id, subject, fileAttachments = [], createdAt }: ReceivedEmailRow | SentEmailRow) => ({
  _id,
  subject: subject || t('emails.noSubject'),
  date: createdAt,
  hasFiles: fileAttachments.length > 0,
})
const receivedRow = (email: ReceivedEmailRow): EmailRow => ({
  ...common(email),
  who: firstOf(email.from.map(({ name, address }) => name || address)),
  isUnread: !email.read,
})
const sentRow = (email: SentEmailRow): EmailRow => ({
  ...common(email),
  who: firstOf(email.emailTo),
  state: email.sent,
})

interface Emails {
  tools: ReactNode
  list: ReactNode
  pager: ReactNode
}

/** A page of mails, with what can be done to those that are ticked, and the way to the others. */
export function useEmails(folder: Folder, search: EmailSearch): Emails {
  const isSent = folder === 'sent'
  const wanted = JSON.stringify([folder, search])
  const [turned, setTurned] = useState({ wanted, page: 1 })
  const page = turned.wanted === wanted ? turned.page : 1
  const received = useSubscription(!isSent && 'receivedEmails', Email_Limit, page, isSent ? 'full' : folder, search)
  const sent = useSubscription(isSent && 'sentEmails', Email_Limit, page, search)
  const [selection] = useState(() => observable.set<string>())
  // Ticks mean what is in view.
  useEffect(() => selection.clear(), [wanted, page])
  const { ready, isChanging } = isSent ? sent : received
  const found = isSent ? sent.docs.map(sentRow) : received.docs.map(receivedRow)
  const rows = found.slice(0, Email_Limit)
  return {
    tools: rows.length > 0 && <EmailTools isSent={isSent} ids={rows.map(({ _id }) => _id)} selection={selection} />,
    list: (
      <div aria-busy={!ready || isChanging}>
        {!ready && <SkeletonRows count={8} />}
        <ul>
          {rows.map(row => (
            <EmailLine key={row._id} row={row} selection={selection} />
          ))}
        </ul>
        <div role="status">{ready && rows.length === 0 && <EmptyState text={t('noEmails')} />}</div>
      </div>
    ),
    pager: (page > 1 || found.length > Email_Limit) && (
      <div className={styles.pager}>
        <PageSteps
          of="Email"
          page={page}
          hasNext={found.length > Email_Limit}
          onTurn={page => setTurned({ wanted, page })}
        />
      </div>
    ),
  }
}

type Selection = Parameters<typeof RowBox>[0]['selection']

interface EmailToolsProps {
  isSent: boolean
  ids: string[]
  selection: Selection
}

const EmailTools = observer(function EmailTools({ isSent, ids, selection }: EmailToolsProps) {
  const { busy, save } = useSave()
  // The question is about what was ticked then, whatever comes in meanwhile.
  const { opened, open, dialog } = useOpened<string[]>()
  const asked = opened?.entry ?? []
  const ticked = ids.filter(id => selection.has(id))
  const isNone = ticked.length === 0
  const remove = isSent ? 'sentEmail.remove' : 'email.remove'
  return (
    <div className={styles.tools}>
      <ChooseAll selection={selection} ids={ids} id="checkAllEmails" />
      {!isSent && (
        <Button
          id="readEmail"
          variant="default"
          size="compact-sm"
          leftSection={<IconMailOpened />}
          disabled={isNone || busy}
          onClick={() => save('email.read', [ticked], { after: () => selection.clear() })}
        >
          {t('email.oxunmus')}
        </Button>
      )}
      <Button
        id="removeEmail"
        className="removeEmail"
        variant="default"
        size="compact-sm"
        leftSection={<IconTrash />}
        disabled={isNone || busy}
        onClick={() => open('remove', ticked)}
      >
        {t('email.remove')}
      </Button>
      {dialog && (
        <ConfirmDialog
          {...dialog}
          title={t('emails.removeQuestion', { count: asked.length })}
          onConfirm={() =>
            save(remove, [asked], {
              after(count) {
                selection.clear()
                showAlert('success', t('emails.deleted', { count }))
              },
            })
          }
        >
          {t('cannotRevert')}
        </ConfirmDialog>
      )}
    </div>
  )
})

const EmailLine = observer(function EmailLine({ row, selection }: { row: EmailRow; selection: Selection }) {
  const { _id, who, subject, date, hasFiles, isUnread = false, state } = row
  return (
    <li className={`${isUnread ? 'unread' : 'read'} ${styles.row}`} data-unread={isUnread || undefined}>
      <RowBox selection={selection} id={_id} name={`${who}, ${subject}`} className="checkedEmails" />
      <span className={styles.who}>{who}</span>
      <Link className={styles.subject} to={`/inbox?${state === undefined ? 'emailId' : 'sentEmailId'}=${_id}`}>
        {subject}
      </Link>
      <span className={styles.marks}>
        {hasFiles && <IconPaperclip role="img" aria-label={t('attachments')} />}
        {state !== undefined && <EmailState state={state} />}
      </span>
      <time dateTime={date.toISOString()}>{messageTimestamp(date)}</time>
    </li>
  )
})

const states: Record<SentEmailRow['sent'], { text: TextKey; Icon: typeof IconClock }> = {
  [EmailSentStatus.Sending]: { text: 'sending', Icon: IconClock },
  [EmailSentStatus.Sent]: { text: 'sentSuccess', Icon: IconCheck },
  [EmailSentStatus.Failed]: { text: 'failed', Icon: IconAlertTriangle },
}

/** What has become of a mail of ours. */
export const EmailState = observer(function EmailState({ state }: { state: SentEmailRow['sent'] }) {
  const { text, Icon } = states[state]
  return (
    <span className={styles.state} data-failed={state === EmailSentStatus.Failed || undefined}>
      <Icon aria-hidden />
      {t(text)}
    </span>
  )
})
