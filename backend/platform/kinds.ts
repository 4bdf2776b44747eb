import type { Document } from 'live/selector'
import type { Keys } from 'live/server/Table'
import type { PushAddress } from 'model/accounts/accounts'
import type { ModuleName } from 'model/accounts/rights'
import { type TenantRecord, tenantSecrets, userSecrets } from 'model/accounts/tenant'
import type { UserRecord } from 'model/accounts/users'
import type { JournalEntry } from 'model/activity/journal'
import type { NoteRecord } from 'model/activity/notes'
import type { NotificationRecord } from 'model/activity/notifications'
import type { CompanyRecord } from 'model/companies/companies'
import type { ContactRecord } from 'model/contacts/contacts'
import type { DealRecord } from 'model/deals/deals'
import type { OfferRecord } from 'model/deals/offers'
import type { KeptPaper } from 'model/deals/papers'
import type { PipelineRecord, PlanningPipelineRecord } from 'model/deals/pipelines'
import type { FileRecord } from 'model/files/fileRecords'
import type {
  ExpenseRecord,
  FinanceCategoryRecord,
  IncomeRecord,
  MerchantRecord,
  ReportRecord,
} from 'model/finance/finance'
import type { WebFormRecord } from 'model/integrations/webForms'
import type { EmailTemplateRecord, SmsTemplateRecord, WazzupContactRecord } from 'model/messaging/messages'
import type { BranchRecord, LegalEntityRecord, SupplierRecord } from 'model/organisation/organisation'
import type { SalesGoalRecord } from 'model/people/goals'
import { fold } from 'model/platform/letters'
import { phoneKey } from 'model/platform/phones'
import type { CountryRecord, CurrencyRecord, LanguageRecord, TranslatedRecord } from 'model/platform/reference'
import type { ProductRecord, StockMovement } from 'model/products/products'
import type { StoreRecord } from 'model/products/stores'
import type { ProjectRecord } from 'model/projects/projects'
import type { CustomFieldSettings } from 'model/record/customFields'
import type {
  FailReasonRecord,
  NamedRecord,
  ProductCategoryRecord,
  ProductOptionRecord,
  TagRecord,
  TaxRecord,
  UserGroupRecord,
  ValueRecord,
} from 'model/record/dictionaries'
import type { SavedFilter } from 'model/record/filters'
import type { ImportLogRecord, ImportRequest } from 'model/record/imports'
import type { TaskRecord } from 'model/tasks/tasks'
import type { AmiConnectionRecord, CallbackRecord, CallQueueRecord } from 'model/telephony/calls'
import type { RunningCall } from 'model/telephony/followCalls'
import type { EntryKind } from './entries'

/** A kind of record: where it is stored, and who reaches it. */
export interface Kind<Doc extends Document> {
  name: string
  /** One table for all tenants. */
  shared?: boolean
  /** Where such a record names the tenant that alone reaches it. */
  tenantPath?: string
  /**
   * Records carry a user group that alone may see them. `withOwner`: they go with the record that they hang on, and the
   * group decides only where there is none.
   */
  guarded?: boolean | 'withOwner'
  /** Such records may belong to a `project`. Then only those who see it see them, and whoever looks after one or made it. */
  ofProject?: boolean
  /** Nobody sees such a record without the right to the module. */
  module?: ModuleName
  /** What records are looked up by besides their own fields. */
  keys?: Keys
  /** Of these keys, two records may not have the same one. */
  unique?: string
  /** Fields that say one thing together, such as an amount and its currency: nobody changes one under somebody else. */
  together?: readonly (readonly string[])[]
  /** Paths whose texts are encrypted on disk. */
  secrets?: readonly string[]
  /** Which records its fields name, besides those that most records name. A path may lead through lists. */
  links?: Links
  /** Only kinds on disk have it, which `me.entries` reaches. */
  keysOf?: never
  /** Never filled; ties the record's type to the kind. */
  record?: Doc
}

/** The kinds that a field names: a category may be one of the service's or one of the company's own. */
export type Links = Record<string, readonly Kind<Document>[]>

export interface Guarded {
  groupId?: string
  responsibleUser?: string
  followers?: string[]
  /** Who made it; products call him `userId`. */
  author?: string
  userId?: string
}

