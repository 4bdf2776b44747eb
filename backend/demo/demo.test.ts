/*
 * Checks the generated demo data as a whole: records fit their schemas, the ids they hold lead to
 * real records, and dates, stages, stock and offer totals agree with one another. The tests share
 * one backend, opened once when the module loads, so whatever one of them wrote would be seen by
 * those after it. The test of winnable deals is the one that calls code meant to change records,
 * and it leaves its transactions by a throw. The last test opens a second backend under another
 * date and compares the two.
 */
import { Notes, Notifications } from 'backend/activity/kinds'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Widgets } from 'backend/dashboards/kinds'
import { Deals, Offers } from 'backend/deals/kinds'
import { Files } from 'backend/files/kinds'
import { ExpenseCategories, Expenses, IncomeCategories, Incomes, Merchants, Reports } from 'backend/finance/kinds'
import { WebForms } from 'backend/integrations/kinds'
import { Chats, EmailTemplates, SmsTemplates } from 'backend/messaging/kinds'
import { Branches, LegalEntities, Stores, Suppliers } from 'backend/organisation/kinds'
import { SalesGoals } from 'backend/people/kinds'
import type { Backend } from 'backend/platform/backend'
import { Calls, ChatMessages, IncomingEmails, SentEmails, SentSms } from 'backend/platform/correspondence'
import type { Entry, EntryKind } from 'backend/platform/entries'
import {
  ContactCategories,
  Countries,
  CustomerTypes,
  type Kind,
  LegalTypes,
  TaxTypes,
  Tenants,
  Users,
} from 'backend/platform/kinds'
import { Products, StockMovements } from 'backend/products/kinds'
import { settleSale } from 'backend/products/stock'
import { Projects } from 'backend/projects/kinds'
import {
  ContactSources,
  CustomFieldsOf,
  FailReasons,
  OwnCompanyCategories,
  OwnContactCategories,
  ProductCategories,
  Tags,
  Taxes,
} from 'backend/record/kinds'
import { Pipelines, PlanningPipelines } from 'backend/staged/kinds'
import { Tasks } from 'backend/tasks/kinds'
import { Callbacks } from 'backend/telephony/kinds'
import { type Document, valueAt } from 'live/selector'
import { TenantRecord } from 'model/accounts/tenant'
import { UserRecord } from 'model/accounts/users'
import { NoteRecord } from 'model/activity/notes'
import { NotificationRecord } from 'model/activity/notifications'
import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord } from 'model/contacts/contacts'
import { WidgetRecord } from 'model/dashboards/widgets'
import { DealRecord } from 'model/deals/deals'
import { OfferRecord, offerInForce } from 'model/deals/offers'
import { PipelineRecord, PlanningPipelineRecord } from 'model/deals/pipelines'
import { ExpenseRecord, IncomeRecord, ReportRecord } from 'model/finance/finance'
import { WebFormRecord } from 'model/integrations/webForms'
import {
  EmailTemplateRecord,
  ReceivedEmailRecord,
  SentEmailRecord,
  SmsRecord,
  SmsTemplateRecord,
  WazzupContactRecord,
  WazzupMessageRecord,
} from 'model/messaging/messages'
import { BranchRecord, LegalEntityRecord, SupplierRecord } from 'model/organisation/organisation'
import { SalesGoalRecord } from 'model/people/goals'
import { validate } from 'model/platform/schema'
import { ProductRecord } from 'model/products/products'
import { StoreRecord } from 'model/products/stores'
import { ProjectRecord } from 'model/projects/projects'
import { CustomFieldSettings } from 'model/record/customFields'
import { TaskRecord } from 'model/tasks/tasks'
import { CallbackRecord, CallRecord } from 'model/telephony/calls'
import { expect, test, vi } from 'vitest'
import type { z } from 'zod'
import { openDemo } from '../testing'
import { demoTenant, otherTenant } from './people'

const { backend: today, personOf } = await openDemo()

/**
 * Reads a whole table. The tenant comes before the backend, so a caller that wants another backend
 * has to name the tenant too, as the last test does.
 */
const all = <Doc extends Document>(kind: Kind<Doc>, tenant = demoTenant, { store } = today) =>
  store.table(kind, tenant).find()
/**
 * Entry kinds are read through `entries` and not `table`, and here for the demo tenant alone.
 */
const allEntries = (kind: EntryKind<Entry>) => today.store.entries(kind, demoTenant).lookUp('')

