import type { Document } from 'live/selector'
import { type TenantRecord, tenantSecrets, userSecrets } from 'model/accounts/tenant'
import type { UserRecord } from 'model/accounts/users'
import type { NoteRecord } from 'model/activity/notes'
import type { NotificationRecord } from 'model/activity/notifications'
import type { CompanyRecord } from 'model/companies/companies'
import type { ContactRecord } from 'model/contacts/contacts'
import type { DealRecord } from 'model/deals/deals'
import type { OfferRecord } from 'model/deals/offers'
import type { PipelineRecord, PlanningPipelineRecord } from 'model/deals/pipelines'
import type { FileRecord } from 'model/files/fileRecords'
import type {
  ExpenseRecord,
  FinanceCategoryRecord,
  IncomeRecord,
  MerchantRecord,
  ReportRecord,
} from 'model/finance/finance'
import type { ReceivedEmailRecord } from 'model/messaging/messages'
import type { BranchRecord, SupplierRecord } from 'model/organisation/organisation'
import type { CountryRecord, CurrencyRecord, LanguageRecord, TranslatedRecord } from 'model/platform/reference'
import type { ProductRecord } from 'model/products/products'
import type { StoreRecord } from 'model/products/stores'
import type { ProjectRecord } from 'model/projects/projects'
import type { CustomFieldSettings } from 'model/record/customFields'
import type {
  FailReasonRecord,
  NamedRecord,
  ProductCategoryRecord,
  TagRecord,
  TaxRecord,
  UserGroupRecord,
  ValueRecord,
} from 'model/record/dictionaries'
import type { SavedFilter } from 'model/record/filters'
import type { ImportLogRecord, ImportRequest } from 'model/record/imports'
import type { TaskRecord } from 'model/tasks/tasks'
import type { CallbackRecord, CallRecord } from 'model/telephony/calls'

/** A kind of record: where it is stored, and by what it is often looked up. */
export interface Kind<Doc extends Document> {
  name: string
  /** One table for all tenants. */
  shared?: boolean
  /** Where such a record names the tenant that alone reaches it. */
  tenantPath?: string
  /** Records carry a user group that alone may see them. */
  guarded?: boolean
  /** Paths with a quick look-up by value. Each costs time at every change, so there is none that nobody uses. */
  indexes?: readonly string[]
  /** Paths whose texts are encrypted on disk. */
  secrets?: readonly string[]
  /** Never filled; ties the record's type to the kind. */
  record?: Doc
}

export interface Guarded {
  groupId?: string
  responsibleUser?: string
  followers?: string[]
}

const kind = <Doc extends Document>(name: string, options: Omit<Kind<Doc>, 'name' | 'record'> = {}): Kind<Doc> => ({
  name,
  ...options,
})

/** What an account proves itself with; apart from the user document, so that no publication can carry it. */
export interface LoginRecord {
  _id: string
  password?: string
  /** Hashes of the tokens that browsers stay signed in with. */
  sessions: { token: string; since: Date }[]
  reset?: { token: string; until: Date }
  verify?: { token: string; address: string }
}

// Shared by all companies

export const Logins = kind<LoginRecord>('logins', {
  shared: true,
  indexes: ['sessions.token', 'reset.token', 'verify.token'],
})
export const Users = kind<UserRecord>('users', {
  shared: true,
  tenantPath: 'profile.company',
  indexes: ['username', 'emails.address', 'profile.company', 'profile.refreshToken'],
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

// A company's own

export const Contacts = kind<ContactRecord>('contact', {
  guarded: true,
  indexes: ['company'],
})
export const ClientCompanies = kind<CompanyRecord>('companies', {
  guarded: true,
  indexes: ['contacts'],
})
export const Deals = kind<DealRecord>('leads', {
  guarded: true,
  indexes: ['contacts', 'company'],
})
export const Projects = kind<ProjectRecord>('projects', {
  guarded: true,
  indexes: ['contacts', 'company'],
})
export const Offers = kind<OfferRecord>('offers')
export const Pipelines = kind<PipelineRecord>('pipeline')
export const PlanningPipelines = kind<PlanningPipelineRecord>('planningPipeline')
export const Tasks = kind<TaskRecord>('tasks', {
  indexes: ['contact_id', 'company_id', 'lead_id', 'project_id', 'responsibleUser'],
})
export const Notes = kind<NoteRecord>('notes', { indexes: ['contact_id', 'company_id', 'lead_id', 'project_id'] })
export const Products = kind<ProductRecord>('products')
export const Stores = kind<StoreRecord>('stores')
export const Branches = kind<BranchRecord>('branches')
export const Suppliers = kind<SupplierRecord>('suppliers')
export const Expenses = kind<ExpenseRecord>('expense')
export const Incomes = kind<IncomeRecord>('income')
export const Reports = kind<ReportRecord>('report')
export const ExpenseCategories = kind<FinanceCategoryRecord>('expense_category')
export const IncomeCategories = kind<FinanceCategoryRecord>('income_category')
export const Merchants = kind<MerchantRecord>('merchant')

export const Tags = kind<TagRecord>('tags')
export const UserGroups = kind<UserGroupRecord>('Users_Group_Settings')
export const OwnContactCategories = kind<ValueRecord>('users_contact_categories')
export const OwnCompanyCategories = kind<ValueRecord>('users_companies_categories')
export const ContactSources = kind<ValueRecord>('users_contact_sources')
export const FailReasons = kind<FailReasonRecord>('fail_reason')
export const Taxes = kind<TaxRecord>('taxes')
export const Manufacturers = kind<NamedRecord>('manufacturer')
export const ProductCategories = kind<ProductCategoryRecord>('productCategories')
export const CustomFieldsOf = kind<CustomFieldSettings>('Users_Settings', { indexes: ['type'] })
export const Filters = kind<SavedFilter>('filters', { guarded: true })

export const Notifications = kind<NotificationRecord & { userId: string }>('notify', { indexes: ['userId'] })
export const IncomingEmails = kind<ReceivedEmailRecord>('synced_emails', { indexes: ['userId'] })
export const Calls = kind<CallRecord>('callHistory')
export const Callbacks = kind<CallbackRecord>('callbacks')
export const Files = kind<FileRecord>('files', { indexes: ['notes_file_id'] })
/** Files that a saved record names already, while their bytes are still on the way. */
export const AwaitedFiles = kind<{ _id: string; createdAt: Date }>('awaited_files')
export const ImportLogs = kind<ImportLogRecord>('importLogs', { indexes: ['fileId'] })
/** Imports that are not at their end yet, with how many rows are done. */
export const ImportJobs = kind<{ _id: string; userId: string; request: ImportRequest; done: number }>('import_jobs')
