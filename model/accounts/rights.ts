import type { KindFacts } from 'model/record/kindFacts'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import type { GroupAccessEntry } from './groupAccess'

const kinds = Object.values<KindFacts>(recordKinds)

const others = {
  offers: 'offer',
  search: 'search',
  statistics: 'statistics',
  dashboard: 'dashboard',
  users: 'users',
  journal: 'journal',
  settings: 'settings',
  calls: 'call',
  stores: 'store',
  callbacks: 'callback',
}
export type ModuleName = keyof typeof others | (typeof recordKinds)[RecordKind]['module']

/** The modules, with what stored user groups call them. */
export const modules = {
  ...others,
  ...Object.fromEntries(kinds.map(({ module, rights }) => [module, rights.type ?? module])),
} as Record<ModuleName, string>

export type Action =
  | 'show'
  | 'add'
  | 'edit'
  | 'delete'
  | 'board'
  | 'list'
  | 'profile'
  | 'import'
  | 'export'
  | 'showAll'
  | 'showOwn'
  | 'showUserDashboard'
  | 'showCompanyDashboard'

/** What a person may do: everything as root, else what the user group grants. Undefined until it is known. */
export type Rights = { isRoot: boolean; access?: readonly GroupAccessEntry[] } | undefined

/** Undefined while nobody knows yet: show that something loads, neither the page nor a refusal. */
export type Answer = boolean | undefined

/** May this person do that with these records? What he may not see he neither changes nor deletes. */
export function can(rights: Rights, module: ModuleName, action: Action): Answer {
  const { actions = {} }: Partial<GroupAccessEntry> = entryOf(rights, module) ?? {}
  const isBlind = actions.show === 0 && (action === 'edit' || action === 'delete')
  return rights && (rights.isRoot || (actions[action] === 1 && !isBlind))
}

/** What the group's own tick for a field says, whatever else the field depends on. */
export function isTicked(rights: Rights, module: ModuleName, field: string): Answer {
  return rights && (rights.isRoot || entryOf(rights, module)?.fields?.[field] === 1)
}

/** May this person see that field? A custom field is named by `customFieldRight`. */
export function canSee(rights: Rights, module: ModuleName, field: string): Answer {
  return rights && (rights.isRoot || flagOf(rights, module, field) === 1)
}

/** Whoever may edit a record changes only the fields that they see. */
export function canEdit(rights: Rights, module: ModuleName, field: string): Answer {
  return can(rights, module, 'edit') && canSee(rights, module, field)
}

/** May this person see which deals a record of that module has? Without their status, nobody could tell them apart. */
export function canSeeDealsOf(rights: Rights, module: ModuleName): Answer {
  return can(rights, 'deals', 'show') && canSee(rights, 'deals', 'status') && canSee(rights, module, 'leads')
}

export const customFieldRight = (id: string) => `${id}_custom`

const entryOf = (rights: Rights, module: ModuleName) => {
  const name = modules[module]
  return rights?.access?.find(({ type }) => type === name)
}

/** 1 or 0, or undefined where the group's rights do not name the field. */
function flagOf(rights: Rights, module: ModuleName, field: string) {
  const entry = entryOf(rights, module)
  if (!entry || conditions[module]?.[field]?.(rights) === false) return 0
  return alwaysGranted[module].includes(field) ? 1 : entry.fields?.[field]
}

const payments = ['expense', 'paid', 'debt', 'hasPayment']

/** Fields besides the name that every group with rights sees; some of them on a condition below. */
const moreGranted: { [Name in ModuleName]?: string[] } = {
  deals: ['paymentLink', ...payments],
  projects: ['paymentLink', 'project_perc', 'startDate', ...payments],
  products: [
    'namei18n',
    'code',
    'images',
    'multiVariant',
    'variants',
    'variantBarcodes',
    'variantOptions',
    'buyPrice',
    'buyTaxType',
    'buyCurrency',
    'trackInventory',
    'allowMinusInventory',
  ],
  reports: ['createdAt'],
  expenses: ['createdAt'],
  incomes: ['createdAt'],
}

const alwaysGranted = Object.fromEntries(
  (Object.keys(modules) as ModuleName[]).map(module => {
    const { nameField = 'name' } = kinds.find(kind => kind.module === module) ?? {}
    return [module, [nameField, 'customFields', 'publicData', ...(moreGranted[module] ?? [])]]
  }),
) as Record<ModuleName, string[]>

