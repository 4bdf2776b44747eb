import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord } from 'model/contacts/contacts'
import { DealRecord } from 'model/deals/deals'
import { mostFound } from 'model/platform/codes'
import { method, publication } from 'model/platform/contract'
import { Id, openObject } from 'model/platform/schema'
import { ProductRecord } from 'model/products/products'
import { z } from 'zod'

/** What the search page looks through, one kind of record at a time. */
const SearchType = z.enum(['contact', 'companies', 'leads', 'product'])
export type SearchType = z.infer<typeof SearchType>

/** Its keys depend on the type: the rules read it with the criteria of that kind of record. */
const Criteria = openObject()

const Count = z.number().int().min(0).max(mostFound)

// What the cards show. Fields that the person may not see are missing.

const known = { _id: Id }
const reach = { createdAt: true, emails: true, phones: true } as const

export const FoundContact = ContactRecord.pick({ contactname: true, ...reach })
  .partial()
  .extend(known)
export const FoundCompany = CompanyRecord.pick({ companyname: true, ...reach })
  .partial()
  .extend(known)
export const FoundDeal = DealRecord.pick({ leadname: true, createdAt: true }).partial().extend(known)
export const FoundProduct = ProductRecord.pick({
  name: true,
  type: true,
  price: true,
  sale_price: true,
  currency: true,
})
  .partial()
  .extend({ ...known, count: z.number().optional() })

export const searchMethods = {
  /** How many fit in all. */
  searchMainDatasCount: method([Criteria, SearchType, Count, Count, Count], z.number()),
}

export const searchPublications = {
  /** The newest that fit, as many of each kind as asked for; only the list of the type has any. */
  searchMainDatas: publication([Criteria, SearchType, Count, Count, Count, Count], {
    contact_data: FoundContact,
    companies_data: FoundCompany,
    leads_data: FoundDeal,
    product_datas: FoundProduct,
  }),
}
