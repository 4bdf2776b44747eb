import { done, method, publication } from 'model/platform/contract'
import { Id, Ids } from 'model/platform/schema'
import { searchOf } from 'model/record/criteria'
import { exportOf } from 'model/record/exports'
import { pageArgs, rowNames, Selected } from 'model/record/lists'
import { isNameOf, Typed, withReach } from 'model/record/pickers'
import { z } from 'zod'
import { CompanyRecord, NewCompanyRecord } from './companies'
import { companyCardMethods, companyCardPublications } from './companyCard'

/** A client company as the list shows it. */
export const CompanyRow = CompanyRecord.pick({
  companyname: true,
  voen: true,
  phones: true,
  emails: true,
  social: true,
  web_site: true,
  createdAt: true,
})
  .partial()
  .extend({
    _id: Id,
    ...rowNames,
    contactCategory: z.string().optional(),
    /** The names of the people who work there, as far as the person may see them. */
    contacts: z.array(z.string()).optional(),
  })
export type CompanyRow = z.infer<typeof CompanyRow>

/** What a form shows of a company that may be the one being typed. Fields that the person may not see are missing. */
export const SimilarCompanyRow = CompanyRecord.pick({ companyname: true, phones: true, emails: true })
  .partial()
  .extend({ _id: Id })
export type SimilarCompanyRow = z.infer<typeof SimilarCompanyRow>

export const CompanyNameRow = CompanyRecord.pick({ ...withReach, voen: true })
  .partial()
  .extend({ _id: Id, companyname: z.string() })
export type CompanyNameRow = z.infer<typeof CompanyNameRow>

export const companyMethods = {
  ...companyCardMethods,
  /** A company with the same id is the same form sent again. */
  addCompanies: method([NewCompanyRecord], z.boolean()),
  /** Which companies may have the number or address that is being typed. */
  checkCompanyNumber: method([Typed], Ids),
  checkCompanyEmail: method([Typed], Ids),
  getSearchCompaniesCount: method([searchOf('company').optional()], z.number()),
  removeCompany: method([Id], done),
  /** Gives back how many are gone. */
  removeCompanies: method([Selected], z.number()),
  prepareExportDataCompany: exportOf('company'),
  checkCompanyIdandName: isNameOf,
}

export const companyPublications = {
  ...companyCardPublications,
  getCompanies: publication(pageArgs('company'), { organization: CompanyRow }),
  existCompanyName: publication([Typed], { companies_dublicate: SimilarCompanyRow }),
  subscribeExistCompanyName: publication([Ids], { organization: SimilarCompanyRow }),
  /** The companies that a typed text may mean. With a contact, the one that he works for comes first. */
  companiesNamesOnly: publication([Typed, Id.nullish()], { company_names: CompanyNameRow }),
}
