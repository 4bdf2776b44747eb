import { CallError } from 'live/CallError'
import { changedAt, type Document, valueAt } from 'live/selector'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import {
  Branches,
  ClientCompanies,
  ContactCategories,
  ContactSources,
  Contacts,
  Countries,
  Currencies,
  Deals,
  ExpenseCategories,
  Expenses,
  FailReasons,
  Filters,
  IncomeCategories,
  Incomes,
  type Kind,
  Manufacturers,
  Merchants,
  Notes,
  Offers,
  OwnCompanyCategories,
  OwnContactCategories,
  Pipelines,
  PlanningPipelines,
  ProductCategories,
  ProductOptions,
  Products,
  Projects,
  Reports,
  SizeTypes,
  Stores,
  StoreTypes,
  Suppliers,
  Tags,
  Tasks,
  Taxes,
  UserGroups,
  Users,
} from './kinds'
import type { Me } from './me'

/** The kinds that a field names: a category may be one of the service's or one of the company's own. */
type Named = readonly Kind<Document>[]
type Links = Record<string, Named>

const people: Links = { responsibleUser: [Users], groupId: [UserGroups] }
const followed: Links = { ...people, followers: [Users], author: [Users], tagIds: [Tags] }

const ofCustomer: Links = { ...followed, contactSource: [ContactSources] }
const ofDeal: Links = {
  ...followed,
  contacts: [Contacts],
  company: [ClientCompanies],
  currency: [Currencies],
  fail_reason: [FailReasons],
}
const ofOwned: Links = {
  contact_id: [Contacts],
  company_id: [ClientCompanies],
  lead_id: [Deals],
  project_id: [Projects],
  tagIds: [Tags],
}
const ofPrice: Links = { tax_type: [Taxes], buyTaxType: [Taxes] }
const ofMoney: Links = {
  ...people,
  author: [Users],
  tags: [Tags],
  currency: [Currencies],
  project: [Projects],
  report: [Reports],
}

/**
 * Which fields of which records name others. Deleting, replacing, "is it in use" and the check of what forms send all
 * read it. A path may lead through lists.
 */
const links: [Kind<Document>, Links][] = [
  [Branches, { ...people, 'settings.stores': [Stores] }],
  [
    ClientCompanies,
    { ...ofCustomer, contactCategory: [ContactCategories, OwnCompanyCategories], contacts: [Contacts] },
  ],
  [Contacts, { ...ofCustomer, contactCategory: [ContactCategories, OwnContactCategories], company: [ClientCompanies] }],
  [Deals, { ...ofDeal, contactSource: [ContactSources], pipe: [Pipelines], project_id: [Projects] }],
  [Expenses, { ...ofMoney, category: [ExpenseCategories], merchant: [Merchants], product: [Products] }],
  [Filters, people],
  [Incomes, { ...ofMoney, category: [IncomeCategories], company: [ClientCompanies], contact: [Contacts] }],
  [Notes, ofOwned],
  [Offers, { ...people, lead: [Deals], currency: [Currencies], 'products.tax_type': [Taxes] }],
  [
    Products,
    {
      ...ofPrice,
      'variants.tax_type': [Taxes],
      'variants.buyTaxType': [Taxes],
      'variants.options._id': [ProductOptions],
      'stores.store': [Stores],
      'variants.stores.store': [Stores],
      groupId: [UserGroups],
      tagIds: [Tags],
      userId: [Users],
      category: [ProductCategories],
      manufacturer: [Manufacturers],
      typeOfSize: [SizeTypes],
      supplier: [Suppliers],
      country: [Countries],
      currency: [Currencies],
      buyCurrency: [Currencies],
    },
  ],
  [Projects, { ...ofDeal, pipe: [PlanningPipelines] }],
  [Reports, { ...people, author: [Users], tags: [Tags], 'advances.currency': [Currencies] }],
  [Stores, { ...people, 'settings.type': [StoreTypes] }],
  [Suppliers, people],
  [Tasks, { ...ofOwned, ...people, author: [Users] }],
  [Users, { 'profile.groupId': [UserGroups] }],
]

/** Each place where a record may name one of this kind. */
const placesOf = (named: Kind<Document>) =>
  links.flatMap(([kind, fields]) =>
    Object.entries(fields).flatMap(([path, kinds]) => (kinds.includes(named) ? [{ kind, path }] : [])),
  )

/** The company's records that name an id at this path, whoever may see them. */
function naming(me: Me, kind: Kind<Document>, path: string, id: string): Document[] {
  const { tenantPath } = kind
  const found = me.table(kind).lookUp(path, id)
  return tenantPath ? found.filter(document => valueAt(document, tenantPath) === me.tenantId) : found
}

/** How many records name it, those that the person does not see included. */
export function countUses(me: Me, named: Kind<Document>, id: string): number {
  const users = placesOf(named).flatMap(({ kind, path }) => naming(me, kind, path, id))
  return new Set(users.map(({ _id }) => _id)).size
}

/** What puts another one in its place wherever it is named, or none: each changes one record, as that is by then. */
export const replacements = (me: Me, named: Kind<Document>, id: string, by?: string): (() => void)[] =>
  placesOf(named).flatMap(({ kind, path }) => {
    const table = me.table(kind)
    const change = replacing([id], by)
    return naming(me, kind, path, id).map(({ _id }) => () => {
      const record = table.get(_id)
      if (record) me.backend.store.database.put(table, changedAt(record, path, change))
    })
  })

export function replaceEverywhere(me: Me, named: Kind<Document>, id: string, by: string) {
  for (const { kind, path } of placesOf(named)) replace(me, kind, path, id, by)
}

/** Leaves nothing that names them. */
export function takeOutEverywhere(me: Me, named: Kind<Document>, ids: string | readonly string[]) {
  for (const { kind, path } of placesOf(named)) replace(me, kind, path, ids)
}

/** In all records that name one of these ids at this path another one takes its place, or none. */
export function replace(me: Me, kind: Kind<Document>, path: string, ids: string | readonly string[], by?: string) {
  const table = me.table(kind)
  const change = replacing([ids].flat(), by)
  // Each is changed once, however many it names.
  for (const document of new Set([ids].flat().flatMap(id => naming(me, kind, path, id))))
    me.backend.store.database.put(table, changedAt(document, path, change))
}

function replacing(ids: readonly string[], by?: string) {
  const replaced = new Set<unknown>(ids)
  return (value: unknown) => {
    if (Array.isArray(value)) return [...new Set(value.flatMap(each => (replaced.has(each) ? (by ?? []) : each)))]
    return replaced.has(value) ? by : value
  }
}

/** What selects call no choice. */
const none = new Set<unknown>(['', 'none'])

/**
 * Refuses a record, or changes to one, that names what is gone meanwhile or what the person does not see, and says in
 * which field. What stands in the record already may stay.
 */
export function checkLinks(me: Me, kind: Kind<Document>, fields: object, before?: Document) {
  for (const [path, kinds] of Object.entries(links.find(([linking]) => linking === kind)?.[1] ?? {})) {
    const known = new Set([valueAt(before, path)].flat())
    const named = [valueAt(fields, path) ?? []].flat() as string[]
    const isThere = (id: string) => none.has(id) || known.has(id) || kinds.some(each => me.get(each, id))
    if (!named.every(isThere)) throw new CallError(TolvanErrorReasons.noObjectFound, path)
  }
}
