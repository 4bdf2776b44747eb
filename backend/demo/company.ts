/*
 * Fills the store with a whole demo company, from its settings and people to its correspondence,
 * and adds a smaller neighbouring tenant at the end. The password is hashed first; everything else
 * happens inside one database transaction. Linked records are built in memory from each other,
 * clients before deals and deals before offers and projects, and then put in the store. Plain
 * records go in through a helper bound to a tenant, while calls, messages, stock movements and
 * journal entries go through a second helper bound to the company. Steps that work on the store or
 * the backend come after the records they need.
 */
import { randomBytes } from 'node:crypto'
import { Journal, Notifications } from 'backend/activity/kinds'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Widgets } from 'backend/dashboards/kinds'
import { Deals, Offers } from 'backend/deals/kinds'
import { settlePaper } from 'backend/deals/papers'
import { ExpenseCategories, Expenses, IncomeCategories, Incomes, Merchants, Reports } from 'backend/finance/kinds'
import { addSharedLists } from 'backend/founding/sharedLists'
import { WebForms } from 'backend/integrations/kinds'
import { Chats, EmailTemplates, SmsTemplates } from 'backend/messaging/kinds'
import { Branches, LegalEntities, Stores, Suppliers } from 'backend/organisation/kinds'
import { SalesGoals } from 'backend/people/kinds'
import type { Backend } from 'backend/platform/backend'
import { Calls, ChatMessages, putEmail, putSentEmail, SentSms } from 'backend/platform/correspondence'
import { chatWays, ownersNow, putSaid, withCustomers } from 'backend/platform/customers'
import { type Kind, Tenants } from 'backend/platform/kinds'
import { CompanyMe } from 'backend/platform/me'
import { hashPassword } from 'backend/platform/secrets'
import { Products, StockMovements } from 'backend/products/kinds'
import { Projects } from 'backend/projects/kinds'
import {
  ContactSources,
  CustomFieldsOf,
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
import { Callbacks } from 'backend/telephony/kinds'
import { startSimulated } from 'backend/telephony/simulated'
import type { Document } from 'live/selector'
import { TenantRecord } from 'model/accounts/tenant'
import { clean } from 'model/platform/schema'
import { addFile } from './attachments'
import { foundCallbacks, foundCalls } from './calls'
import { day } from './chance'
import { foundChats } from './chats'
import { foundClients } from './contacts'
import { customFieldSettings } from './customFields'
import { foundDeals } from './deals'
import { emailTemplates, foundEmails, foundOlderEmails, foundSentEmails } from './emails'
import { savedFilters } from './filters'
import {
  expenseCategories,
  foundExpenses,
  foundFair,
  foundIncomes,
  foundReports,
  incomeCategories,
  merchants,
} from './finance'
import { foundGoals } from './goals'
import { foundJournal } from './journal'
import { foundNeighbours } from './neighbours'
import { addNotes } from './notes'
import { foundNotifications } from './notifications'
import { foundOffers } from './offers'
import { branches, legalEntities, suppliers } from './organisation'
import { addPeople, demoTenant, demoTenants, logoId, otherTenant } from './people'
import { foundMovements, foundProducts, stores, withPictures } from './products'
import { foundProjects } from './projects'
import * as settings from './settings'
import { foundSms, smsTemplates } from './sms'
import { foundTasks } from './tasks'
import { fromWebForms, webForms } from './webForms'
import { ownWidgets } from './widgets'

/** Fills an empty back-end. Gives back the password when it had to make one. */
export async function foundDemoCompany(backend: Backend): Promise<string | undefined> {
  const given = backend.settings.demoPassword
  // Nine random bytes make twelve base64url characters without padding. Only the hash is handed on
  // to the people, so the plain text must be returned at the end or it is lost.
  const password = given ?? randomBytes(9).toString('base64url')
  // Hashing has to be awaited, and the transaction callback below is synchronous, so the hash must
  // be ready before the transaction begins.
  const hash = await hashPassword(password)
  const { store } = backend
  // Takes the tenant first and the kind with its documents afterwards. One call binds the tenant,
  // and the same documents can't slip into another tenant's tables by a forgotten argument.
  const addTo =
    (tenant: string) =>
    <Doc extends Document>(kind: Kind<Doc>, documents: Doc[]) => {
      // The table is looked up once for the kind and tenant, then each document is put in list
      // order. An empty list writes nothing.
      const table = store.table(kind, tenant)
      for (const document of documents) store.database.put(table, document)
    }

  store.database.transaction(() => {
    addSharedLists(store)
    addTo('')(
      Tenants,
      demoTenants().map(tenant => clean(TenantRecord, tenant)),
    )
    addPeople(backend, hash)

    // From here on, records put with this helper belong to the demo tenant. The neighbour gets a
    // helper of its own further down.
    const add = addTo(demoTenant)
    add(OwnContactCategories, settings.ownContactCategories)
    add(OwnCompanyCategories, settings.ownCompanyCategories)
    add(ContactSources, settings.contactSources)
    add(Tags, settings.tags)
    add(FailReasons, settings.failReasons)
    add(Taxes, settings.taxes)
    add(Manufacturers, settings.manufacturers)
    add(SizeTypes, settings.sizeTypes)
    add(StoreTypes, settings.storeTypes)
    add(ProductCategories, settings.productCategories)
    add(ProductOptions, settings.productOptions)
    add(Pipelines, settings.pipelines)
    add(PlanningPipelines, settings.planningPipelines)
    add(CustomFieldsOf, customFieldSettings)
    add(Filters, savedFilters)

    // Links are written on both sides while the records are made, so all are made before the first is stored.
    const clients = foundClients()
    // The deals go through fromWebForms before anything else uses them, so offers, projects,
    // incomes and notifications all work with the list it returns.
    const deals = fromWebForms(foundDeals(clients))
    const products = foundProducts()
    const offers = foundOffers(deals, products)
    const projects = foundProjects(deals)
    // Tasks and notes can hang on a contact, company, deal or project, so they get the four lists
    // in one object.
    const owners = { ...clients, deals, projects }
    const expenses = foundExpenses(projects)
    const reports = foundReports(expenses)
    // The receipt is added before the fair's finances are made, because foundFair needs the id
    // that addFile gives it.
    const receipt = addFile(backend, 'receipt', { user_id: 'demoUsermurad', createdAt: day(-2, 12) })
    const fair = foundFair(receipt._id)
    add(Contacts, clients.contacts)
    add(ClientCompanies, clients.companies)
    add(Deals, deals)
    add(Offers, offers)
    add(Projects, projects)
    add(Tasks, foundTasks(owners))
    addNotes(backend, owners)
    for (const photo of ['sellerPhoto', 'muradPhoto'] as const)
      addFile(backend, photo, { _id: photo, user_id: 'demoUserdemo', createdAt: day(-390) })
    // Here the id is given, not taken from the result: logoId comes from the people module, so
    // both places name the same file.
    addFile(backend, 'logo', { _id: logoId, user_id: 'demoUserdemo', createdAt: day(-380) })
    // Pictures are attached only now, as the products are stored. Offers were made from the plain
    // products, and the movements below use those as well.
    add(
      Products,
      products.map(product => withPictures(backend, product)),
    )
    const company = new CompanyMe(backend, demoTenant)
    // Binds the writer to the company once. Calls, emails, SMS, chat messages, movements and
    // journal entries all pass through this same function instead of the plain add.
    const putEntry = putSaid(company)
    for (const movement of foundMovements(products, deals, offers)) putEntry(StockMovements, movement)
    add(Stores, stores)
    add(Branches, branches)
    add(LegalEntities, legalEntities)
    add(Suppliers, suppliers)
    add(WebForms, webForms)
    add(Widgets, ownWidgets)
    add(SalesGoals, foundGoals())
    add(ExpenseCategories, expenseCategories)
    add(IncomeCategories, incomeCategories)
    add(Merchants, merchants)
    // The fair brings its own expenses, incomes and reports. They are joined to the general ones
    // here, so each kind is still added in a single call.
    add(Expenses, [...expenses, ...fair.expenses])
    add(Incomes, [...foundIncomes(deals, projects), ...fair.incomes])
    add(Reports, [...reports, ...fair.reports])
    for (const call of foundCalls(clients)) putEntry(Calls, call)
    add(Callbacks, foundCallbacks())
    startSimulated(company)
    for (const email of [...foundEmails(clients), ...foundOlderEmails(clients)]) putEmail(email, putEntry)
    // The attached offer must exist before the sent emails are made, since they are given its id.
    const offer = addFile(backend, 'mailedOffer', { user_id: 'demoUserdemo', createdAt: day(-150) })
    for (const email of foundSentEmails(clients, offer._id)) putSentEmail(email, putEntry)
    for (const sms of foundSms(clients)) putEntry(SentSms, sms)
    // Chats and messages take different ways into the store: a chat is first joined with its
    // customers, which needs the contacts and companies added above, while a message goes in as an
    // entry.
    const { chats, messages } = foundChats(clients)
    add(
      Chats,
      chats.map(chat => withCustomers(chatWays, chat, ownersNow(company))),
    )
    for (const message of messages) putEntry(ChatMessages, message)
    add(EmailTemplates, emailTemplates)
    add(SmsTemplates, smsTemplates)
    add(Notifications, foundNotifications(clients, deals))
    // The journal is made from the store, not from the lists above, so it comes after the records
    // have been put there. Moving it up would leave it less to find.
    for (const entry of foundJournal(store)) putEntry(Journal, entry)

    // Runs once for each deal by its id, when deals, offers and the other records are already
    // stored.
    for (const { _id } of deals) settlePaper(company, _id)

    const neighbours = foundNeighbours()
    // The same kinds are filled under another tenant, so the neighbour's contacts and deals stay
    // in tables apart from the demo company's.
    const addNextDoor = addTo(otherTenant)
    addNextDoor(Contacts, neighbours.contacts)
    addNextDoor(ClientCompanies, neighbours.companies)
    addNextDoor(Pipelines, neighbours.pipelines)
    addNextDoor(Deals, neighbours.deals)
  })
  // A password from the settings is already known to whoever set it, so only a made one is
  // returned.
  return given ? undefined : password
}
