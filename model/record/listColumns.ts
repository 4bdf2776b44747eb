/*
 * Gathers the column rows that each kind of record declares under the settings key of its list, so
 * that a column can be looked up by table and key.
 */
import type { TableSettingsKey } from 'model/accounts/users'
import { companyColumns } from 'model/companies/kind'
import { contactColumns } from 'model/contacts/kind'
import { dealColumns } from 'model/deals/kind'
import { expenseColumns, incomeColumns, reportColumns } from 'model/finance/kinds'
import { productColumns } from 'model/products/kind'
import { projectColumns } from 'model/projects/kind'
import { taskColumns } from 'model/tasks/kind'
import type { ColumnRow } from './columnRows'

/**
 * The type asks for a row list under every settings key, so a new key does not compile until its
 * columns stand here. These are the kinds' own arrays, not copies.
 */
export const listColumns: Record<TableSettingsKey, ColumnRow[]> = {
  companyTable: companyColumns,
  contactsTable: contactColumns,
  expenseTable: expenseColumns,
  incomeTable: incomeColumns,
  leadsTable: dealColumns,
  productTable: productColumns,
  projectsTable: projectColumns,
  reportTable: reportColumns,
  taskTable: taskColumns,
}

/** What a list says of a column by its key. A custom field has none: its definition names it. */
export const columnOf = (table: TableSettingsKey, key: string): ColumnRow | undefined =>
  listColumns[table].find(({ field }) => field === key)
