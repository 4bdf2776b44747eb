import type { ModuleName } from 'model/accounts/rights'
import type { CustomFieldKind } from './customFields'
import type { TableKey } from './listTables'

interface KindFacts {
  /** Whose rights apply. */
  module: ModuleName
  /** Where its name stands. */
  nameField: string
  /** A record's page is this and its id. */
  path: string
  listPath: string
  addPath: string
  /** The user's settings of its list. */
  table: TableKey
  customFields: CustomFieldKind
  /** Under which notes and tasks name the record that they belong to. */
  ownerField?: string
  /** What saved filters and the search panel call it. */
  filterType: 'contact' | 'company' | 'lead' | 'project' | 'product' | 'task'
}

/** What both sides know of each kind of record, so that nobody asks "is this a contact?". */
export const recordKinds = {
  contact: {
    module: 'contacts',
    nameField: 'contactname',
    path: '/contact/',
    listPath: '/contacts',
    addPath: '/contactadd',
    table: 'contacts',
    customFields: 'contact',
    ownerField: 'contact_id',
    filterType: 'contact',
  },
  company: {
    module: 'companies',
    nameField: 'companyname',
    path: '/company/',
    listPath: '/companies',
    addPath: '/companyadd',
    table: 'companies',
    customFields: 'companies',
    ownerField: 'company_id',
    filterType: 'company',
  },
  deal: {
    module: 'deals',
    nameField: 'leadname',
    path: '/lead/',
    listPath: '/leads',
    addPath: '/leadadd',
    table: 'leads',
    customFields: 'leads',
    ownerField: 'lead_id',
    filterType: 'lead',
  },
  project: {
    module: 'projects',
    nameField: 'projectname',
    path: '/project/',
    listPath: '/projects',
    addPath: '/projectadd',
    table: 'projects',
    customFields: 'projects',
    ownerField: 'project_id',
    filterType: 'project',
  },
  product: {
    module: 'products',
    nameField: 'name',
    path: '/product/',
    listPath: '/products',
    addPath: '/productadd',
    table: 'product',
    customFields: 'product',
    filterType: 'product',
  },
  task: {
    module: 'tasks',
    nameField: 'mission',
    path: '/task',
    listPath: '/task',
    addPath: '/task',
    table: 'task',
    customFields: 'tasks',
    filterType: 'task',
  },
} as const satisfies Record<string, KindFacts>

export type RecordKind = keyof typeof recordKinds

/** What people call a record; empty where they may not see it. */
export const nameOf = (kind: RecordKind, record: object): string =>
  String((record as Record<string, unknown>)[recordKinds[kind].nameField] ?? '')

/** Those that notes and tasks can belong to. */
export type OwnerKind = 'contact' | 'company' | 'deal' | 'project'

/** Those who buy. */
export type CustomerKind = 'contact' | 'company'
