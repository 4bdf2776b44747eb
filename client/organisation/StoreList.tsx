/*
 * Lists the stores in a table, with links to the branches that each belongs to. `PlaceList` does
 * the drawing from this description, taking rows from a subscription and their number from
 * `count.stores`. It has a text of its own for when there are no stores yet.
 */
import { useSubscription } from 'client/platform/connection'
import { plainLinks } from 'client/record/list/cells'
import { lastColumns, nameColumn, reachItem, textColumn } from 'client/record/places/columns'
import { PlaceList, type PlaceListProps } from 'client/record/places/PlaceList'
import type { StoreRow } from 'model/organisation/organisationMethods'
import { placePaths } from './placePaths'

const storeList: PlaceListProps<StoreRow> = {
  title: 'store',
  noneYet: 'noStoresYet',
  module: 'stores',
  path: placePaths.store,
  addPath: '/addstore',
  keptUnder: 'storesPerPage',
  // The arguments come from `PlaceList` and are handed on in the same order.
  useRows: (...page) => useSubscription('allStores', ...page),
  countMethod: 'count.stores',
  columns: [
    nameColumn(placePaths.store),
    { key: 'branches', title: 'relBranch', cell: ({ branches }) => plainLinks(placePaths.branch, branches) },
    textColumn('code', 'suppliercode', 100),
    textColumn('phone', 'profile.phone'),
    textColumn('note', 'note'),
    textColumn('address', 'supplierAddress'),
    ...lastColumns,
  ],
  phoneItem: reachItem,
}

export const StoreList = () => <PlaceList {...storeList} />
