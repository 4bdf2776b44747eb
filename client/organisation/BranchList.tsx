/*
 * Lists the branches in a table, with links to the stores and the legal entity of each. The object
 * describes the list, and `PlaceList` draws it: rows come from a subscription, their number from a
 * separate method.
 */
import { useSubscription } from 'client/platform/connection'
import { plainLink, plainLinks } from 'client/record/list/cells'
import { lastColumns, nameColumn, reachItem, textColumn } from 'client/record/places/columns'
import { PlaceList, type PlaceListProps } from 'client/record/places/PlaceList'
import type { BranchRow } from 'model/organisation/organisationMethods'
import { placePaths } from './placePaths'

const branchList: PlaceListProps<BranchRow> = {
  title: 'relBranch',
  module: 'settings',
  path: placePaths.branch,
  addPath: '/addbranch',
  keptUnder: 'branchesPerPage',
  // What `PlaceList` passes goes on unchanged, behind the name of the subscription.
  useRows: (...page) => useSubscription('allBranches', ...page),
  countMethod: 'count.branches',
  columns: [
    nameColumn(placePaths.branch),
    { key: 'stores', title: 'relStore', cell: ({ stores }) => plainLinks(placePaths.store, stores) },
    {
      key: 'legalEntity',
      title: 'legalEntity',
      // A branch without a legal entity gives an empty cell instead of a failing read of `_id`.
      cell: ({ legalEntity }) => legalEntity && plainLink(placePaths.legalEntity + legalEntity._id, legalEntity.name),
    },
    textColumn('code', 'suppliercode', 100),
    textColumn('phone', 'profile.phone'),
    textColumn('note', 'note'),
    textColumn('address', 'supplierAddress'),
    ...lastColumns,
  ],
  phoneItem: reachItem,
}

export const BranchList = () => <PlaceList {...branchList} />
