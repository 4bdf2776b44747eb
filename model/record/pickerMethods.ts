import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord } from 'model/contacts/contacts'
import { DealRecord } from 'model/deals/deals'
import { method, publication } from 'model/platform/contract'
import { Id } from 'model/platform/schema'
import { ProductRecord } from 'model/products/products'
import { ProjectRecord } from 'model/projects/projects'
import { z } from 'zod'

/** What somebody looks for, as he types it. */
export const Typed = z.string().max(500)

/** Fields that the person may not see are missing. */
const nameOnly = { _id: true, groupId: true } as const
const reach = { phones: true, emails: true } as const

export const ContactNameRow = ContactRecord.pick({ ...nameOnly, ...reach, company: true })
  .partial()
  .extend({
    _id: Id,
    contactname: z.string(),
    companyname: z.string().optional(),
    /** The company's tax number. */
    companyvoen: z.string().optional(),
    /** He works for a company already. */
    connected: z.boolean(),
  })
export type ContactNameRow = z.infer<typeof ContactNameRow>

export const CompanyNameRow = CompanyRecord.pick({ ...nameOnly, ...reach, voen: true })
  .partial()
  .extend({ _id: Id, companyname: z.string() })
export type CompanyNameRow = z.infer<typeof CompanyNameRow>

export const DealNameRow = DealRecord.pick({ ...nameOnly, leadname: true })
export type DealNameRow = z.infer<typeof DealNameRow>

export const ProjectNameRow = ProjectRecord.pick({ ...nameOnly, projectname: true })
export type ProjectNameRow = z.infer<typeof ProjectNameRow>

/** All that a line of an offer takes over from the product. */
export const ProductNameRow = ProductRecord.pick({
  ...nameOnly,
  name: true,
  barcode: true,
  type: true,
  price: true,
  sale_price: true,
  lowSalePrice: true,
  currency: true,
  tax_type: true,
  trackInventory: true,
  allowMinusInventory: true,
  multiVariant: true,
  stores: true,
  variants: true,
})
  .partial()
  .extend({ _id: Id, name: z.string() })
export type ProductNameRow = z.infer<typeof ProductNameRow>

/** Whether a visible record has this id and this name; a changed or emptied text gives up the choice. */
const isNameOf = method([Id, Typed], z.boolean())

export const pickerMethods = {
  checkContactIdandName: isNameOf,
  checkCompanyIdandName: isNameOf,
  checkLeadIdandName: isNameOf,
  checkProjectIdandName: isNameOf,
  checkProductIdandName: isNameOf,
}

/** The records that a typed text may mean, the likeliest first. */
export const pickerPublications = {
  /** With a company, only the people who work there. */
  contactNamesOnly: publication([Typed, Id.nullish()], { contact_names: ContactNameRow }),
  /** With a contact, the company that he works for comes first. */
  companiesNamesOnly: publication([Typed, Id.nullish()], { company_names: CompanyNameRow }),
  leadNamesOnly: publication([Typed], { lead_names: DealNameRow }),
  projectNamesOnly: publication([Typed], { project_names: ProjectNameRow }),
  /** By name or barcode. */
  productNamesOnly: publication([Typed], { product_names: ProductNameRow }),
}