test.each<{ kind: Kind<Document> | EntryKind<never>; schema: z.ZodType }>([
  { kind: Tenants, schema: TenantRecord },
  { kind: Contacts, schema: ContactRecord },
  { kind: ClientCompanies, schema: CompanyRecord },
  { kind: Deals, schema: DealRecord },
  { kind: Offers, schema: OfferRecord },
  { kind: Projects, schema: ProjectRecord },
  { kind: Pipelines, schema: PipelineRecord },
  { kind: PlanningPipelines, schema: PlanningPipelineRecord },
  { kind: Tasks, schema: TaskRecord },
  { kind: Notes, schema: NoteRecord },
  { kind: Products, schema: ProductRecord },
  { kind: Stores, schema: StoreRecord },
  { kind: Branches, schema: BranchRecord },
  { kind: LegalEntities, schema: LegalEntityRecord },
  { kind: Suppliers, schema: SupplierRecord },
  { kind: SalesGoals, schema: SalesGoalRecord },
  { kind: WebForms, schema: WebFormRecord },
  { kind: Widgets, schema: WidgetRecord },
  { kind: Users, schema: UserRecord },
  { kind: Expenses, schema: ExpenseRecord },
  { kind: Incomes, schema: IncomeRecord },
  { kind: Reports, schema: ReportRecord },
  { kind: CustomFieldsOf, schema: CustomFieldSettings },
  { kind: Calls, schema: CallRecord },
  { kind: Callbacks, schema: CallbackRecord },
  { kind: IncomingEmails, schema: ReceivedEmailRecord },
  { kind: SentEmails, schema: SentEmailRecord },
  { kind: SentSms, schema: SmsRecord },
  { kind: ChatMessages, schema: WazzupMessageRecord },
  { kind: Chats, schema: WazzupContactRecord },
  { kind: EmailTemplates, schema: EmailTemplateRecord },
  { kind: SmsTemplates, schema: SmsTemplateRecord },
  { kind: Notifications, schema: NotificationRecord },
])('$kind.name: every record is one that a form could have saved', ({ kind, schema }) => {
  // A kind with `keysOf` is an entry kind and needs the other way of reading. The rest are read
  // for both tenants and joined, so the count below is of the two together and one tenant may have
  // none.
  const records = kind.keysOf ? allEntries(kind as EntryKind<Entry>) : [...all(kind), ...all(kind, otherTenant)]
  expect(records.length).toBeGreaterThan(0)
  // The complaints of all records are flattened into one list, so a failure prints what is wrong
  // and not just that something is.
  expect(records.flatMap(record => validate(schema, record))).toEqual([])
})

// `to` lists more than one kind where an id may come from either of two tables, such as the shared
// contact categories and the tenant's own. A dotted path reaches into nested values, as
// `products.branch` does in an offer.
test.each<{ from: Kind<Document>; path: string; to: Kind<Document>[] }>([
  { from: Contacts, path: 'tagIds', to: [Tags] },
  { from: Contacts, path: 'contactCategory', to: [ContactCategories, OwnContactCategories] },
  { from: Contacts, path: 'contactSource', to: [ContactSources] },
  { from: Contacts, path: 'responsibleUser', to: [Users] },
  { from: ClientCompanies, path: 'contactCategory', to: [ContactCategories, OwnCompanyCategories] },
  { from: Deals, path: 'contacts', to: [Contacts] },
  { from: Deals, path: 'company', to: [ClientCompanies] },
  { from: Deals, path: 'fail_reason', to: [FailReasons] },
  { from: Deals, path: 'project_id', to: [Projects] },
  { from: Projects, path: 'contacts', to: [Contacts] },
  { from: Offers, path: 'lead', to: [Deals] },
  { from: Offers, path: 'products.branch', to: [Branches] },
  { from: Tasks, path: 'lead_id', to: [Deals] },
  { from: Notes, path: 'project_id', to: [Projects] },
  { from: Notes, path: 'user_id', to: [Users] },
  { from: Notes, path: 'tagIds', to: [Tags] },
  { from: Notes, path: 'files', to: [Files] },
  { from: Products, path: 'category', to: [ProductCategories] },
  { from: Products, path: 'tax_type', to: [Taxes] },
  { from: Products, path: 'country', to: [Countries] },
  { from: Products, path: 'stores.store', to: [Stores] },
  { from: Expenses, path: 'category', to: [ExpenseCategories] },
  { from: Expenses, path: 'merchant', to: [Merchants] },
  { from: Incomes, path: 'category', to: [IncomeCategories] },
  { from: Incomes, path: 'project', to: [Projects] },
  { from: Branches, path: 'settings.legalEntity', to: [LegalEntities] },
  { from: Branches, path: 'settings.stores', to: [Stores] },
  { from: LegalEntities, path: 'legalType', to: [LegalTypes] },
  { from: LegalEntities, path: 'taxType', to: [TaxTypes] },
  { from: Suppliers, path: 'legalRequisite.type', to: [CustomerTypes] },
  { from: WebForms, path: 'pipe', to: [Pipelines] },
  { from: WebForms, path: 'source', to: [ContactSources] },
  { from: WebForms, path: 'contactCategory', to: [ContactCategories] },
  { from: Deals, path: 'webform', to: [WebForms] },
])('$from.name: $path leads somewhere', ({ from, path, to }) => {
  const known = new Set(to.flatMap(kind => all(kind).map(({ _id }) => _id)))
  // A path may hold one id or a list, and `flatMap` levels both. A document without a value adds
  // nothing, so an optional reference may be left out: tags ['vip'] on one contact and none on the
  // next give just ['vip'].
  const named = all(from).flatMap(document => (valueAt(document, path) as string | string[]) ?? [])
  // Without this, a misspelt path would find no ids and the check below would pass on an empty
  // list.
  expect(named.length).toBeGreaterThan(0)
  expect(named.filter(id => !known.has(id))).toEqual([])
})

