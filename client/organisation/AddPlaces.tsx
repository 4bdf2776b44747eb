/*
 * Dialogs that add a store, a branch, a legal entity or a supplier on top of whatever is open.
 * Each ties one spec to `AddPlaceDialog` under its own id. `adding` loads them by the names of
 * these exports, so a renamed export has to be renamed there too.
 */
import type { AddingProps } from 'client/record/entries/addingTo'
import { AddPlaceDialog } from 'client/record/places/PlacePages'
import { branchSpec } from './branches'
import { legalEntitySpec } from './legalEntities'
import { storeSpec } from './stores'
import { supplierSpec } from './suppliers'

export const AddStore = (props: AddingProps) => <AddPlaceDialog id="storeAddModal" spec={storeSpec} {...props} />
export const AddBranch = (props: AddingProps) => <AddPlaceDialog id="branchAddModal" spec={branchSpec} {...props} />
export const AddLegalEntity = (props: AddingProps) => (
  <AddPlaceDialog id="LegalEntityAddModal" spec={legalEntitySpec} {...props} />
)
export const AddSupplier = (props: AddingProps) => (
  <AddPlaceDialog id="supplierAddModal" spec={supplierSpec} {...props} />
)