type Condition = (rights: Rights) => Answer
const shows =
  (module: ModuleName): Condition =>
  rights =>
    can(rights, module, 'show')

/** May this person see what expenses or incomes add up to? Of a single one that tells the amount. */
export const canSeeSums = (rights: Rights, module: 'expenses' | 'incomes'): Answer =>
  can(rights, module, 'show') && !['amount', 'currency'].some(field => isHidden(rights, module, field))

const ofDeals = (module: 'deals' | 'projects'): Record<string, Condition> => ({
  contacts: shows('contacts'),
  contactPhone: rights => !isHidden(rights, module, 'contacts') && !isHidden(rights, 'contacts', 'phones'),
  company: shows('companies'),
  companyPhone: rights => !isHidden(rights, module, 'company') && !isHidden(rights, 'companies', 'phones'),
  tasks: shows('tasks'),
  offers: shows('offers'),
  expense: rights => canSeeSums(rights, 'expenses'),
  paid: rights => canSeeSums(rights, 'incomes'),
  // Budget and payments can be told from it.
  debt: rights => canSeeSums(rights, 'incomes') && canSee(rights, module, 'budget'),
  hasPayment: shows('incomes'),
})
const ofMoney = (module: 'expenses' | 'incomes'): Record<string, Condition> => ({
  report: shows('reports'),
  // Money is found by a deal through the project that was made from it.
  lead: rights => can(rights, 'deals', 'show') && canSee(rights, module, 'project'),
  project: shows('projects'),
})
const ofStock: Condition = rights => canSee(rights, 'products', 'stores')

/** Fields that tell of other records go with the right to see those. */
const conditions: { [Name in ModuleName]?: Record<string, Condition> } = {
  contacts: { company: shows('companies') },
  companies: { contacts: shows('contacts') },
  deals: ofDeals('deals'),
  projects: ofDeals('projects'),
  products: { trackInventory: ofStock, allowMinusInventory: ofStock },
  expenses: ofMoney('expenses'),
  incomes: ofMoney('incomes'),
  reports: {
    expense: rights => can(rights, 'expenses', 'show') && canSee(rights, 'expenses', 'report'),
    income: rights => can(rights, 'incomes', 'show') && canSee(rights, 'incomes', 'report'),
  },
}

// Leaving out what the rights forbid

/** Keys of records whose right has another name. */
const rightNames: Record<string, string> = {
  birthdayString: 'birthday',
  phoneKeys: 'phones',
  advances: 'advance',
  userId: 'author',
  formerEndDay: 'endDay',
}

/** A project should end on its `endDate`; with deals the same right is to their `date`. */
const rightOf = (module: ModuleName, key: string) =>
  module === 'projects' && (key === 'endDate' || key === 'formerDays') ? 'date' : (rightNames[key] ?? key)

/**
 * A record without the fields that the group is refused; a field that the rights do not name stays. Work out names and
 * totals for a list afterwards, so that nothing hidden goes into them.
 */
export function visiblePart<Doc extends object>(rights: Rights, module: ModuleName, document: Doc): Doc {
  if (rights?.isRoot) return document
  const fields = Object.entries(document)
    .filter(([key]) => key === '_id' || !isHidden(rights, module, key))
    .map(([key, value]) => [key, visibleInside(rights, module, key, value)])
  return Object.fromEntries(fields) as Doc
}

function visibleInside(rights: Rights, module: ModuleName, key: string, value: unknown) {
  if (key === 'customFields') return visibleValues(rights, module, value as Parameters<typeof visibleValues>[2])
  // Each variant of a product has prices and stock of its own.
  if (key === 'variants') return (value as object[] | undefined)?.map(variant => visiblePart(rights, module, variant))
  // The stock of each store adds up to all of it.
  if (key === 'stores' && isHidden(rights, module, 'count'))
    return (value as { count: number }[] | undefined)?.map(({ count: _, ...row }) => row)
  return value
}

/** Whether the group is refused this field of a record; one that the rights do not name is not. */
export const isHidden = (rights: Rights, module: ModuleName, key: string) =>
  !rights?.isRoot && flagOf(rights, module, rightOf(module, key)) === 0

