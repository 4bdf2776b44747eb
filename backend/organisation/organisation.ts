import { Offers } from 'backend/deals/kinds'
import { replaceGonePlaces } from 'backend/deals/offers'
import { fillingPapers } from 'backend/deals/papers'
import { takeFiles } from 'backend/files/attachments'
import { fileOf } from 'backend/files/files'
import { answers, atMostOne, feeds } from 'backend/platform/answers'
import { Tenants } from 'backend/platform/kinds'
import { checkLinks, countUses, replacements } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { lasting } from 'backend/platform/portions'
import { Products } from 'backend/products/kinds'
import { keepName } from 'backend/record/former'
import { happened } from 'backend/record/happened'
import { CallError } from 'live/CallError'
import type { TenantRecord } from 'model/accounts/tenant'
import {
  BranchRow,
  type CompanyFields,
  type DeletedPlace,
  LegalEntityRow,
  organisationMethods,
  organisationPublications,
  StoreRow,
  SupplierRow,
} from 'model/organisation/organisationMethods'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { partOf } from 'model/platform/schema'
import { stockOf } from 'model/products/stock'
import { Branches, LegalEntities, Stores, Suppliers } from './kinds'
import { addPlace, deletion, editPlace, namesIn, placesPage } from './places'

export const organisationAnswers = answers(organisationMethods, {
  'add.store'(me, { settings: { branches = [], ...settings }, ...typed }) {
    addPlace(me.needs('stores', 'add'), Stores, { ...typed, settings })
    return linkBranches(me, typed._id, [], branches)
  },
  'edit.store'(me, id, { settings, ...changes }, removed, added) {
    // The two lists alone say which branches change.
    const { branches: _, ...changed } = settings ?? {}
    editPlace(me.needs('stores', 'edit'), Stores, id, { ...changes, settings: changed })
    return linkBranches(me, id, removed, added)
  },
  'delete.store': lasting('delete.store', (me, id: string) => {
    const store = me.needs('stores', 'delete').wants(Stores, id)
    const products = ['stores.store', 'variants.stores.store'].flatMap(path => me.table(Products).lookUp(path, id))
    if (products.some(product => stockOf(product).some(row => row.store === id && row.count !== 0)))
      throw new CallError('storeHasProduct')
    return {
      changes: () => replacements(me, Stores, id),
      last() {
        keepName(me, store)
        me.remove(Stores, id)
        return replaceGonePlaces(me, me.table(Offers).lookUp('products.store', id))
      },
    }
  }),
  'count.stores': me => me.needs('stores', 'show').count(Stores),
  'add.branch': (me, branch) => addPlace(me.needs('settings', 'show'), Branches, branch),
  'edit.branch'(me, id, { settings, ...changes }, removed, added) {
    const { stores: _, ...changed } = settings ?? {}
    editPlace(me.needs('settings', 'show'), Branches, id, { ...changes, settings: changed })
    return linkStores(me, id, removed, added)
  },
  'delete.branch': lasting('delete.branch', (me, id: string) => {
    const { changes, last } = deletion(me, Branches, id)
    return { changes, last: () => keepName(me, me.wants(Branches, id)) && last() }
  }),
  'count.branches': me => me.needs('settings', 'show').count(Branches),
  'add.legalEntity': (me, entity) => addPlace(me.needs('settings', 'show'), LegalEntities, entity),
  'edit.legalEntity': (me, id, changes) => editPlace(me.needs('settings', 'show'), LegalEntities, id, changes),
  'delete.legalEntity': lasting('delete.legalEntity', (me, id: string) => deletion(me, LegalEntities, id)),
  'count.legalEntity': me => me.needs('settings', 'show').count(LegalEntities),
  'add.supplier': (me, supplier) => addPlace(me.needs('settings', 'show'), Suppliers, supplier),
  'edit.supplier': (me, id, changes) => editPlace(me.needs('settings', 'show'), Suppliers, id, changes),
  'delete.supplier': lasting('delete.supplier', (me, id: string) => deletion(me, Suppliers, id)),
  'count.suppliers': me => me.needs('settings', 'show').count(Suppliers),
  companyEdit: lasting(
    'companyEdit',
    (me, typed: CompanyFields, bank: TenantRecord['bankRequisite'], logo: string | null) => {
      const { companyname, companytype, currency } = typed
      const before = me.needs('settings', 'show').tenant
      const { name, profile } = before
      const changes = {
        name: companyname ?? name,
        currency: currency ?? before.currency,
        profile: { ...profile, type: companytype ?? profile.type, logo: logo ?? profile.logo },
        bankRequisite: { ...before.bankRequisite, ...bank },
      }
      checkLinks(me, Tenants, changes, before)
      checkLogo(me, changes.profile.logo)
      return { changes: () => fillingPapers(me, { ...before, ...changes }), last: () => changeCompany(me, changes) }
    },
  ),
  deleteCompanyLogo(me) {
    const { profile } = me.needs('settings', 'show').tenant
    return changeCompany(me, { profile: { ...profile, logo: undefined } })
  },
})