export const isOfGroup = ({ groupId }: Guarded) => !!groupId && groupId !== 'none'

/**
 * Who sees a record whatever his group. Whoever makes one that can be followed does so, until he has enough of it; then he
 * is one of the others.
 */
export const seenByAnyway = ({ responsibleUser, followers, author, userId }: Guarded) => [
  responsibleUser,
  ...(followers ?? [author, userId]),
]

/** Money of projects, by the people who see it even where the project is hidden. */
const moneyKeys = {
  ownOfProject: ({ project, responsibleUser, author }: Guarded & { project?: string }) =>
    project ? [responsibleUser, author] : [],
}

/** Records that are not for everybody, and who sees them whatever his group. */
export const groupKeys = {
  isOfGroup: (record: Guarded) => (isOfGroup(record) ? [true] : []),
  seenByAnyway: (record: Guarded) => (isOfGroup(record) ? seenByAnyway(record) : []),
}

/** Where records carry a user group, somebody has to say whether it keeps others out. */
type Options<Doc extends Document> = Omit<Kind<Doc>, 'name' | 'record'> &
  (Doc extends { groupId?: unknown } ? Required<Pick<Kind<Doc>, 'guarded'>> : unknown)

/** Every kind that a room has defined. */
export const allKinds: Kind<Document>[] = []

/** Defines a kind: `kind<VehicleRecord>('vehicles', { guarded: true })`, in `kinds.ts` of its room. */
export function kind<Doc extends Document>(
  name: string,
  ...[options]: Doc extends { groupId?: unknown } ? [Options<Doc>] : [Options<Doc>?]
): Kind<Doc> {
  const made: Kind<Doc> = { name, ...options }
  allKinds.push(made as unknown as Kind<Document>)
  return made
}

/** Where push messages reach the browser, or the phone app, that is signed in. They end with the login. */
export interface PlayerIds {
  web?: PushAddress
  mobile?: string
}

/** What an account proves itself with; apart from the user document, so that no publication can carry it. */
export interface LoginRecord {
  _id: string
  password?: string
  /** Hashes of the tokens that browsers stay signed in with. `used` is missing until a browser comes back another day. */
  sessions: { token: string; since: Date; used?: Date; playerIds?: PlayerIds }[]
  lastLogin?: Date
  /** What the programs sign in with that he lets in, as hashes. */
  apiTokens?: { _id: string; name: string; token: string }[]
  reset?: { token: string; until: Date }
  verify?: { token: string; address: string }
}

/** What somebody may sign in with, in whatever letters he types it. */
const loginNames = ({ username, emails }: UserRecord) => [
  ...new Set([username, ...emails.map(({ address }) => address)].map(fold)),
]

/** The stage where a deal or a project stands, as long as it is open. */
const openIn = ({ line, status }: { line: string; status: boolean | null }) => (status === null ? [line] : [])

const ofStaged = [
  ['pipe', 'line', 'lineDates'],
  ['budget', 'currency'],
]

// Shared by all companies

export const Logins = kind<LoginRecord>('logins', { shared: true })
/** What the push services of browsers know this installation by. */
export const PushKeys = kind<{ _id: string; publicKey: string; privateKey: string }>('push_keys', {
  shared: true,
  secrets: ['privateKey'],
})
export const Users = kind<UserRecord>('users', {
  shared: true,
  tenantPath: 'profile.company',
  keys: { loginNames },
  unique: 'loginNames',
  secrets: userSecrets,
})
export const Tenants = kind<TenantRecord>('tenants', {
  shared: true,
  tenantPath: '_id',
  secrets: tenantSecrets,
})
export const Languages = kind<LanguageRecord>('languages', { shared: true })
export const Currencies = kind<CurrencyRecord>('currencies', { shared: true })
export const Countries = kind<CountryRecord>('countries', { shared: true })
export const Industries = kind<TranslatedRecord>('industries', { shared: true })
export const ContactCategories = kind<TranslatedRecord>('contact_category', { shared: true })
export const LegalTypes = kind<TranslatedRecord>('legaltype', { shared: true })
export const TaxTypes = kind<TranslatedRecord>('taxtype', { shared: true })
export const CustomerTypes = kind<TranslatedRecord>('customertype', { shared: true })

