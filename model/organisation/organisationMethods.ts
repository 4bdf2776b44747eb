import { CountRecord } from 'model/accounts/frame'
import { TenantRecord } from 'model/accounts/tenant'
import { done, method, publication, sharedArgs } from 'model/platform/contract'
import { ChosenId, changesOf, Id, Ids, OptionalId, record } from 'model/platform/schema'
import { StoreRecord } from 'model/products/stores'
import { rowNames } from 'model/record/lists'
import { z } from 'zod'
import { BranchRecord, LegalEntityRecord, SupplierRecord } from './organisation'

// Places as their lists show them, with names in place of ids

const people = {
  responsibleUser: rowNames.responsibleUser,
  responsibleUserId: rowNames.responsibleUserId,
  groupId: rowNames.groupId,
}
const Named = record({ _id: Id, name: z.string() })
const common = { _id: true, name: true, code: true, phone: true, address: true, createdAt: true } as const

export const StoreRow = StoreRecord.pick({ ...common, note: true }).extend({
  ...people,
  branches: z.array(Named),
  settings: StoreRecord.shape.settings.pick({ active: true }),
})
export type StoreRow = z.infer<typeof StoreRow>

export const BranchRow = BranchRecord.pick({ ...common, note: true }).extend({
  ...people,
  stores: z.array(Named),
  legalEntity: Named.optional(),
  settings: BranchRecord.shape.settings.pick({ active: true }),
})
export type BranchRow = z.infer<typeof BranchRow>

export const LegalEntityRow = LegalEntityRecord.pick({
  _id: true,
  companyName: true,
  director: true,
  legalType: true,
  taxType: true,
  createdAt: true,
}).extend(people)
export type LegalEntityRow = z.infer<typeof LegalEntityRow>

export const SupplierRow = SupplierRecord.pick({ ...common, email: true }).extend(people)
export type SupplierRow = z.infer<typeof SupplierRow>

/** Places that are deleted whatever names them. */
const deletedPlaces = ['branch', 'legalEntity', 'supplier'] as const
export type DeletedPlace = (typeof deletedPlaces)[number]

/** So many rows a page, counted from 1. */
const page = sharedArgs(z.number().int().min(1).max(100), z.number().int().min(0))

/** The company's own fields as the methods call them. */
const CompanyFields = record({
  companyname: TenantRecord.shape.name.optional(),
  companytype: OptionalId,
  currency: ChosenId.optional(),
})
export type CompanyFields = z.infer<typeof CompanyFields>

export const organisationMethods = {
  /** A store with the same id is the same form sent again. */
  'add.store': method([StoreRecord], done),
  /** The branches that no longer go with it, and those that do from now on. */
  'edit.store': method([Id, changesOf(StoreRecord), Ids, Ids], done),
  /** Refused while anything lies there. */
  'delete.store': method([Id], done),
  'count.stores': method([], z.number()),
  'add.branch': method([BranchRecord], done),
  /** The stores that no longer go with it, and those that do from now on. */
  'edit.branch': method([Id, changesOf(BranchRecord), Ids, Ids], done),
  'delete.branch': method([Id], done),
  'count.branches': method([], z.number()),
  'add.legalEntity': method([LegalEntityRecord], done),
  'edit.legalEntity': method([Id, changesOf(LegalEntityRecord)], done),
  'delete.legalEntity': method([Id], done),
  'count.legalEntity': method([], z.number()),
  'add.supplier': method([SupplierRecord], done),
  'edit.supplier': method([Id, changesOf(SupplierRecord)], done),
  'delete.supplier': method([Id], done),
  'count.suppliers': method([], z.number()),
  /** What was changed of its fields and of its bank details, and the file of a new logo. */
  companyEdit: method([CompanyFields, TenantRecord.shape.bankRequisite.unwrap(), Id.nullable()], done),
  deleteCompanyLogo: method([], done),
}

export const organisationPublications = {
  getStore: publication([Id], { this_store: StoreRecord }),
  allStores: publication(page, { all_stores: StoreRow }),
  getBranch: publication([Id], { this_branch: BranchRecord }),
  allBranches: publication(page, { all_branches: BranchRow }),
  getLegalEntity: publication([Id], { this_legalEntity: LegalEntityRecord }),
  allLegalEntity: publication(page, { all_legalEntity: LegalEntityRow }),
  getSupplier: publication([Id], { this_supplier: SupplierRecord }),
  allSuppliers: publication(page, { all_suppliers: SupplierRow }),
  /** How many records of each kind name such a place, whoever sees them. */
  namedBy: publication([z.enum(deletedPlaces), Id], { named_by: CountRecord }),
}
