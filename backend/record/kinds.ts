import { type Guarded, kind } from 'backend/platform/kinds'
import type { ContactRecord } from 'model/contacts/contacts'
import { fold } from 'model/platform/letters'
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
import type { SavedFilter } from 'model/record/filters'
import type { ImportLogRecord, ImportRequest } from 'model/record/imports'
import type { CustomerKind } from 'model/record/recordKinds'

/** Contacts and companies are found by their addresses. */
export const addresses = ({ emails }: Partial<ContactRecord>) => (emails ?? []).map(({ value }) => fold(value ?? ''))

/** What was deleted and is still named: whoever saw it reads its name. Papers have the names of customers themselves. */
export interface FormerRecord extends Guarded {
  _id: string
  name?: string
  /** Calls and messages were with him. */
  customer?: CustomerKind
  /** His numbers and addresses. */
  ways?: string[]
  /** Those that nobody else had. Earlier versions named none: by the others, only his whole name makes him the same. */
  ownWays?: string[]
  /** The company that he worked for, and the deals and projects that named him. */
  records?: string[]
}
export const Former = kind<FormerRecord>('former', { guarded: true })
export const Tags = kind<TagRecord>('tags')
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
/**
 * What forms have sent lately, as it was: a repeated save is told from the id of somebody else's record by it. Its own id
 * is made of the kind and the id of the record.
 */
export const SentForms = kind<{ _id: string; userId: string; sentAt: Date; form: Record<string, unknown> }>(
  'sent_forms',
)
export const ImportLogs = kind<ImportLogRecord>('importLogs')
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
