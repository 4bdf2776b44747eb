/*
 * Keeps one local `Collection` per name in a map shared by the whole module. `collectionNamed`
 * makes a collection when its name is first asked for and returns that same object afterwards. The
 * connection is given this function to find collections by name, and the constants below call it
 * while the module loads, so what arrives under a name is what screens read through the constant.
 * Names listed in `translated` also get a reader that puts the texts of the current language over
 * an entry's own.
 */
import { Collection } from 'live/client/Collection'
import type { Document } from 'live/selector'
import type { CountRecord } from 'model/accounts/frame'
import type { UserAccessRecord } from 'model/accounts/groupAccess'
import type { TenantRow } from 'model/accounts/tenant'
import type { ColleagueRow, OwnUser } from 'model/accounts/users'
import type { NotificationRecord } from 'model/activity/notifications'
import type { WidgetRecord } from 'model/dashboards/widgets'
import type { PipelineRecord, PlanningPipelineRecord } from 'model/deals/pipelines'
import type { FinanceCategoryRecord } from 'model/finance/finance'
import type { UserWazzupSettings } from 'model/messaging/whatsappSettings'
import { alphabetKey } from 'model/platform/letters'
import type { CountryRecord, CurrencyRecord, LanguageRecord, TranslatedRecord } from 'model/platform/reference'
import type { CustomFieldSettings } from 'model/record/customFields'
import type {
  FailReasonRecord,
  NamedRecord,
  ProductCategoryRecord,
  ProductOptionRecord,
  TagRecord,
  TaxRecord,
  ValueRecord,
} from 'model/record/dictionaries'
import type {
  BranchName,
  LegalEntityName,
  NameRow,
  ReportName,
  StoreChoice,
  UserGroupRow,
} from 'model/record/dictionaryMethods'
import type { UserSipSettings } from 'model/telephony/sipSettings'
import { language } from './texts'

/**
 * Nothing here removes or replaces an entry, so the exported constants stay valid. This map and
 * `translated` must stand above those constants, which use both as soon as the module is
 * evaluated.
 */
const collections = new Map<string, Collection>()

/** Their entries are read in the current language. */
const translated = new Set(['contact_category', 'industries', 'customertype', 'taxtype', 'legaltype'])

/**
 * Builds a new object and leaves the stored entry as it is. With `{ name: 'Retail', i18n: { de: {
 * name: 'Handel' } } }`, the language `de` gives `{ name: 'Handel' }`. For `fr` the spread of
 * undefined adds nothing and `Retail` stays, as does any field that a translation lacks.
 */
function inLanguage(entry: Document): Document {
  const { i18n, ...own } = entry as TranslatedRecord
  return { ...own, ...i18n?.[language.current] }
}

/** The local collection that publications fill under this name. */
export function collectionNamed(name: string): Collection {
  // A second collection for the same name would split the data: one would be filled while screens
  // read the other.
  const known = collections.get(name)
  if (known) return known
  // `translated` is consulted only at this moment, so a name added to it later would not change a
  // collection that exists already.
  const collection = new Collection({ textOrder: alphabetKey, read: translated.has(name) ? inLanguage : undefined })
  collections.set(name, collection)
  return collection
}

/**
 * The cast is a promise to the compiler alone. Nothing compares documents with `Doc`, and a
 * misspelt name is no error: it just makes another collection.
 */
const collection = <Doc extends Document>(name: string) => collectionNamed(name) as unknown as Collection<Doc>

/** Colleagues with what everybody may know of them; the signed-in person's own document is whole. */
export const Users = collection<ColleagueRow & Partial<OwnUser>>('users')
/**
 * The rights are read from its first document, once the connection reports that `user_access` has
 * arrived.
 */
export const UserAccess = collection<UserAccessRecord>('user_access')
/** The company that the person works for. */
export const Tenants = collection<TenantRow>('companies')
export const SipSettings = collection<UserSipSettings>('userSipSettings')
export const WzSettings = collection<UserWazzupSettings>('userWzSettings')
export const Languages = collection<LanguageRecord>('languages')
export const Currencies = collection<CurrencyRecord>('currencies')
export const TotalReceivedEmailsCount = collection<CountRecord>('totalReceivedEmailsCount')
export const TotalMissedCallbacks = collection<CountRecord>('totalMissedCallbacks')
export const Notify_Navbar = collection<NotificationRecord>('notify_navbar')

// What forms, filters and cards choose from

export const Tags = collection<TagRecord>('tags')
/**
 * The string must match its entry in `translated` letter for letter, or the entries come
 * untranslated.
 */
export const Contact_Category = collection<TranslatedRecord>('contact_category')
export const Users_Contact_Categories_Local = collection<ValueRecord>('users_contact_categories_local')
export const Users_Companies_Categories = collection<ValueRecord>('users_companies_categories')
export const Users_Contact_Sources = collection<ValueRecord>('users_contact_sources')
export const User_Groups_Data = collection<UserGroupRow>('users_groups_data')
export const Fail_Reason = collection<FailReasonRecord>('fail_reason')
export const Pipelines = collection<PipelineRecord>('user_pipeline')
export const PlanningPipelines = collection<PlanningPipelineRecord>('user_planningPipeline')
export const ProductCategories = collection<ProductCategoryRecord>('productCategories')
export const ProductOptions = collection<ProductOptionRecord>('productOptions')
export const Taxes = collection<TaxRecord>('taxes')
export const Manufacturers = collection<NamedRecord>('manufacturer')
export const SizeTypes = collection<NamedRecord>('sizeTypes')
export const StoreTypes = collection<NamedRecord>('storeTypes')
export const Expense_Category = collection<FinanceCategoryRecord>('expense_category')
export const Income_Category = collection<FinanceCategoryRecord>('income_category')
export const Reports = collection<ReportName>('report')
export const Suppliers = collection<NameRow>('suppliers')
export const Branches = collection<BranchName>('branches')
export const Stores = collection<StoreChoice>('stores')
export const Countries = collection<CountryRecord>('countries')
export const Industries = collection<TranslatedRecord>('industries')
/**
 * Read as stored, unlike `legaltype` below, since `translated` does not list it.
 */
export const LegalEntity = collection<LegalEntityName>('legalEntity')
export const LegalType = collection<TranslatedRecord>('legaltype')
export const TaxType = collection<TranslatedRecord>('taxtype')
export const CustomerType = collection<TranslatedRecord>('customertype')

/** The cards that the person has made for his dashboard. */
export const Widgets = collection<WidgetRecord>('widgets')
/** The fields that the company has given to its records. */
export const User_Settings_Fields = collection<CustomFieldSettings>('users_settings_fields')
