import { Notes } from 'backend/activity/kinds'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Deals, Offers } from 'backend/deals/kinds'
import { ExpenseCategories, Expenses, IncomeCategories, Incomes, Merchants, Reports } from 'backend/finance/kinds'
import { WebForms } from 'backend/integrations/kinds'
import { Branches, LegalEntities, Stores, Suppliers } from 'backend/organisation/kinds'
import { SalesGoals } from 'backend/people/kinds'
import { Products } from 'backend/products/kinds'
import { Projects } from 'backend/projects/kinds'
import {
  ContactSources,
  FailReasons,
  Filters,
  Manufacturers,
  OwnCompanyCategories,
  OwnContactCategories,
  ProductCategories,
  ProductOptions,
  SizeTypes,
  StoreTypes,
  Tags,
  Taxes,
} from 'backend/record/kinds'
import { Pipelines, PlanningPipelines } from 'backend/staged/kinds'
import { Tasks } from 'backend/tasks/kinds'
import { CallError } from 'live/CallError'
import { changedAt, type Document, valueAt } from 'live/selector'
import { builtInSources } from 'model/platform/codes'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import {
  allKinds,
  ContactCategories,
  Countries,
  Currencies,
  CustomerTypes,
  Industries,
  type Kind,
  LegalTypes,
  type Links,
  TaxTypes,
  Tenants,
  UserGroups,
  Users,
} from './kinds'
import type { Me } from './me'

/** What records with a user group name, as far as they have such fields. */
const common: Links = {
  responsibleUser: [Users],
  groupId: [UserGroups],
  followers: [Users],
  author: [Users],
  tagIds: [Tags],
}

const ofCustomer: Links = { contactSource: [ContactSources] }
const ofDeal: Links = {
  ...ofCustomer,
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
}
const ofPrice: Links = { tax_type: [Taxes], buyTaxType: [Taxes] }
const ofMoney: Links = { tags: [Tags], currency: [Currencies], project: [Projects], report: [Reports] }

