/*
 * Draws a page of mails with their ticks, the tools for the ticked ones, the pager and the state
 * of a sent mail. List, tools and pager take the same Emails object, so a tick set in a row is
 * seen at once by the tools. Removal runs in two steps: the ticked ids are put aside when the
 * question opens, and the answer of the server then decides which messages are shown.
 */
import { Button } from '@mantine/core'
import { IconAlertTriangle, IconCheck, IconClock, IconMailOpened, IconPaperclip, IconTrash } from '@tabler/icons-react'
import { showAlert } from 'client/platform/alerts'
import { now } from 'client/platform/clock'
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import { useOpened } from 'client/record/entries/useOpened'
import { PageSteps } from 'client/record/list/PageSteps'
import { ChooseAll, RowBox } from 'client/record/list/selection'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { EmptyState } from 'client/ui/EmptyState'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import type { SentEmailRow } from 'model/messaging/emailMethods'
import { EmailSentStatus } from 'model/platform/codes'
import { messageTimestamp } from 'model/platform/dates'
import { Link } from 'react-router'
import styles from './EmailList.module.css'
import type { EmailRow, Emails } from './useEmails'

interface EmailsProps {
  emails: Emails
}

export const EmailList = observer(function EmailList({ emails }: EmailsProps) {
  // Rows are drawn even while others are being fetched, and the list is then merely marked as
  // busy. The status element is there from the start, so that a screen reader notices when the
  // text about an empty list is put into it.
  const { isSearched, ready, isChanging, rows, selection } = emails
  return (
    <div aria-busy={!ready || isChanging}>
      {!ready && <SkeletonRows count={8} />}
      <ul>
        {rows.map(row => (
          <EmailLine key={row._id} row={row} selection={selection} />
        ))}
      </ul>
      <div role="status">
        {ready && rows.length === 0 && <EmptyState text={t(isSearched ? 'table.emptyTable' : 'noEmails')} />}
      </div>
    </div>
  )
})

const EmailLine = observer(function EmailLine({ row, selection }: { row: EmailRow } & Pick<Emails, 'selection'>) {
  // A row with sent is a mail of ours: it links by sentEmailId and shows its state, while a
  // received one links by emailId.
  const { _id, who, subject, date, hasFiles, isUnread = false, sent } = row
  return (
    <li className={`${isUnread ? 'unread' : 'read'} ${styles.row}`} data-unread={isUnread || undefined}>
      <RowBox selection={selection} id={_id} name={`${who}, ${subject}`} className="checkedEmails" />
      <span className={styles.who}>{who}</span>
      <Link className={styles.subject} to={`/inbox?${sent ? 'sentEmailId' : 'emailId'}=${_id}`}>
        {subject}
      </Link>
      <span className={styles.marks}>
        {hasFiles && <IconPaperclip role="img" aria-label={t('attachments')} />}
        {sent && <EmailState email={sent} />}
      </span>
      <time dateTime={date.toISOString()}>{messageTimestamp(date, now())}</time>
    </li>
  )
})

/** What can be done to those that are ticked. */
export const EmailTools = observer(function EmailTools({ emails: { isSent, rows, selection } }: EmailsProps) {
  const { busy, save } = useSave()
  // The question is about what was ticked then, whatever comes in meanwhile.
  const { opened, open } = useOpened<string[]>()
  const asked = opened?.entry ?? []
  const ids = rows.map(({ _id }) => _id)
  // Ticks count only where their row is on this page, so an action never takes in a mail that is
  // out of sight.
  const ticked = ids.filter(id => selection.has(id))
  const isNone = ticked.length === 0
  // Mails of the question that have not left yet. Received ones have no sent and give 0.
  const unsent = rows.filter(({ _id, sent }) => asked.includes(_id) && sent?.sent === EmailSentStatus.Sending).length
  const remove = isSent ? 'sentEmail.remove' : 'email.remove'
  // Returns only after the hooks, since React needs the same ones in each render.
  if (ids.length === 0) return null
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
      {opened && (
        <ConfirmDialog
          {...opened.dialog}
          title={t('emails.removeQuestion', { count: asked.length })}
          onConfirm={() =>
            save(remove, [asked], {
              after(count) {
                selection.clear()
                // count is how many the server has removed; unsent is still the number from the
                // moment of the confirmation. With 5 asked, 2 of them unsent and 3 removed, min(2,
                // 5 - 3) gives 2 that are leaving after all. With 4 removed it is min(2, 1) = 1.
                const leaving = Math.min(unsent, asked.length - count)
                if (leaving > 0) showAlert('warning', t('emails.leaving', { count: leaving }))
                // Both messages can appear, as for 3 removed and 2 leaving. Success is left out
                // only when nothing was removed and something is leaving.
                if (count > 0 || leaving === 0) showAlert('success', t('emails.deleted', { count }))
              },
            })
          }
        >
          {unsent > 0 && `${t('emails.neverLeaves')} `}
          {t('cannotRevert')}
        </ConfirmDialog>
      )}
    </div>
  )
})

/**
 * The last page has no next one but still needs the way back: page 3 without a next has a pager,
 * page 1 without a next has none.
 */
export const hasPages = ({ page, hasNext }: Emails) => page > 1 || hasNext

export const EmailPages = observer(function EmailPages({ emails: { page, hasNext, turnTo } }: EmailsProps) {
  return (
    <div className={styles.pager}>
      <PageSteps of="Email" page={page} hasNext={hasNext} onTurn={turnTo} />
    </div>
  )
})

/**
 * Keyed by the type of the status, so a status added there does not compile until it has a text
 * and an icon here.
 */
const states: Record<SentEmailRow['sent'], { text: TextKey; Icon: typeof IconClock }> = {
  [EmailSentStatus.Sending]: { text: 'sending', Icon: IconClock },
  [EmailSentStatus.Sent]: { text: 'sentSuccess', Icon: IconCheck },
  [EmailSentStatus.Failed]: { text: 'failed', Icon: IconAlertTriangle },
}

/** The mail server takes it only later. */
export const isPutOff = ({ sent, errorLog }: SentEmailRow) => sent === EmailSentStatus.Sending && !!errorLog

/** What has become of a mail of ours. */
export const EmailState = observer(function EmailState({ email }: { email: SentEmailRow }) {
  // A mail that is put off keeps the clock of the sending state; only its text differs.
  const { text, Icon } = states[email.sent]
  return (
    <span className={styles.state} data-failed={email.sent === EmailSentStatus.Failed || undefined}>
      <Icon aria-hidden />
      {t(isPutOff(email) ? 'emails.waiting' : text)}
    </span>
  )
})
