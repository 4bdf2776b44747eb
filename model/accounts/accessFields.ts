import { recordKinds } from 'model/record/recordKinds'
import type { GroupAccessEntry } from './groupAccess'
import { type ModuleName, modules } from './rights'

type Grants = Pick<GroupAccessEntry, 'actions' | 'fields'>

const granted = (keys: string) =>
  Object.fromEntries(
    keys
      .split(/\s+/)
      .filter(Boolean)
      .map(key => [key, 1 as const]),
  )
const records = (actions: string, fields = ''): Grants => ({ actions: granted(actions), fields: granted(fields) })
const page = (actions: string): Grants => ({ actions: granted(actions) })

/** What can be granted besides the kinds of record, which say it themselves. */
const others: Partial<Record<ModuleName, Grants>> = {
  offers: records('show add edit delete', 'lead currency startDate validDate branch store products total note groupId'),
  search: records('show'),
  statistics: records('show'),
  dashboard: page('showCompanyDashboard showUserDashboard'),
  journal: page('show'),
  users: page('list profile'),
  settings: page('show'),
  calls: { actions: { showAll: 0, showOwn: 1 }, fields: { recordingUrl: 1 } },
  stores: records('show add edit delete'),
  callbacks: records('show'),
}

const grants = new Map<string, Grants>([
  ...Object.entries(others),
  ...Object.values(recordKinds).map(({ module, rights }): [string, Grants] => [
    module,
    records(rights.actions, 'fields' in rights ? rights.fields : ''),
  ]),
])

/** People know the editor in this order; what is younger follows. */
const first: ModuleName[] = [
  'contacts',
  'companies',
  'deals',
  'products',
  'offers',
  'tasks',
  'search',
  'statistics',
  'dashboard',
  'journal',
  'users',
  'settings',
  'calls',
  'reports',
  'expenses',
  'incomes',
  'stores',
  'callbacks',
  'projects',
]

/** All that a user group can be granted, as a new group starts and as the group editor shows it. */
export const access_fields: readonly GroupAccessEntry[] = [...new Set([...first, ...grants.keys()])].map(
  (module, index) => ({ _id: index + 1, type: modules[module as ModuleName], ...grants.get(module)! }),
)
