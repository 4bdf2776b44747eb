import { method, publication } from 'model/platform/contract'
import { changesOf, Id, Ids, record } from 'model/platform/schema'
import { StoreRecord } from 'model/products/stores'
import { rowNames } from 'model/record/lists'
import { z } from 'zod'
import { SupplierRecord } from './organisation'

/** A store as the list shows it, with names in place of ids. */
export const StoreRow = StoreRecord.pick({
  _id: true,
  name: true,
  code: true,
  phone: true,
  note: true,
  address: true,
  createdAt: true,
}).extend({
  responsibleUser: rowNames.responsibleUser,
  responsibleUserId: rowNames.responsibleUserId,
  groupId: rowNames.groupId,
  branches: z.array(record({ _id: Id, name: z.string() })),
})
export type StoreRow = z.infer<typeof StoreRow>

const done = z.literal(true)

export const organisationMethods = {
  /** A store with the same id is the same form sent again. */
  'add.store': method([StoreRecord], done),
  /** The branches that no longer go with it, and those that do from now on. */
  'edit.store': method([Id, changesOf(StoreRecord), Ids, Ids], done),
  /** Refused while anything lies there. */
  'delete.store': method([Id], done),
  'count.stores': method([], z.number()),
  'add.supplier': method([SupplierRecord], done),
}

export const organisationPublications = {
  getStore: publication([Id], { this_store: StoreRecord }),
  /** So many rows a page, counted from 1. */
  allStores: publication([z.number().int().min(1).max(100), z.number().int().min(0)], { all_stores: StoreRow }),
}
