import { t } from 'client/platform/texts'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { EmailForm } from './EmailForm'
import { RefusedMailbox } from './mailboxes'
import type { Answer } from './OpenEmail'

interface NewEmailProps {
  answer: Answer
  /** What is written waits while somebody looks at other mails. */
  hidden: boolean
}

export const NewEmail = observer(function NewEmail({ answer, hidden }: NewEmailProps) {
  // Whoever writes on to the same people begins something new, until he answers once more.
  const [sent, setSent] = useState<Answer>()
  return (
    <Page hidden={hidden} title={t('composeMail')}>
      <RefusedMailbox />
      <EmailForm
        autoFocus
        known={answer.to.map(email => ({ email }))}
        mailbox={answer.mailbox}
        answeredId={answer === sent ? undefined : answer.email || undefined}
        onSent={() => setSent(answer)}
        guard={isTyped => <LeaveGuard isTyped={isTyped} />}
      />
    </Page>
  )
})
