/*
 * Puts merchants and expense categories on two tabs of one settings page; `path` in the address
 * says which is open.
 */
import { type SettingsTab, SettingsTabs } from 'client/record/settings/SettingsTabs'
import { EntryListPage } from './EntryListPage'

const tabs: SettingsTab[] = [
  { path: 'merchant', label: 'merchant.merchants', Page: () => <EntryListPage of="merchant" /> },
  { path: 'expenseCategory', label: 'expense_category', Page: () => <EntryListPage of="expenseCategory" /> },
]

export const ExpenseSettings = () => <SettingsTabs title="settings.expense_settings" tabs={tabs} />
