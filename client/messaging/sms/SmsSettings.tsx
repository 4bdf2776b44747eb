/*
 * Puts the SMS account and the SMS templates under one page as tabs. The user's rights are checked
 * first and decide which tabs there are.
 */
import { currentUser } from 'client/platform/account'
import { t } from 'client/platform/texts'
import { EntriesPage } from 'client/record/entries/EntriesPage'
import { type SettingsTab, SettingsTabs } from 'client/record/settings/SettingsTabs'
import { Notice } from 'client/ui/Notice'
import { observer } from 'mobx-react-lite'
import { smsActive } from 'model/accounts/userHelpers'
import { SmsAccount } from './SmsAccount'
import { smsTemplates } from './smsTemplates'

const account: SettingsTab = { path: 'settings', label: 'menu.sms_settings', Page: SmsAccount }
const templates: SettingsTab = {
  path: 'templates',
  label: 'smsTemplates',
  // The general page for entries draws this tab; what is particular to templates comes from
  // `smsTemplates`.
  Page: () => <EntriesPage list={smsTemplates} />,
}

/** The account belongs to root, the texts to everybody who may open the settings. */
export const SmsSettings = observer(function SmsSettings() {
  const user = currentUser()!
  // Comes before the choice of tabs, so even root sees the refusal when `smsActive` says no.
  if (!smsActive(user)) return <Notice title={t('icaze_yoxdur')} />
  const tabs = user.profile.isRoot ? [account, templates] : [templates]
  return <SettingsTabs title="menu.sms_settings" tabs={tabs} by="tab" />
})
