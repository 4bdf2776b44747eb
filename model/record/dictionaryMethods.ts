import { CountRecord } from 'model/accounts/frame'
import { PipelineRecord, PlanningPipelineRecord } from 'model/deals/pipelines'
import { FinanceCategoryRecord, MerchantRecord, ReportRecord } from 'model/finance/finance'
import { BranchRecord, LegalEntityRecord } from 'model/organisation/organisation'
import { publication } from 'model/platform/contract'
import { CountryRecord, languageCodes, TranslatedRecord } from 'model/platform/reference'
import { Id, OptionalId } from 'model/platform/schema'
import { StoreRecord } from 'model/products/stores'
import { z } from 'zod'
import { CustomFieldSettings } from './customFields'
import {
  FailReasonRecord,
  NamedRecord,
  ProductCategoryRecord,
  ProductOptionRecord,
  TagRecord,
  TaxRecord,
  UserGroupRecord,
  ValueRecord,
} from './dictionaries'
import { Typed } from './pickers'

/** Translated lists are asked for again in each language. */
const Language = z.enum(languageCodes)

export const UserGroupRow = UserGroupRecord.pick({ _id: true, name: true })
export type UserGroupRow = z.infer<typeof UserGroupRow>

/** All that a list to choose from needs. */
const NameRow = UserGroupRow
export type NameRow = z.infer<typeof NameRow>

/** A branch with its stores, in their order. */
export const BranchName = NameRow.extend({ settings: BranchRecord.shape.settings.pick({ stores: true }) })
export type BranchName = z.infer<typeof BranchName>

/** Nothing is sold from one that is not active. */
export const StoreChoice = NameRow.extend({ settings: StoreRecord.shape.settings.pick({ active: true }) })
export type StoreChoice = z.infer<typeof StoreChoice>

export const LegalEntityName = LegalEntityRecord.pick({ _id: true, companyName: true })
export type LegalEntityName = z.infer<typeof LegalEntityName>

/** Several have one name: whose it is and when it begins tells them apart, for who may see that. */
const ReportName = ReportRecord.pick({ _id: true, title: true }).extend({
  responsibleUser: OptionalId,
  startDate: z.date().optional(),
})
export type ReportName = z.infer<typeof ReportName>

/** The lists that forms, filters and cards choose from and take names from. */
export const dictionaryPublications = {
  tags: publication([], { tags: TagRecord }),
  /** The categories that the service gives to everybody, for contacts and companies alike. */
  contactCategory: publication([Language], { contact_category: TranslatedRecord }),
  thisContactUserCategory: publication([], { users_contact_categories_local: ValueRecord }),
  thisCompaniesUserCategory: publication([], { users_companies_categories: ValueRecord }),
  thisContactSources: publication([], { users_contact_sources: ValueRecord }),
  user_group_settings: publication([], { users_groups_data: UserGroupRow }),
  thisLeadFailes: publication([], { fail_reason: FailReasonRecord }),
  pipelineAll: publication([], { user_pipeline: PipelineRecord }),
  planningPipelineAll: publication([], { user_planningPipeline: PlanningPipelineRecord }),
  'productCategory.all': publication([], { productCategories: ProductCategoryRecord }),
  /** They come in all languages, because the names of variants are made of them. */
  productOptions: publication([], { productOptions: ProductOptionRecord }),
  'tax.all': publication([], { taxes: TaxRecord }),
  'all.manufacturer': publication([], { manufacturer: NamedRecord }),
  'all.sizeTypes': publication([], { sizeTypes: NamedRecord }),
  'all.storeTypes': publication([], { storeTypes: NamedRecord }),
  expenseCategories: publication([], { expense_category: FinanceCategoryRecord }),
  incomeCategories: publication([], { income_category: FinanceCategoryRecord }),
  /** So many merchants from one place on, the newest first. */
  merchants: publication([z.number().int().min(1).max(100), z.number().int().min(0)], { merchant: MerchantRecord }),
  merchantCount: publication([], { merchantCount: CountRecord }),
  /** The merchants that a typed text may mean, but this one. */
  merchantsByName: publication([Typed, Id.optional()], { merchant_names: NameRow }),
  /** Those that the person may see, the newest first. */
  'all.reports.for.select': publication([], { report: ReportName }),
  'all.suppliers.for.select': publication([], { suppliers: NameRow }),
  getBranchesForSelect: publication([], { branches: BranchName }),
  /** The firms that the company trades as. */
  getLegalEntityForSelect: publication([], { legalEntity: LegalEntityName }),
  getStoresForSelect: publication([], { stores: StoreChoice }),
  /** All fields that the company has given to its records, those included that one's own group does not see. */
  customFieldsForGroup: publication([], { users_settings: CustomFieldSettings }),
  countries: publication([], { countries: CountryRecord }),
  industries: publication([Language], { industries: TranslatedRecord }),
  legalTypes: publication([Language], { legaltype: TranslatedRecord }),
  taxTypes: publication([Language], { taxtype: TranslatedRecord }),
  customerTypes: publication([Language], { customertype: TranslatedRecord }),
}
