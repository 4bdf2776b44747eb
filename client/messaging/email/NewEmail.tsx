import { t } from 'client/platform/texts'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { observer } from 'mobx-react-lite'
import { EmailForm } from './EmailForm'
import { RefusedMailbox } from './mailboxes'

interface NewEmailProps {
  to: string[]
  /** What is written waits while somebody looks at other mails. */
  hidden: boolean
}

export const NewEmail = observer(function NewEmail({ to, hidden }: NewEmailProps) {
  return (
    <Page hidden={hidden} title={t('composeMail')}>
      <RefusedMailbox />
      <EmailForm autoFocus known={to.map(email => ({ email }))} guard={isTyped => <LeaveGuard isTyped={isTyped} />} />
    </Page>
  )
})
