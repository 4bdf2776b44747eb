import { CallError } from 'live/CallError'
import { type Document, valueAt } from 'live/selector'
import { encode } from 'live/wire'
import { modules } from 'model/accounts/rights'
import { publications } from 'model/api'
import { fixedCards } from 'model/dashboards/cards'
import type { Publication } from 'model/platform/contract'
import { phoneKey } from 'model/platform/phones'
import type { Criterion } from 'model/record/criterion'
import { FieldsForFiltersTemplate } from 'model/record/filterFields'
import { columnsOf, type RecordKind, recordKinds } from 'model/record/recordKinds'
import { searchValues } from 'model/record/searchValues'
import { expect, test } from 'vitest'
import { ClientCompanies } from './companies/kinds'
import { Contacts } from './contacts/kinds'
import { Deals } from './deals/kinds'
import { demoTenant } from './demo/people'
import { Expenses, Incomes, Reports } from './finance/kinds'
import { type Kind, UserGroups } from './platform/kinds'
import { Products } from './products/kinds'
import { Projects } from './projects/kinds'
import { madeUp, openDemo } from './testing'

const { backend, callAs, sessionOf } = await openDemo()
const { store, live } = backend
const manager = sessionOf('manager')
// Money is seen with its project, so what hides that decides more than a field.
store.database.transaction(() => {
  const projects = store.table(Projects, demoTenant)
  for (const project of projects.find()) store.database.put(projects, { ...project, groupId: 'none' })
})

type Ask = [publication: string, ...args: unknown[]]
const fifty = [50, 50, 50, 50]
const profile: Ask = ['thisUserSubscribe', 'seller', 50, 50, 50]
const ever = { dateInterval: { start: new Date(0), end: new Date() } }
const cards = Object.values(fixedCards).map(({ feed }): Ask => [feed, ever])
const byStatus = (name: string, ...tabs: string[]) => tabs.map((status): Ask => [name, { ...ever, status }])
const onPage = { pageNum: 1, limit: 50 }
/** They name whoever has the number. */
const calls: Ask[] = [
  ['callHistory', { searchQuery: {}, ...onPage }],
  ['callbackHistory', { searchQuery: {}, ...onPage, today: false }],
]
const byObject = (object: string): Ask[] => [
  ['category_statistics', { ...ever, object }],
  ['source_statistics', { ...ever, object }],
]

test.each<[RecordKind, Kind<Document>, list: (search: object, sort: object) => Ask, ...others: Ask[]]>([
  [
    'contact',
    Contacts,
    (search, sort) => ['getContacts', 50, 0, sort, search],
    ...byObject('contact'),
    ...calls,
    ['callHistory', { searchQuery: { contact: 'demoContact1' }, ...onPage }],
    ['callHistoryByNumber', { kind: 'contact', id: 'demoContact1', ...onPage }],
    ['contactNamesOnly', 'a'],
    ['existContactName', 'a'],
    profile,
  ],
  [
    'company',
    ClientCompanies,
    (search, sort) => ['getCompanies', 50, 0, sort, search],
    ...byObject('company'),
    ...calls,
    ['callHistoryByNumber', { kind: 'company', id: 'demoCompany1', ...onPage }],
    ['companiesNamesOnly', 'a'],
    ['existCompanyName', 'a'],
    profile,
  ],
  [
    'deal',
    Deals,
    (search, sort) => ['getLeads', 50, 0, sort, search],
    ['searchMainDatas', { leadname: 'a' }, 'leads', ...fifty],
    ...calls,
    ['callHistoryByNumber', { kind: 'deal', id: 'demoDeal1', ...onPage }],
    ['leadNamesOnly', 'a'],
    ...byStatus('lead_statistics', 'all', 'successful'),
    ...byStatus('pipeline_statistics', 'all'),
    ['source_statistics', { ...ever, object: 'leads' }],
    ...['allCurrOpenLeads', 'leadsWithoutTask', 'dashboard_perspectiveSales', 'debt'].map((name): Ask => [name, ever]),
    ...cards,
    ['thisLead', 'demoDeal1'],
    profile,
  ],
  [
    'product',
    Products,
    (search, sort) => ['getProducts', 50, 0, sort, search],
    ['searchMainDatas', { countFrom: 1 }, 'product', ...fifty],
    ...byObject('product').slice(0, 1),
    ['product_statistics', { ...ever, status: 'all', type: 1, groupOption: 'by_manufacturer' }],
    ['product_statistics', { ...ever, status: 'all', store: 'demoStore1' }],
    ['productNamesOnly', 'a'],
    ['productNamesOnly', '2000140000017'],
    ['ModalTableProducts', {}, 50],
    ['offeredStock', ['demoProduct1', 'demoProduct2']],
  ],
  [
    'expense',
    Expenses,
    (search, sort) => ['all.expenses', search, 50, 0, sort],
    ['expenseCount', {}],
    ['expenseCount', { amount: 10 }],
    ...cards,
    ['expensesByName', 'a'],
    ...byStatus('expense_statistics', 'all'),
  ],
  [
    'income',
    Incomes,
    (search, sort) => ['all.incomes', search, 50, 0, sort],
    ['incomeCount', {}],
    ...byStatus('income_statistics', 'all'),
    ...cards,
  ],
  [
    'report',
    Reports,
    (search, sort) => ['all.reports', 50, 0, search, sort],
    ['reportBalance', 'demoReport1ofdemoUserseller'],
  ],
  ['project', Projects, (search, sort) => ['getProjects', 50, 0, sort, search], ['projectNamesOnly', 'a']],
])('whatever a %s holds that somebody may not see, he gets the same', (kind, { name }, list, ...others) => {
  const table = store.table<Document>({ name }, demoTenant)
  const records = table.find().slice(0, 30)
  store.database.transaction(() => {
    for (const { _id } of table.find().slice(30)) store.database.remove(table, _id)
  })
  const sorts = columnsOf(kind).flatMap(({ sortBy }) => (sortBy ? [{ [sortBy]: 1 }] : []))
  const asked = [
    ...everySearch(kind, records[3]!).map(search => list(search, {})),
    ...sorts.map(sort => list({}, sort)),
    ...others,
    ...everyPublication(records[0]!._id),
  ]
  const answers = () => asked.map(([name, ...args]) => `${name} ${encode(args)}: ${answerTo(name, args)}`)

  const hidden = hideFields(kind).filter(field => records.some(record => field in record))
  const before = answers()
  store.database.transaction(() => {
    for (const [index, record] of records.entries()) {
      const other = records[(index + 1) % records.length] as unknown as Record<string, unknown>
      store.database.put(table, { ...record, ...Object.fromEntries(hidden.map(field => [field, other[field]])) })
    }
  })
  expect(answers()).toEqual(before)
})

