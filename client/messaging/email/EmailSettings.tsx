import { EntriesPage } from 'client/record/entries/EntriesPage'
import { type SettingsTab, SettingsTabs } from 'client/record/settings/SettingsTabs'
import { EmailSignature } from './EmailSignature'
import { emailTemplates } from './emailTemplates'

const tabs: [SettingsTab, ...SettingsTab[]] = [
  { path: 'templates', label: 'emailTemplates', Page: () => <EntriesPage list={emailTemplates} /> },
  { path: 'emailSign', label: 'emailSign', Page: EmailSignature },
]

export const EmailSettings = () => <SettingsTabs title="menu.email_settings" tabs={tabs} by="tab" />
