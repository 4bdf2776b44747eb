import { Button } from '@mantine/core'
import { IconArrowBackUp, IconArrowBackUpDouble, IconArrowLeft, IconRefresh } from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { call, useSubscription } from 'client/platform/connection'
import { useWidth } from 'client/platform/device'
import { useSave } from 'client/platform/save'
import { hasText, t, textOf } from 'client/platform/texts'
import { SaveButton } from 'client/ui/SaveButton'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import type { OpenReceivedEmail, OpenSentEmail } from 'model/messaging/emailMethods'
import { EmailSentStatus } from 'model/platform/codes'
import { fold } from 'model/platform/letters'
import { type ReactNode, useEffect } from 'react'
import { Link } from 'react-router'
import { EmailBody } from './EmailBody'
import { EmailState, type Folder } from './EmailFolder'
import { folderNames } from './Folders'
import { useMailboxes } from './mailboxes'
import styles from './OpenEmail.module.css'

/** Whom an answer goes to, and which mail it answers. */
export interface Answer {
  email: string
  to: string[]
}

interface EmailOptions {
  /** What the address says of a mail to open. */
  query: URLSearchParams | undefined
  /** Where the way back leads. */
  folder: Folder
  onAnswer(answer: Answer): void
}

interface EmailPage {
  title: string
  tools?: ReactNode
  foot?: ReactNode
  content: ReactNode
}

/** The mail that the address names, as the parts of its page. */
export function useEmail({ query, folder, onAnswer }: EmailOptions): EmailPage | undefined {
  const receivedId = query?.get('emailId') ?? ''
  const sentId = (!receivedId && query?.get('sentEmailId')) || ''
  const feeds = {
    received: useSubscription(!!receivedId && 'receivedEmail', receivedId),
    sent: useSubscription(!!sentId && 'sentEmail', sentId),
  }
  const { own = '', company = '' } = useMailboxes()
  const isPhone = useWidth() === 'narrow'
  const received = feeds.received
    .documents<OpenReceivedEmail>('open_received_email')
    .find(({ _id }) => _id === receivedId)
  const sent = feeds.sent.documents<OpenSentEmail>('open_sent_email').find(({ _id }) => _id === sentId)
  const isUnread = received?.read === false
  useEffect(() => {
    // The list says so as soon as the back-end has heard of it.
    if (isUnread) void call('email.read', [receivedId]).catch(() => undefined)
  }, [isUnread, receivedId])
  if (!receivedId && !sentId) return undefined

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
  const email = received ?? sent
  if (!email) {
    const { ready, isChanging } = receivedId ? feeds.received : feeds.sent
    const isGone = ready && !isChanging
    return {
      title: isGone ? t('notFound') : '',
      tools: back,
      content: isGone ? t('emails.gone') : <SkeletonRows count={4} />,
    }
  }

  const isOurs = (address: string) => [own, company].map(fold).includes(fold(address))
  const senders = (received?.replyTo?.length ? received.replyTo : received?.from)?.map(({ address }) => address)
  const all = [...(senders ?? []), ...(received?.to ?? []).flatMap(({ address }) => (isOurs(address) ? [] : address))]
  const answer = (className: string, label: string, icon: ReactNode, to: string[]) => (
    <Button
      variant="default"
      className={className}
      leftSection={icon}
      title={label}
      data-fills={isPhone || undefined}
      onClick={() => onAnswer({ email: email._id, to: [...new Set(to)] })}
    >
      {label}
    </Button>
  )
  const answers = sent?.sent !== EmailSentStatus.Failed && (
    <>
      {answer('replyEmail', t('reply'), <IconArrowBackUp />, senders ?? sent?.emailTo ?? [])}
      {received && answer('replyEmailAll', t('replyAll'), <IconArrowBackUpDouble />, all)}
    </>
  )
  return {
    title: email.subject || t('emails.noSubject'),
    // A phone has its own way back.
    tools: !isPhone && (
      <>
        {back}
        {answers}
      </>
    ),
    foot: isPhone && answers,
    content: (
      <>
        {sent?.sent === EmailSentStatus.Failed && <Failed email={sent} />}
        <EmailBody email={email} files={(received ? feeds.received : feeds.sent).documents('email_attachments')} />
      </>
    ),
  }
}

/** A mail that has not left says why, and its writer may try again. */
const Failed = observer(function Failed({ email }: { email: OpenSentEmail }) {
  const { busy, save } = useSave()
  const { _id, errorLog = '' } = email
  return (
    <div className={styles.failed} role="status">
      <EmailState state={2} />
      <p>{hasText(errorLog) ? textOf(errorLog) : errorLog}</p>
      {email.userId === currentUser()?._id && (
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