test('whoever may see no customers reads none of their numbers, also not in the id of an SMS', async () => {
  const customers = store.table(Contacts, demoTenant).find()
  const ids = customers.map(({ _id }) => _id)
  await callAs('demo', 'sendSmsBulk', { _id: 'toAll', text: 'Salam' }, { kind: 'contact', ids, removed: [], typed: [] })
  const newcomer = sessionOf('newcomer')
  const asked: Ask[] = [...ids.flatMap(everyPublication), ...calls, ['smsHistory', { searchQuery: {}, pageNum: 1 }]]
  const answers = asked.map(([name, ...args]) => answerTo(name, args, newcomer)).join()
  expect(answers).toContain('toAll')
  const numbers = new Set(customers.flatMap(({ phoneKeys = [] }) => phoneKeys))
  const read = answers.match(/\d[\d ()-]{6,}\d/g) ?? []
  expect(read.filter(number => numbers.has(phoneKey(number)))).toEqual([])
})

/** All that can be subscribed to, as far as its arguments can be made up of this text. */
const everyPublication = (text: string): Ask[] =>
  Object.entries<Publication>(publications).flatMap(([name, { args }]) => {
    const made = madeUp(args, text) as unknown[]
    return args.safeParse(made).success ? [[name, ...made] satisfies Ask] : []
  })

/** Pickers tell in any case whether a contact may still be taken. */
function answerTo(name: string, args: unknown[], session = manager): string {
  try {
    return encode(live.host.publish(session, name, args)).replace(/"connected":\w+/g, '')
  } catch (refusal) {
    if (refusal instanceof CallError) return String(refusal.error)
    throw refusal
  }
}

/** These decide who sees a record, and which one is the newest. */
const neededByAll = ['groupId', 'responsibleUser', 'followers', 'createdAt']

/** Takes all rights to fields from the manager's group, and gives back what the records call them. */
function hideFields(kind: RecordKind): string[] {
  const groups = store.table(UserGroups, demoTenant)
  const group = structuredClone(groups.get('managers')!)
  const { fields = {} } = group.access.find(({ type }) => type === modules[recordKinds[kind].module])!
  const hidden = Object.keys(fields).filter(field => !neededByAll.includes(field))
  for (const field of hidden) fields[field] = 0
  store.database.transaction(() => store.database.put(groups, group))
  return [...hidden, 'phoneKeys', 'birthdayString', 'customFields']
}

/** All that a kind of record can be searched by, with values that one of them has or that the form offers. */
function everySearch(kind: RecordKind, record: Document): object[] {
  const storedIn = (field: string) => [valueAt(record, field)].flat()[0]
  const asTyped = (value: unknown) => (value instanceof Date ? value : String(value))
  const day = new Date(Date.now() - 100 * 86_400_000)
  const typed = Object.entries<Criterion>(recordKinds[kind].criteria).flatMap(([key, { field, value }]) => {
    const stored = storedIn(field)
    return [stored, `${stored}`, [stored], true, 'true', 100, day, { $gte: day }, { start: 1, end: 500 }]
      .filter(each => searchValues[value].safeParse(each).success)
      .map(each => ({ [key]: each }))
  })
  const { filterType } = recordKinds[kind]
  const saved = (filterType ? FieldsForFiltersTemplate[filterType] : []).map(({ key }) => ({
    filterSearch: true,
    allConditions: [
      { field: key, condition: 'included', queryValue: asTyped(storedIn(key === 'endDate' ? 'date' : key)) },
    ],
  }))
  return [{}, ...typed, ...saved]
}
