import { EntriesPage } from 'client/record/entries/EntriesPage'
import { type SettingsTab, SettingsTabs } from 'client/record/settings/SettingsTabs'
import { smsTemplates } from './smsTemplates'

const tabs: [SettingsTab, ...SettingsTab[]] = [
  { path: 'templates', label: 'smsTemplates', Page: () => <EntriesPage list={smsTemplates} /> },
]

export const SmsSettings = () => <SettingsTabs title="menu.sms_settings" tabs={tabs} by="tab" />
