/*
 * Puts the settings for mail into tabs: the person's mailbox, the company's mailbox, templates and
 * signature. The company tab is there only for a user with isRoot, and whoever may not send mail
 * gets a notice instead of the tabs.
 */
import { currentUser } from 'client/platform/account'
import { t } from 'client/platform/texts'
import { EntriesPage } from 'client/record/entries/EntriesPage'
import { type SettingsTab, SettingsTabs } from 'client/record/settings/SettingsTabs'
import { Notice } from 'client/ui/Notice'
import { observer } from 'mobx-react-lite'
import { canSendEmail } from 'model/accounts/userHelpers'
import { EmailSignature } from './EmailSignature'
import { emailTemplates } from './emailTemplates'
import { MailboxSettings } from './MailboxSettings'

/**
 * The path equals the mailbox type, because MailboxSettings leads back to the tab of that name
 * after an authorisation. Defined outside the component, Page stays the same function and is not
 * remounted by a render.
 */
const own: SettingsTab = {
  path: 'private',
  label: 'settings.account_email',
  Page: () => <MailboxSettings type="private" />,
}
const company: SettingsTab = {
  path: 'company',
  label: 'settings.system_email',
  Page: () => <MailboxSettings type="company" />,
}
const others: SettingsTab[] = [
  { path: 'templates', label: 'emailTemplates', Page: () => <EntriesPage list={emailTemplates} /> },
  { path: 'emailSign', label: 'emailSign', Page: EmailSignature },
]

export const EmailSettings = observer(function EmailSettings() {
  const user = currentUser()!
  if (!canSendEmail(user)) return <Notice title={t('emailSendAccessError')} />
  return (
    <SettingsTabs
      title="menu.email_settings"
      tabs={[own, ...(user.profile.isRoot ? [company] : []), ...others]}
      by="tab"
    />
  )
})
