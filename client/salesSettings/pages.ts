/*
 * Maps the names of the settings pages to loaders that import a page's module when it is asked
 * for, so its code need not come with the first load.
 */
import { type Pages, page } from 'client/platform/pages'
import { createElement } from 'react'
import type { EntryListName } from './entryLists'

/** A list that has an address of its own. */
const listOf = (of: EntryListName) =>
  page(async () => {
    // One component serves several lists, so the loader wraps it with its list name and returns it
    // under 'EntryList', the export name given to page().
    const { EntryListPage } = await import('./EntryListPage')
    return { EntryList: () => createElement(EntryListPage, { of }) }
  }, 'EntryList')

/**
 * satisfies checks the map against Pages but keeps the exact keys in its type.
 */
export const salesSettingsPages = {
  contactSources: listOf('source'),
  expenseSettings: page(() => import('./ExpenseSettings'), 'ExpenseSettings'),
  fields: page(() => import('./fields/FieldsPage'), 'FieldsPage'),
  lead_fail_reason: listOf('failReason'),
  pipeline: page(() => import('./pipelines/pages'), 'DealPipelines'),
  salesSettings: page(() => import('./SalesSettings'), 'SalesSettings'),
  sizeTypes: listOf('sizeType'),
  storeTypes: listOf('storeType'),
  tag: listOf('tag'),
  taxTypes: listOf('tax'),
  userGroups: page(() => import('./groups/GroupList'), 'GroupList'),
  usercategories: page(() => import('./Categories'), 'Categories'),
  users_group_add: page(() => import('./groups/GroupPage'), 'NewGroup'),
  users_group_edit: page(() => import('./groups/GroupPage'), 'GroupPage'),
} satisfies Pages
