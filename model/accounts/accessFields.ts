import type { GroupAccessEntry } from './groupAccess'
import { modules } from './rights'

const granted = (keys: string) => Object.fromEntries(keys.split(/\s+/).map(key => [key, 1 as const]))

const record = (_id: number, type: string, actions: string, fields?: string): GroupAccessEntry => ({
  _id,
  type,
  actions: granted(actions),
  fields: fields ? granted(fields) : {},
})

const page = (_id: number, type: string, actions: string): GroupAccessEntry => ({
  _id,
  type,
  actions: granted(actions),
})

const ofDeals = `contacts company voen budget currency pipe line date tagIds responsibleUser groupId lineDates
      createdAt status author followers`

/** All that a user group can be granted, as a new group starts and as the group editor shows it. */
export const access_fields: readonly GroupAccessEntry[] = [
  record(
    1,
    'contact',
    'show add edit delete export import',
    `responsibleUser phones emails social contactCategory contactSource web_site tagIds gender birthday
      post groupId company leads followers createdAt author`,
  ),
  record(
    2,
    'companies',
    'show add edit delete export import',
    `voen responsibleUser phones emails social contactCategory contactSource web_site tagIds contacts
      groupId leads followers createdAt author company`,
  ),
  record(
    3,
    'leads',
    'show board add edit delete export',
    `${ofDeals} lead_perc fail_reason fail_desc endDay contactSource`,
  ),
  record(
    4,
    'product',
    'show add edit delete export',
    `description category type barcode tagIds currency price sale_price gallery createdAt groupId author
      count tax_type stores lowSalePrice country manufacturer supplier typeOfSize`,
  ),
  record(
    5,
    'offer',
    'show add edit delete',
    'lead currency startDate validDate branch store products total note groupId',
  ),
  record(6, 'task', 'show add edit delete'),
  record(7, 'search', 'show'),
  record(8, 'statistics', 'show'),
  page(9, 'dashboard', 'showCompanyDashboard showUserDashboard'),
  page(10, 'journal', 'show'),
  page(11, 'users', 'list profile'),
  page(12, 'settings', 'show'),
  { _id: 13, type: 'call', actions: { showAll: 0, showOwn: 1 }, fields: { recordingUrl: 1 } },
  record(
    14,
    'report',
    'show add edit delete',
    'number expense income startDate endDate advance responsibleUser description tags groupId',
  ),
  record(
    15,
    'expense',
    'show add edit delete',
    `report merchant category currency amount date image project responsibleUser description tags groupId`,
  ),
  record(
    16,
    'income',
    'show add edit delete',
    'report category currency amount date image project responsibleUser description tags groupId',
  ),
  record(17, 'store', 'show add edit delete'),
  record(18, 'callback', 'show'),
  record(19, 'projects', 'show board add edit delete export', `${ofDeals} fail_reason fail_desc endDay`),
]

/** The entries as a group stores them: there the users stand before the journal. */
export const inStoredOrder = (entries: readonly GroupAccessEntry[]): GroupAccessEntry[] =>
  Object.values(modules).flatMap(type => entries.find(entry => entry.type === type) ?? [])
