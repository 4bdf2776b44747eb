/*
 * Shows one mail, received or sent, from a subscription, and offers ways to answer it. The props
 * choose which of two subscriptions runs, and whichever document arrives feeds the title, the
 * body, the answer buttons and the notice about a mail that has not left. Opening an unread
 * received mail also reports it as read. An answer button only builds an Answer and hands it up
 * through onAnswer; the writing happens elsewhere.
 */
import { Button } from '@mantine/core'
import { IconArrowBackUp, IconArrowBackUpDouble, IconArrowLeft, IconRefresh } from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { call, useSubscription } from 'client/platform/connection'
import { useWidth } from 'client/platform/device'
import { useSave } from 'client/platform/save'
import { hasText, t, textOf } from 'client/platform/texts'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import type { OpenReceivedEmail, OpenSentEmail, WrittenEmail } from 'model/messaging/emailMethods'
import { EmailSenderType, EmailSentStatus } from 'model/platform/codes'
import { fold } from 'model/platform/letters'
import { type ReactNode, useEffect } from 'react'
import { Link } from 'react-router'
import { EmailBody } from './EmailBody'
import { EmailState, isPutOff } from './EmailList'
import { folderNames } from './Folders'
import { MailboxTrouble, useMailboxes } from './mailboxes'
import styles from './OpenEmail.module.css'
import type { Folder } from './useEmails'

/** Whom an answer goes to, which mail it answers, and in which mailbox that lies. */
export interface Answer {
  /**
   * The _id of the answered mail, not an address; addresses stand in the next field.
   */
  email: string
  to: string[]
  mailbox?: WrittenEmail['emailFromType']
}

interface OpenEmailProps {
  id: string
  isSent: boolean
  /** Where the way back leads. */
  folder: Folder
  onAnswer(answer: Answer): void
}

export const OpenEmail = observer(function OpenEmail({ id, isSent, folder, onAnswer }: OpenEmailProps) {
  // Both hooks run in every render, because React needs the same hooks in the same order; the side
  // that is not wanted gets false in place of a name.
  const feeds = {
    received: useSubscription(!isSent && 'receivedEmail', id),
    sent: useSubscription(isSent && 'sentEmail', id),
  }
  const feed = isSent ? feeds.sent : feeds.received
  const isPhone = useWidth() === 'narrow'
  const [received] = feeds.received.documents<OpenReceivedEmail>('open_received_email')
  const [sent] = feeds.sent.documents<OpenSentEmail>('open_sent_email')
  const email = received ?? sent
  // Compared with false, so a sent mail, or one still loading, never counts as unread.
  const isUnread = received?.read === false
  // Runs again only when the id or the unread state changes, so a call that fails is dropped
  // quietly and not repeated in a loop.
  useEffect(() => {
    // The list says so as soon as the back-end has heard of it.
    if (isUnread) void call('email.read', [id]).catch(() => undefined)
  }, [isUnread, id])

  // Built before the check below, since the page without a mail needs the way back too.
  const back = (
    <Button
      component={Link}
      to={`/inbox?path=${folder}`}
      variant="subtle"
      color="gray"
      leftSection={<IconArrowLeft />}
      title={t(folderNames[folder])}
    >
      {t(folderNames[folder])}
    </Button>
  )
  if (!email) {
    // A missing mail counts as gone only once the feed is ready and settled; until then, for
    // instance while switching to another id, placeholder rows stand in.
    const isGone = feed.ready && !feed.isChanging
    return (
      <Page title={isGone ? t('notFound') : ''} tools={back}>
        <MailboxTrouble />
        {isGone ? t('emails.gone') : <SkeletonRows count={4} />}
      </Page>
    )
  }
  // A failed mail gets no answer buttons; NotSent offers its writer another try instead. For a
  // received mail this is false.
  const hasFailed = sent?.sent === EmailSentStatus.Failed
  const answers = !hasFailed && <Answers email={email} onAnswer={onAnswer} />
  return (
    <Page
      form="sheet"
      title={email.subject || t('emails.noSubject')}
      // A phone has its own way back.
      tools={
        !isPhone && (
          <>
            {back}
            {answers}
          </>
        )
      }
      foot={isPhone && answers}
    >
      <MailboxTrouble />
      {sent && (hasFailed || isPutOff(sent)) && <NotSent email={sent} />}
      <EmailBody email={email} files={feed.documents('email_attachments')} />
    </Page>
  )
})

interface AnswersProps extends Pick<OpenEmailProps, 'onAnswer'> {
  email: OpenReceivedEmail | OpenSentEmail
}

const Answers = observer(function Answers({ email, onAnswer }: AnswersProps) {
  const { own = '', company = '' } = useMailboxes()
  const isPhone = useWidth() === 'narrow'
  // Both sides are folded, so a different spelling of an own address still counts as ours.
  const isOurs = (address: string) => [own, company].map(fold).includes(fold(address))
  // A mail without a mailbox of its own falls back to its userId. If that owner is the current
  // user, the answer starts from the private mailbox, otherwise from the company's.
  const owner = ('mailbox' in email && email.mailbox) || email.userId
  const mailbox = owner === currentUser()?._id ? EmailSenderType.Private : EmailSenderType.Company
  // The Set drops exact repeats and keeps the first place of each: a, b, a becomes a, b.
  const answer = (className: string, label: string, icon: ReactNode, to: string[]) => (
    <Button
      variant="default"
      className={className}
      leftSection={icon}
      title={label}
      data-fills={isPhone || undefined}
      onClick={() => onAnswer({ email: email._id, to: [...new Set(to)], mailbox })}
    >
      {label}
    </Button>
  )
  // Only sent mails have emailTo. Answering one writes on to the same people, so there is a single
  // button and no choice between one and all.
  if ('emailTo' in email) return answer('replyEmail', t('reply'), <IconArrowBackUp />, email.emailTo)
  // Reply-to addresses win over the sender when there are any; entries without an address fall
  // away. If none is left, the plain reply button is not drawn.
  const senders = (email.replyTo?.length ? email.replyTo : email.from).flatMap(({ address }) => address || [])
  // Leaves out our own mailboxes, so that we do not write to ourselves: a mail from Ann to us and
  // Bob gives Ann and Bob for everybody.
  const others = email.to.map(({ address }) => address).filter(address => !isOurs(address))
  return (
    <>
      {senders.length > 0 && answer('replyEmail', t('reply'), <IconArrowBackUp />, senders)}
      {answer('replyEmailAll', t('replyAll'), <IconArrowBackUpDouble />, [...senders, ...others])}
    </>
  )
})

/** A mail that has not left says why, and when it has failed, its writer may try again. */
const NotSent = observer(function NotSent({ email }: { email: OpenSentEmail }) {
  const { busy, save } = useSave()
  const { _id, errorLog = '' } = email
  return (
    <div className={styles.notSent} role="status">
      <EmailState email={email} />
      <p>
        {isPutOff(email) && `${t('emails.triesAgain')} `}
        {hasText(errorLog) ? textOf(errorLog) : errorLog}
      </p>
      {email.sent === EmailSentStatus.Failed && email.userId === currentUser()?._id && (
        <SaveButton
          className="resend"
          variant="default"
          busy={busy}
          leftSection={<IconRefresh />}
          onClick={() => save('reSendEmail', [_id], { done: 'emailSettings.isSending' })}
        >
          {t('resend')}
        </SaveButton>
      )}
    </div>
  )
})
