import { EntryListPage } from './EntryListPage'
import { type SettingsTab, SettingsTabs } from './SettingsTabs'

const tabs: [SettingsTab, ...SettingsTab[]] = [
  { path: 'merchant', label: 'merchant.merchants', Page: () => <EntryListPage of="merchant" /> },
  { path: 'expenseCategory', label: 'expense_category', Page: () => <EntryListPage of="expenseCategory" /> },
]

export const ExpenseSettings = () => <SettingsTabs title="settings.expense_settings" tabs={tabs} />