test.each<{ from: Kind<Document>; path: string; to: Kind<Document> }>([
  { from: Expenses, path: 'project', to: Projects },
  { from: Incomes, path: 'project', to: Projects },
  { from: Notes, path: 'project_id', to: Projects },
  { from: Tasks, path: 'project_id', to: Projects },
  { from: Tasks, path: 'lead_id', to: Deals },
])('$from.name: each is younger than its $path', ({ from, path, to }) => {
  const made = (document: Document) => valueAt(document, 'createdAt') as Date
  // Creation dates by id, so that a parent is found without searching its table again for each
  // child.
  const begun = new Map(all(to).map(document => [document._id, made(document)]))
  // Documents that name no parent have nothing to be compared with and are left out.
  const belonging = all(from).filter(document => valueAt(document, path))
  expect(belonging.length).toBeGreaterThan(0)
  // The comparison is strict, so a child made at the same instant as its parent is accepted.
  expect(belonging.filter(document => made(document) < begun.get(valueAt(document, path) as string)!)).toEqual([])
})

test.each<{ one: Kind<Document>; path: string; other: Kind<Document>; back: string }>([
  { one: Contacts, path: 'company', other: ClientCompanies, back: 'contacts' },
])('$one.name and $other.name name each other', ({ one, path, other, back }) => {
  // Gives pairs of a document's id and an id it names. Wrapping the value and flattening once
  // treats the shapes alike: 'a' becomes ['a'], ['a', 'b'] stays as it is, and a missing value
  // becomes an empty list.
  const links = (kind: Kind<Document>, field: string) =>
    all(kind).flatMap(document => [valueAt(document, field) ?? []].flat().map(id => [document._id, id as string]))
  const there = links(one, path).map(([from, to]) => `${from} ${to}`)
  // The pair is taken apart in reverse, so both sides are written contact first. Contact c1 in
  // company k1 gives "c1 k1" from either end.
  const andBack = links(other, back).map(([to, from]) => `${from} ${to}`)
  expect(there.length).toBeGreaterThan(0)
  // Sorting takes away the order in which the tables were read. Duplicates still count, so a link
  // named twice on one side and once on the other fails, as does a link known to one side only.
  expect(andBack.sort()).toEqual(there.sort())
})

test('a deal or project stands in a stage of its pipeline, and its history ends there, and then when it is closed', () => {
  // The stage is joined to its pipeline's id, because a stage that exists but belongs to another
  // pipeline must not pass.
  const stages = [...all(Pipelines), ...all(PlanningPipelines)].flatMap(({ _id, lines }) =>
    lines.map(line => `${_id} ${line._id}`),
  )
  for (const { pipe, line, lineDates, status, endDay } of [...all(Deals), ...all(Projects)]) {
    expect(stages).toContain(`${pipe} ${line}`)
    // The last step of the history has to be the current stage. Its `eDate` is null while the
    // status is null; once the deal or project is closed, it has to equal `endDay`.
    expect(lineDates.at(-1)).toMatchObject({ line_id: line, eDate: status === null ? null : endDay })
  }
  // Counts different pairs of stage and status, so a won and an open deal in the same stage make
  // two. At least 19 are needed, which keeps the deals from crowding into a few stages.
  expect(new Set(all(Deals).map(({ line, status }) => `${line} ${status}`)).size).toBeGreaterThan(9 + 9)
})

