import type { CompanyRecord } from 'model/companies/companies'
import type { ContactRecord } from 'model/contacts/contacts'
import type { DealRecord } from 'model/deals/deals'
import type { ProductRecord } from 'model/products/products'
import type { ProjectRecord } from 'model/projects/projects'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import type { TaskRecord } from 'model/tasks/tasks'
import { ClientCompanies, Contacts, Deals, type Kind, Products, Projects, Tasks } from './kinds'
import type { Me } from './me'

export interface RecordOf {
  contact: ContactRecord
  company: CompanyRecord
  deal: DealRecord
  project: ProjectRecord
  product: ProductRecord
  task: TaskRecord
}

/** Where the records lie that have lists, searches and cards. */
export const recordTables: { [Name in RecordKind]: Kind<RecordOf[Name]> } = {
  contact: Contacts,
  company: ClientCompanies,
  deal: Deals,
  project: Projects,
  product: Products,
  task: Tasks,
}

/** The record, if the person sees it at all. */
export const seenRecord = <Name extends RecordKind>(me: Me, kind: Name, id: string): RecordOf[Name] | undefined =>
  me.can(recordKinds[kind].module, 'show') ? me.get(recordTables[kind], id) : undefined
