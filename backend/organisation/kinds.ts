import { kind } from 'backend/platform/kinds'
import type { BranchRecord, LegalEntityRecord, SupplierRecord } from 'model/organisation/organisation'
import type { StoreRecord } from 'model/products/stores'

export const Stores = kind<StoreRecord>('stores', { guarded: true })
export const Branches = kind<BranchRecord>('branches', { guarded: true })
export const LegalEntities = kind<LegalEntityRecord>('legalEntity', { guarded: true })
export const Suppliers = kind<SupplierRecord>('suppliers', { guarded: true })