/** Many kinds name each other, so it is said here, where all of them are there. Others have `links` of their own. */
const links = new Map<Kind<Document>, Links>([
  [Branches, { 'settings.stores': [Stores], 'settings.legalEntity': [LegalEntities] }],
  [
    ClientCompanies,
    { ...ofCustomer, contactCategory: [ContactCategories, OwnCompanyCategories], contacts: [Contacts] },
  ],
  [Contacts, { ...ofCustomer, contactCategory: [ContactCategories, OwnContactCategories], company: [ClientCompanies] }],
  [Deals, { ...ofDeal, pipe: [Pipelines], project_id: [Projects] }],
  [Expenses, { ...ofMoney, category: [ExpenseCategories], merchant: [Merchants], product: [Products] }],
  [Incomes, { ...ofMoney, category: [IncomeCategories], company: [ClientCompanies], contact: [Contacts] }],
  [LegalEntities, { legalType: [LegalTypes], taxType: [TaxTypes], branch: [Branches] }],
  [Notes, ofOwned],
  [Offers, { lead: [Deals], currency: [Currencies], 'products.tax_type': [Taxes], 'products.branch': [Branches] }],
  [
    Products,
    {
      ...ofPrice,
      'variants.tax_type': [Taxes],
      'variants.buyTaxType': [Taxes],
      'variants.options._id': [ProductOptions],
      'stores.store': [Stores],
      'variants.stores.store': [Stores],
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
  [Reports, { tags: [Tags], 'advances.currency': [Currencies] }],
  [SalesGoals, { assigned: [Users], currency: [Currencies] }],
  [Stores, { 'settings.type': [StoreTypes] }],
  [Suppliers, { 'legalRequisite.type': [CustomerTypes] }],
  [Tasks, ofOwned],
  [
    Tenants,
    {
      currency: [Currencies],
      'profile.type': [Industries],
      'callbackSettings.assigned.userId': [Users],
      'sipSettings.identities.userId': [Users],
      'wazzupSettings.channels.users': [Users],
      'closedWhatsapp.users': [Users],
    },
  ],
  [
    Users,
    {
      'profile.groupId': [UserGroups],
      following: [Users],
      'googleapis.peopleAPI.defaultFields.responsibleUser': [Users],
      'googleapis.peopleAPI.defaultFields.groupId': [UserGroups],
    },
  ],
  [
    WebForms,
    {
      respon: [Users],
      notifyUser: [Users],
      pipe: [Pipelines],
      source: [ContactSources],
      currency: [Currencies],
      contactCategory: [ContactCategories, OwnContactCategories],
      companyCategory: [ContactCategories, OwnCompanyCategories],
    },
  ],
])

/** Where lists have entries that say nothing without whom they name: these go whole. */
const wholeEntries = new Set(['callbackSettings.assigned.userId', 'stores.store', 'variants.stores.store'])

/**
 * Which fields of a record name others. Deleting, replacing, "is it in use" and the check of what forms send all read
 * it.
 */
export const linksOf = (kind: Kind<Document>): Links => ({
  ...(kind.guarded !== undefined && common),
  ...links.get(kind),
  ...kind.links,
})

/** Each place where a record may name one of this kind. */
const placesOf = (named: Kind<Document>) =>
  allKinds.flatMap(kind =>
    Object.entries(linksOf(kind)).flatMap(([path, kinds]) => (kinds.includes(named) ? [{ kind, path }] : [])),
  )

/** What saved filters look for. They follow it to what takes its place; where nothing does, they are not valid any more. */
const soughtPlaces = ['allConditions.queryValue', 'anyConditions.queryValue'].map(path => ({
  kind: Filters as unknown as Kind<Document>,
  path,
}))

const placesToChange = (named: Kind<Document>, by?: string) =>
  by === undefined ? placesOf(named) : [...placesOf(named), ...soughtPlaces]

/** A closed deal goes on naming what has sold, also when that is gone. */
const ofOpenDeals = new Set(['products.branch'])
export const isOfOpenDeal = (me: Me, { lead = '' }: Document & { lead?: string }) =>
  me.table(Deals).get(lead)?.status === null

/** The company's records that name an id at this path, whoever may see them. */
function naming(me: Me, kind: Kind<Document>, path: string, id: string): Document[] {
  const { tenantPath } = kind
  const found = me.table(kind).lookUp(path, id)
  if (ofOpenDeals.has(path)) return found.filter(offer => isOfOpenDeal(me, offer))
  return tenantPath ? found.filter(document => valueAt(document, tenantPath) === me.tenantId) : found
}

/** How many records name it, those that the person does not see included; `by`: of this kind alone. */
export function countUses(me: Me, named: Kind<Document>, id: string, by?: Kind<Document>): number {
  const places = placesOf(named).filter(({ kind }) => !by || kind === by)
  const users = places.flatMap(({ kind, path }) => naming(me, kind, path, id))
  return new Set(users.map(({ _id }) => _id)).size
}

/** What puts another one in its place wherever it is named, or none: each changes one record, as that is by then. */
export const replacements = (
  me: Me,
  named: Kind<Document>,
  id: string,
  by?: string,
  isMeant = (_path: string) => true,
): (() => void)[] =>
  placesToChange(named, by).flatMap(({ kind, path }) => {
    if (!isMeant(path)) return []
    const table = me.table(kind)
    const change = replacing(path, [id], by)
    return naming(me, kind, path, id).map(({ _id }) => () => {
      const record = table.get(_id)
      if (record) me.backend.store.database.put(table, change(record))
    })
  })

/** Who made a record, who looked after it and whose goal it was is still to be read when he has left. */
const keptNames = new Set(['responsibleUser', 'author', 'userId', 'assigned'])

/** What takes somebody who leaves out of all else that names him. */
export const departures = (me: Me, userId: string) =>
  replacements(me, Users, userId, undefined, path => !keptNames.has(path))

/** Leaves nothing that names them. */
export function takeOutEverywhere(me: Me, named: Kind<Document>, ids: string | readonly string[]) {
  for (const { kind, path } of placesOf(named)) takeOut(me, kind, path, ids)
}

/** The same where records name them at this path alone. */
export function takeOut(me: Me, kind: Kind<Document>, path: string, ids: string | readonly string[]) {
  const table = me.table(kind)
  const change = replacing(path, [ids].flat())
  // Each is changed once, however many it names.
  for (const document of new Set([ids].flat().flatMap(id => naming(me, kind, path, id))))
    me.backend.store.database.put(table, change(document))
}

function replacing(path: string, ids: readonly string[], by?: string) {
  const replaced = new Set<unknown>(ids)
  const end = path.lastIndexOf('.')
  const others = (entries: unknown) =>
    (entries as object[]).filter(entry => !replaced.has(valueAt(entry, path.slice(end + 1))))
  const change = (value: unknown) => {
    if (Array.isArray(value)) return [...new Set(value.flatMap(each => (replaced.has(each) ? (by ?? []) : each)))]
    return replaced.has(value) ? by : value
  }
  return (document: Document) =>
    by === undefined && wholeEntries.has(path)
      ? changedAt(document, path.slice(0, end), others)
      : changedAt(document, path, change)
}

/** What selects call no choice, and what is no entry of any list. */
const unlisted = new Set<unknown>(['', 'none', ...Object.keys(builtInSources)])

/** Whether what somebody looks for in this field is still there. Who has left is named for good. */
export function areThere(me: Me, kind: Kind<Document>, path: string, ids: readonly string[]): boolean {
  const kinds = linksOf(kind)[path]
  if (!kinds || kinds.includes(Users)) return true
  return ids.every(id => unlisted.has(id) || kinds.some(each => me.table(each).get(id)))
}

/**
 * Refuses a record, or changes to one, that names what is gone meanwhile or what the person does not see, and says in
 * which field. What stands in the record already may stay.
 */
export function checkLinks(me: Me, kind: Kind<Document>, fields: object, before?: Document) {
  for (const [path, kinds] of Object.entries(linksOf(kind))) {
    const known = new Set([valueAt(before, path)].flat())
    const named = [valueAt(fields, path) ?? []].flat() as string[]
    const isThere = (id: string) => unlisted.has(id) || known.has(id) || kinds.some(each => me.get(each, id))
    if (!named.every(isThere)) throw new CallError(TolvanErrorReasons.noObjectFound, path)
  }
}
