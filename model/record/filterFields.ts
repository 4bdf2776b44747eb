import { companyFilterFields } from 'model/companies/kind'
import { contactFilterFields } from 'model/contacts/kind'
import { dealFilterFields } from 'model/deals/kind'
import { projectFilterFields } from 'model/projects/kind'
import type { FilterField } from './filterField'
import type { FilterType } from './recordKinds'

/** What the filter editor offers for each kind of record, before the company's own fields. */
export const FieldsForFiltersTemplate: Record<FilterType, FilterField[]> = {
  contact: contactFilterFields,
  company: companyFilterFields,
  lead: dealFilterFields,
  project: projectFilterFields,
}