// A company's own

const addresses = ({ emails }: Partial<ContactRecord>) => (emails ?? []).map(({ value }) => fold(value ?? ''))
export const Contacts = kind<ContactRecord>('contact', { guarded: true, keys: { addresses } })
export const ClientCompanies = kind<CompanyRecord>('companies', { guarded: true, keys: { addresses } })
export const Deals = kind<DealRecord>('leads', { guarded: true, keys: { openIn }, together: ofStaged })
export const Projects = kind<ProjectRecord>('projects', { guarded: true, keys: { openIn }, together: ofStaged })
/** Whoever sees the deal sees its offers. */
export const Offers = kind<OfferRecord>('offers', {
  guarded: false,
  module: 'offers',
  together: [['products', 'currency', 'total']],
})
/** What stands on the offers of deals that are closed. */
export const Papers = kind<KeptPaper>('papers')
/** What was deleted and is still named: whoever saw it reads its name. Papers have the names of customers themselves. */
export const Former = kind<Guarded & { _id: string; name?: string }>('former', { guarded: true })
export const Pipelines = kind<PipelineRecord>('pipeline')
export const PlanningPipelines = kind<PlanningPipelineRecord>('planningPipeline')
export const Tasks = kind<TaskRecord>('tasks', {
  guarded: 'withOwner',
  module: 'tasks',
  keys: { awaitsNext: ({ recurring, isFollowed }) => [recurring && !isFollowed] },
})
export const Notes = kind<NoteRecord>('notes', { guarded: 'withOwner' })
export const Products = kind<ProductRecord>('products', { guarded: true })
/** Every change of a product's stock. */
export const StockMovements: EntryKind<StockMovement> = {
  name: 'productHistory',
  keysOf: ({ productId, leadId }) => [productId, leadId],
}
export const Stores = kind<StoreRecord>('stores', { guarded: true })
export const Branches = kind<BranchRecord>('branches', { guarded: true })
export const LegalEntities = kind<LegalEntityRecord>('legalEntity', { guarded: true })
export const Suppliers = kind<SupplierRecord>('suppliers', { guarded: true })
export const Expenses = kind<ExpenseRecord>('expense', {
  guarded: true,
  ofProject: true,
  keys: moneyKeys,
  together: [['project', 'amount', 'currency']],
})
export const Incomes = kind<IncomeRecord>('income', {
  guarded: true,
  ofProject: true,
  keys: moneyKeys,
  together: [['project', 'amount', 'currency', 'type', 'groupId']],
})
export const Reports = kind<ReportRecord>('report', { guarded: true })
export const ExpenseCategories = kind<FinanceCategoryRecord>('expense_category')
export const IncomeCategories = kind<FinanceCategoryRecord>('income_category')
export const Merchants = kind<MerchantRecord>('merchant')

/** The group is that of the records which a form makes; whoever may see the settings sees all forms. */
export const WebForms = kind<WebFormRecord>('webforms', { guarded: false })
export const SalesGoals = kind<SalesGoalRecord>('salesGoal')

export const Tags = kind<TagRecord>('tags')
export const UserGroups = kind<UserGroupRecord>('Users_Group_Settings')
export const OwnContactCategories = kind<ValueRecord>('users_contact_categories')
export const OwnCompanyCategories = kind<ValueRecord>('users_companies_categories')
export const ContactSources = kind<ValueRecord>('users_contact_sources')
export const FailReasons = kind<FailReasonRecord>('fail_reason')
export const Taxes = kind<TaxRecord>('taxes')
export const Manufacturers = kind<NamedRecord>('manufacturer')
export const SizeTypes = kind<NamedRecord>('sizeTypes')
export const StoreTypes = kind<NamedRecord>('storeTypes')
export const ProductCategories = kind<ProductCategoryRecord>('productCategories')
export const ProductOptions = kind<ProductOptionRecord>('productOptions')
export const CustomFieldsOf = kind<CustomFieldSettings>('Users_Settings')
export const Filters = kind<SavedFilter>('filters', { guarded: true })