export const organisationFeeds = feeds(organisationPublications, {
  getStore(me, id) {
    const found = me.needs('stores', 'show').get(Stores, id)
    const branches = branchesOf(me, id).map(({ _id }) => _id)
    return { this_store: atMostOne(found && { ...found, settings: { ...found.settings, branches } }) }
  },
  allStores: (me, rows, page) => ({
    all_stores: placesPage(me.needs('stores', 'show'), Stores, rows, page).map(store =>
      partOf(StoreRow, { ...store, ...namesIn(me, store), branches: branchesOf(me, store._id).map(named) }),
    ),
  }),
  // Of its links the person gets those that he sees.
  getBranch(me, id) {
    const found = me.needs('settings', 'show').get(Branches, id)
    if (!found) return { this_branch: [] }
    const legalEntity = legalEntityOf(me, found)?._id
    const stores = storesOf(me, found).map(({ _id }) => _id)
    return { this_branch: [{ ...found, settings: { ...found.settings, legalEntity, stores } }] }
  },
  allBranches: (me, rows, page) => ({
    all_branches: placesPage(me.needs('settings', 'show'), Branches, rows, page).map(branch => {
      const entity = legalEntityOf(me, branch)
      const legalEntity = entity && { _id: entity._id, name: entity.companyName }
      return partOf(BranchRow, {
        ...branch,
        ...namesIn(me, branch),
        stores: storesOf(me, branch).map(named),
        legalEntity,
      })
    }),
  }),
  getLegalEntity: (me, id) => ({ this_legalEntity: atMostOne(me.needs('settings', 'show').get(LegalEntities, id)) }),
  allLegalEntity: (me, rows, page) => ({
    all_legalEntity: placesPage(me.needs('settings', 'show'), LegalEntities, rows, page, 'companyName').map(entity =>
      partOf(LegalEntityRow, { ...entity, ...namesIn(me, entity) }),
    ),
  }),
  getSupplier: (me, id) => ({ this_supplier: atMostOne(me.needs('settings', 'show').get(Suppliers, id)) }),
  allSuppliers: (me, rows, page) => ({
    all_suppliers: placesPage(me.needs('settings', 'show'), Suppliers, rows, page).map(supplier =>
      partOf(SupplierRow, { ...supplier, ...namesIn(me, supplier) }),
    ),
  }),
  namedBy(me, place, id) {
    me.needs('settings', 'show')
    const counts = Object.entries(namersOf[place]).map(([_id, count]) => ({ _id, count: count(me, id) }))
    return { named_by: counts.filter(({ count }) => count > 0) }
  },
})

/** What loses a name when such a place is deleted. */
const namersOf: Record<DeletedPlace, Record<string, (me: Me, id: string) => number>> = {
  branch: {
    stores: (me, id) => me.get(Branches, id)?.settings.stores?.length ?? 0,
    offers: (me, id) => countUses(me, Branches, id, Offers),
  },
  legalEntity: { branches: (me, id) => countUses(me, LegalEntities, id, Branches) },
  supplier: { products: (me, id) => countUses(me, Suppliers, id, Products) },
}

// Branches name their stores, and nothing else says which go together

const branchesOf = (me: Me, storeId: string) => me.lookUp(Branches, 'settings.stores', storeId)
const storesOf = (me: Me, { settings: { stores = [] } }: Branch) => stores.flatMap(id => me.get(Stores, id) ?? [])
const legalEntityOf = (me: Me, { settings }: Branch) => me.get(LegalEntities, settings.legalEntity ?? '')
type Branch = NonNullable<(typeof Branches)['record']>

const named = ({ _id, name }: { _id: string; name: string }) => ({ _id, name })

function linkBranches(me: Me, storeId: string, removed: string[], added: string[]): true {
  for (const id of removed) if (me.get(Branches, id)) linkStores(me, id, [storeId], [])
  for (const id of added) linkStores(me, id, [], [storeId])
  return true
}

/** All others stay: those that somebody links meanwhile, and those that the person does not see. */
function linkStores(me: Me, branchId: string, removed: string[], added: string[]): true {
  const branch = me.wants(Branches, branchId)
  checkLinks(me, Branches, { settings: { stores: added } }, branch)
  const kept = (branch.settings.stores ?? []).filter(id => !removed.includes(id))
  return me.change(Branches, branchId, { settings: { ...branch.settings, stores: [...new Set([...kept, ...added])] } })
}

// The company itself

/** An upload that no record names yet is for whoever sent it. */
function checkLogo(me: Me, logo: string | undefined) {
  if (logo && logo !== me.tenant.profile.logo && fileOf(me, 'profile_images', logo)?.user_id !== me.id)
    throw new CallError(TolvanErrorReasons.noObjectFound)
}

function changeCompany(me: Me, changes: Partial<typeof me.tenant>): true {
  const before = me.tenant
  takeFiles(me, Tenants, before, { ...before, ...changes })
  me.change(Tenants, me.tenantId, changes)
  happened(me, { type: 'main_company', action: 'edit', name: changes.name ?? before.name })
  return true
}
