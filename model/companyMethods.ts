import { z } from 'zod'
import { CompanyRecord } from './companies'
import { method, publication } from './contract'
import { searchOf } from './criteria'
import { pageOf, rowNames, Selected } from './lists'
import { Id } from './schema'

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

export const companyMethods = {
  getSearchCompaniesCount: method([searchOf('company').optional()], z.number()),
  removeCompany: method([Id], z.literal(true)),
  /** Gives back how many are gone. */
  removeCompanies: method([Selected], z.number()),
}

export const companyPublications = { getCompanies: publication(pageOf('company'), { organization: CompanyRow }) }