/** Who reads which entry follows from the records that it speaks of. */
export const Journal: EntryKind<JournalEntry> = {
  name: 'journal',
  keysOf: ({ action_user, action_object, main_object }) => [action_user, action_object, main_object],
}
export const Notifications = kind<NotificationRecord & { userId: string }>('notify')
export const Callbacks = kind<CallbackRecord>('callbacks')
/** The calls that go on; the id is the extension. */
export const RunningCalls = kind<{ _id: string; calls: readonly RunningCall[] }>('running_calls')
export const CallQueues = kind<CallQueueRecord>('callQueues')
export const AmiConnections = kind<AmiConnectionRecord>('amiConnections')
/** Chats over WhatsApp, found by the customer's number in any spelling and by whom they were with. */
export const Chats = kind<WazzupContactRecord>('wpContacts', {
  keys: {
    phoneKey: ({ phone }) => [phoneKey(phone)],
    customer: ({ customers = [] }) => customers.map(({ _id }) => _id),
  },
})
export const EmailTemplates = kind<EmailTemplateRecord>('emailTemplates')
export const SmsTemplates = kind<SmsTemplateRecord>('smsTemplates')
export const Files = kind<FileRecord>('files', {
  keys: { unnamedOf: ({ temp, user_id }) => (temp ? [user_id] : []) },
})
/** Files whose record is gone, until their bytes are too. */
export const RemovedFiles = kind<{ _id: string }>('removed_files')
/** Files that a saved record names already, while their bytes are still on the way. */
export const AwaitedFiles = kind<{ _id: string; createdAt: Date }>('awaited_files')
/** Customers whose calls and messages still name them. */
export const DeletedCustomers = kind<{ _id: string }>('deleted_customers')
/** Calls that take long, until they are through. */
export const UnfinishedCalls = kind<{ _id: string; userId: string; name: string; args: unknown[] }>('unfinished_calls')
/**
 * What forms have sent lately, as it was: a repeated save is told from the id of somebody else's record by it. Its own id
 * is made of the kind and the id of the record.
 */
export const SentForms = kind<{ _id: string; userId: string; sentAt: Date; form: Record<string, unknown> }>(
  'sent_forms',
)
/** How far the letters of a mailbox have been fetched, by its owner. Servers number them, and may begin anew. */
export const Inboxes = kind<Inbox>('inboxes')
export interface Inbox {
  _id: string
  address: string
  /** Another server numbers them in its own way. */
  host?: string
  uidValidity: string
  lastUid: number
  /** When the newest of them arrived. */
  latest: Date
  /** The server does not let us in any more. */
  isRefused: boolean
  /** Letters may have been taken for those of the mailbox that its owner had before. */
  mayLack?: boolean
}
interface OutgoingRecord {
  _id: string
  channel: string
  /** The mailbox that it leaves. */
  from?: string
  isHandedOver: boolean
  /** How often its gateway has put it off, and until when. */
  delays?: number
  until?: Date
}
/** Messages that have yet to leave, or whose gateway has yet to answer; their ids are those of the messages. */
export const Outgoing = kind<OutgoingRecord>('outgoing', {
  keys: { waiting: ({ channel, from = '', isHandedOver }) => (isHandedOver ? [] : [`${channel} ${from}`]) },
})
export const ImportLogs = kind<ImportLogRecord>('importLogs')
/** Contacts that came from somebody's outside account, so that they follow it. */
export const ContactCopies = kind<ContactCopy>('contact_copies', {
  links: { userId: [Users], contact: [Contacts] },
})
export interface ContactCopy {
  /** The person's id and what the service calls the contact. */
  _id: string
  userId: string
  /** None once it was deleted here. */
  contact?: string
  written: Pick<ContactRecord, 'contactname' | 'phones' | 'emails'>
}
/** Imports that are not at their end yet, with how many rows are done. */
export const ImportJobs = kind<ImportJob>('import_jobs')
export interface ImportJob {
  _id: string
  userId: string
  request: ImportRequest
  /** Rows that were read and stored or refused. */
  done: number
  /** How many starts in a row went on with it. */
  starts?: number
}
