/*
 * Gives the lists of categories a tab each on one settings page. `SettingsTabs` finds the tab in
 * the address by `path` and draws its `Page`, which passes the name of the list on to
 * `EntryListPage`.
 */
import { type SettingsTab, SettingsTabs } from 'client/record/settings/SettingsTabs'
import { EntryListPage } from './EntryListPage'

/**
 * Kept outside the component: a `Page` made anew at each draw would be another component to React,
 * and the open page would lose its state.
 */
const tabs: SettingsTab[] = [
  {
    path: 'contacts',
    id: 'contactSet',
    label: 'settings.contacts',
    Page: () => <EntryListPage of="contactCategory" />,
  },
  {
    path: 'companies',
    id: 'companiesSet',
    label: 'settings.companies',
    Page: () => <EntryListPage of="companyCategory" />,
  },
  {
    path: 'products',
    id: 'productsSet',
    label: 'settings.products',
    Page: () => <EntryListPage of="productCategory" />,
  },
  { path: 'expenses', id: 'expensesSet', label: 'menu.expenses', Page: () => <EntryListPage of="expenseCategory" /> },
  { path: 'incomes', id: 'incomesSet', label: 'menu.incomes', Page: () => <EntryListPage of="incomeCategory" /> },
]

export const Categories = () => <SettingsTabs title="menu.kateqoriyalar" tabs={tabs} />
