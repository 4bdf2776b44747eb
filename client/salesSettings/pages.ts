import { lazy } from 'client/platform/lazy'
import { type Pages, page } from 'client/platform/pages'
import { createElement } from 'react'
import type { EntryListName } from './entryLists'

/** A list that has an address of its own. */
const listOf = (of: EntryListName) =>
  lazy(async () => {
    const { EntryListPage } = await import('./EntryListPage')
    return { default: () => createElement(EntryListPage, { of }) }
  })

export const salesSettingsPages = {
  contactSources: listOf('source'),
  expenseSettings: page(() => import('./ExpenseSettings'), 'ExpenseSettings'),
  lead_fail_reason: listOf('failReason'),
  salesSettings: page(() => import('./SalesSettings'), 'SalesSettings'),
  sizeTypes: listOf('sizeType'),
  storeTypes: listOf('storeType'),
  tag: listOf('tag'),
  taxTypes: listOf('tax'),
  usercategories: page(() => import('./Categories'), 'Categories'),
} satisfies Pages
