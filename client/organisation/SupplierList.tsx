/*
 * Lists the suppliers with how to reach them. The description is a constant outside the component,
 * so `PlaceList` gets the same columns and the same `useRows` at each render. Rows come from a
 * subscription, their number from `count.suppliers`.
 */
import { useSubscription } from 'client/platform/connection'
import { lastColumns, nameColumn, reachItem, textColumn } from 'client/record/places/columns'
import { PlaceList, type PlaceListProps } from 'client/record/places/PlaceList'
import type { SupplierRow } from 'model/organisation/organisationMethods'
import { placePaths } from './placePaths'

const supplierList: PlaceListProps<SupplierRow> = {
  title: 'suppliers',
  module: 'settings',
  path: placePaths.supplier,
  addPath: '/addsupplier',
  keptUnder: 'suppliersPerPage',
  // `useRows` calls a hook, so it may be called only while a component renders.
  useRows: (...page) => useSubscription('allSuppliers', ...page),
  countMethod: 'count.suppliers',
  columns: [
    nameColumn(placePaths.supplier),
    textColumn('code', 'suppliercode', 100),
    textColumn('phone', 'profile.phone'),
    textColumn('email', 'profile.email'),
    textColumn('address', 'supplierAddress'),
    ...lastColumns,
  ],
  phoneItem: reachItem,
}

export const SupplierList = () => <PlaceList {...supplierList} />
