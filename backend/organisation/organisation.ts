import { answers, atMostOne, feeds } from 'backend/platform/answers'
import { Branches, type Kind, Products, Stores, Suppliers, UserGroups, Users } from 'backend/platform/kinds'
import { checkLinks, takeOutEverywhere } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { store } from 'backend/record/newRecords'
import { CallError } from 'live/CallError'
import { fullName } from 'model/accounts/userHelpers'
import { organisationMethods, organisationPublications, type StoreRow } from 'model/organisation/organisationMethods'
import { partOf } from 'model/platform/schema'
import { stockOf } from 'model/products/stock'
import { StoreRecord } from 'model/products/stores'

export const organisationAnswers = answers(organisationMethods, {
  'add.store'(me, { settings: { branches = [], ...settings }, ...typed }) {
    store(me.needs('stores', 'add'), Stores, { ...typed, settings })
    return linkBranches(me, typed._id, [], branches)
  },
  'edit.store'(me, id, { settings, ...changes }, removed, added) {
    // The two lists alone say which branches change.
    const { branches: _, ...changed } = settings ?? {}
    editPlace(me.needs('stores', 'edit'), Stores, id, { ...changes, settings: changed })
    return linkBranches(me, id, removed, added)
  },
  'delete.store'(me, id) {
    me.needs('stores', 'delete').wants(Stores, id)
    const products = ['stores.store', 'variants.stores.store'].flatMap(path => me.table(Products).lookUp(path, id))
    if (products.some(product => stockOf(product).some(row => row.store === id && row.count !== 0)))
      throw new CallError('storeHasProduct')
    const others = <Row extends { store: string }>(rows: Row[] = []) => rows.filter(row => row.store !== id)
    for (const product of new Set(products))
      me.backend.store.database.put(me.table(Products), {
        ...product,
        stores: product.stores && others(product.stores),
        variants: product.variants?.map(variant => ({ ...variant, stores: others(variant.stores) })),
      })
    takeOutEverywhere(me, Stores, id)
    return me.remove(Stores, id)
  },
  'count.stores': me => me.needs('stores', 'show').count(Stores),
  'add.supplier': (me, supplier) => store(me.needs('settings', 'show'), Suppliers, supplier) && (true as const),
})

export const organisationFeeds = feeds(organisationPublications, {
  getStore(me, id) {
    const found = me.needs('stores', 'show').get(Stores, id)
    const branches = branchesOf(me, id).map(({ _id }) => _id)
    return { this_store: atMostOne(found && { ...found, settings: { ...found.settings, branches } }) }
  },
  allStores: (me, rows, page) => ({
    all_stores: pageOf(me.needs('stores', 'show'), Stores, rows, page).map(
      (store): StoreRow => ({
        ...partOf(StoreRecord, store),
        ...namesIn(me, store),
        branches: branchesOf(me, store._id).map(({ _id, name }) => ({ _id, name })),
      }),
    ),
  }),
})

// Branches name their stores, and nothing else says which go together

const branchesOf = (me: Me, storeId: string) => me.lookUp(Branches, 'settings.stores', storeId)

function linkBranches(me: Me, storeId: string, removed: string[], added: string[]): true {
  const change = (id: string, isLinked: boolean) => {
    const { settings } = me.wants(Branches, id)
    const others = (settings.stores ?? []).filter(each => each !== storeId)
    me.change(Branches, id, { settings: { ...settings, stores: isLinked ? [...others, storeId] : others } })
  }
  for (const id of removed) if (me.get(Branches, id)) change(id, false)
  for (const id of added) change(id, true)
  return true
}

// What the lists of stores, branches and suppliers have in common

interface Place {
  _id: string
  responsibleUser?: string
  groupId: string
}

/** Of fields that hold others only those change that were sent: two people may save at the same moment. */
function editPlace<Doc extends Place>(me: Me, kind: Kind<Doc>, id: string, sent: object): true {
  const before = me.wants(kind, id)
  const changes = Object.entries(sent).map(([name, value]) => {
    const stored = before[name as keyof Doc]
    return [name, isGroup(stored) && isGroup(value) ? { ...stored, ...value } : value]
  })
  const changed = Object.fromEntries(changes) as Partial<Doc>
  checkLinks(me, kind, changed, before)
  return me.change(kind, id, changed)
}

const isGroup = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value) && !(value instanceof Date)

const pageOf = <Doc extends Place>(me: Me, kind: Kind<Doc>, rows: number, page: number): Doc[] =>
  me.page(kind, { sort: { name: 1 } }, (Math.max(1, page) - 1) * rows, rows)

/** "none" is everybody, which the client says in its own words. */
function namesIn(me: Me, { responsibleUser = '', groupId }: Place) {
  const person = me.get(Users, responsibleUser)
  return {
    responsibleUser: person && fullName(person),
    responsibleUserId: person?._id,
    groupId: groupId === 'none' ? groupId : me.get(UserGroups, groupId)?.name,
  }
}