test('the stock of every product is what its movements add up to', () => {
  // The last count booked so far for each product, variant and store.
  const booked = new Map<string, number>()
  const movements = today.store.entries(StockMovements, demoTenant).lookUp('')
  expect(movements.length).toBeGreaterThan(100)
  // This relies on the movements of one place coming in the order they were made, since each must
  // start where the one before it ended. With 0 to 10 and then 10 to 7, the first matches the
  // default of 0, the second matches the stored 10, and 7 remains.
  for (const { productId, variantId, storeId, count } of movements) {
    // A movement without a variant writes the word "undefined" into its key, and the keys built
    // from the products below must spell it the same way.
    const place = `${productId} ${variantId} ${storeId}`
    expect(count.before).toBe(booked.get(place) ?? 0)
    booked.set(place, count.after)
  }
  // Stock lies either directly on a product or on its variants, and both are brought to the same
  // key as the movements.
  const lying = all(Products).flatMap(({ _id, variants = [], stores = [] }) => [
    ...stores.map(({ store, count }) => [`${_id} undefined ${store}`, count] as const),
    ...variants.flatMap(variant =>
      (variant.stores ?? []).map(({ store, count }) => [`${_id} ${variant._id} ${store}`, count] as const),
    ),
  ])
  // A place without movements must hold 0.
  expect(lying.filter(([place, count]) => count !== (booked.get(place) ?? 0))).toEqual([])
})

/**
 * Returns what was thrown, or undefined when `act` runs to its end, so the caller can tell one
 * error from another.
 */
function outcome(act: () => void): unknown {
  try {
    act()
  } catch (error) {
    return error
  }
}

test('a deal is worth its newest offer, and all but two that are open can be won', () => {
  const root = personOf('demo')
  const offers = (deal: DealRecord) => root.lookUp(Offers, 'lead', deal._id)
  // Deals without an offer are set aside here, which is why `offerInForce` can be taken as giving
  // an offer below.
  const offered = all(Deals).filter(deal => offers(deal).length > 0)
  for (const deal of offered) {
    const { total, currency } = offerInForce(offers(deal))!
    expect(deal).toMatchObject({ budget: total, currency })
  }
  const open = offered.filter(({ status }) => status === null)
  // One shared instance, because the refusals are told apart by identity and not by message.
  const undone = new Error('Nobody wins it here')
  // Returns a function and does not run it, so that `outcome` can catch what it throws.
  const win = (_id: string) => () =>
    root.transaction(() => {
      settleSale(root, { _id, status: true })
      // Reached only if `settleSale` did not throw. Throwing out of the transaction is meant to
      // drop the sale, so that the next deal is tried against the same stock.
      throw undone
    })
  // Getting `undone` back means the sale went through; any other result means it was refused.
  const refused = open.filter(({ _id }) => outcome(win(_id)) !== undone)
  expect(refused).toHaveLength(2)
  // Both numbers have to occur among the open deals, and no open deal with an offer may have
  // three.
  expect(new Set(open.map(deal => offers(deal).length))).toEqual(new Set([1, 2]))
  expect(new Set(open.map(({ currency }) => currency)).size).toBe(2)
  // At least one offer of an open deal has to contain a line that hangs under another through
  // `parentId`.
  expect(open.flatMap(offers).some(({ products }) => products.some(({ parentId }) => parentId))).toBe(true)
})

test('the same people and sales are there on any day and at any hour', async () => {
  // Only `Date` is replaced, so timers that opening the demo may wait for still run. The moment is
  // late on the last day of a short month, and four hours east of UTC it is already March.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2031-02-28T20:30:00Z') })
  const { backend: later } = await openDemo()
  vi.useRealTimers()
  // Takes only fields that should not move with the calendar; dates are left out because they are
  // counted from the current day. The lists keep their order, so the same records in another order
  // would fail too.
  const lives = (backend: Backend) => ({
    contacts: all(Contacts, demoTenant, backend).map(({ _id, contactname, company }) => [_id, contactname, company]),
    deals: all(Deals, demoTenant, backend).map(({ _id, leadname, line, budget }) => [_id, leadname, line, budget]),
    projects: all(Projects, demoTenant, backend).map(({ _id, projectname, line }) => [_id, projectname, line]),
    tasks: all(Tasks, demoTenant, backend).map(({ _id, mission, responsibleUser }) => [_id, mission, responsibleUser]),
  })
  expect(lives(later)).toEqual(lives(today))
})