/** Values of custom fields come as one list for each kind of input, or none. */
const visibleValues = (
  rights: Rights,
  module: ModuleName,
  values: Record<string, { _id: string }[] | undefined> = {},
) =>
  Object.fromEntries(
    Object.entries(values).map(([kind, list = []]) => [kind, visibleCustomFields(rights, module, list)]),
  )

/** The custom fields, or their values, that the person may see. */
export const visibleCustomFields = <Field extends { _id: string }>(
  rights: Rights,
  module: ModuleName,
  fields: Field[],
) => fields.filter(({ _id }) => canSee(rights, module, customFieldRight(_id)))

/**
 * What of an edit may be saved. `publicData` follows from the group and goes only with it, else a person who may not see
 * the group would close an open record.
 */
export function editablePart<Changes extends object>(
  rights: Rights,
  module: ModuleName,
  changes: Changes,
): Partial<Changes> {
  const allowed = (key: string) => key in changes && canEdit(rights, module, rightOf(module, key))
  const fields = Object.entries(changes)
    .filter(([key]) => allowed(key === 'publicData' ? 'groupId' : key))
    .map(([key, value]) => [key, editableInside(rights, module, key, value)])
  return Object.fromEntries(fields) as Partial<Changes>
}

function editableInside(rights: Rights, module: ModuleName, key: string, value: unknown) {
  if (key !== 'variants') return visibleInside(rights, module, key, value)
  return (value as { _id: string; options?: object }[] | undefined)?.map(({ _id, options, ...changes }) => ({
    _id,
    ...(options && { options }),
    ...editablePart(rights, module, changes),
  }))
}

/** Columns whose right has another name. The completion date hides the expected one, and has a column that always stays. */
const columnRights: Record<string, string> = {
  createdAtDate: 'createdAt',
  birthdayDate: 'birthday',
  leadDate: 'endDay',
  endDay: '',
}

/** The columns of a list table, or the fields offered for export and import, without those that the group is refused. */
export function visibleColumns<Column extends { field?: string }>(
  rights: Rights,
  module: ModuleName,
  columns: Column[],
): Column[] {
  if (rights?.isRoot) return columns
  const flags = entryOf(rights, module)?.fields
  if (!flags) return []
  return columns.filter(
    ({ field = '' }) => !isHidden(rights, module, columnRights[field] ?? field) && flags[customFieldRight(field)] !== 0,
  )
}

// Statistics

const stages: Condition = rights =>
  can(rights, 'deals', 'show') && ['line', 'pipe', 'status'].every(field => canSee(rights, 'deals', field))
const anyone: Condition = () => true
const showsField = (rights: Rights, module: ModuleName, field: string) =>
  can(rights, module, 'show') && canSee(rights, module, field)

/** The right to the records that each page of statistics counts. */
const statisticsConditions = {
  lead: stages,
  pipeline: stages,
  task: shows('tasks'),
  email: anyone,
  sms: anyone,
  call: anyone,
  users: rights => can(rights, 'dashboard', 'showCompanyDashboard'),
  source: rights =>
    showsField(rights, 'contacts', 'contactSource') ||
    showsField(rights, 'companies', 'contactSource') ||
    showsField(rights, 'deals', 'contactSource'),
  category: rights =>
    showsField(rights, 'contacts', 'contactCategory') ||
    showsField(rights, 'companies', 'contactCategory') ||
    showsField(rights, 'products', 'category'),
  expense: shows('expenses'),
  income: shows('incomes'),
  'inc/exp': rights => can(rights, 'incomes', 'show') || can(rights, 'expenses', 'show'),
  product: shows('products'),
} satisfies Record<string, Condition>
export type StatisticsType = keyof typeof statisticsConditions

export const canSeeStatistics = (rights: Rights, type: StatisticsType): Answer =>
  can(rights, 'statistics', 'show') && statisticsConditions[type](rights)

/** The same figures stand on the dashboards. */
export const canSeeFigures = (rights: Rights, type: StatisticsType): Answer =>
  statisticsConditions[type](rights) &&
  (can(rights, 'statistics', 'show') ||
    can(rights, 'dashboard', 'showCompanyDashboard') ||
    can(rights, 'dashboard', 'showUserDashboard'))
