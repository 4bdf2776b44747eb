/*
 * A dialog that adds a supplier, with a spec of its own that can add but neither edit nor remove.
 * What is typed into the panels is checked by the schema and goes to `add.supplier` as its single
 * argument.
 */
import type { AddingProps } from 'client/record/entries/addingTo'
import { AddPlaceDialog } from 'client/record/places/PlacePages'
import { bankPanel, contactPanel, peoplePanel } from 'client/record/places/panels'
import type { PlaceSpec } from 'client/record/places/placeSpec'
import { SupplierRecord } from 'model/organisation/organisation'

/**
 * None of these panels has a field for the legal requisites, so the schema puts an empty object
 * where they are left out. The cast keeps the type that `PlaceSpec` is given, since a default
 * changes the schema's type.
 */
const supplierSpec: PlaceSpec<typeof SupplierRecord, 'add.supplier', never> = {
  module: 'settings',
  path: '/supplier/',
  schema: SupplierRecord.extend({
    legalRequisite: SupplierRecord.shape.legalRequisite.default({}),
  }) as unknown as typeof SupplierRecord,
  title: 'newSupplier',
  panels: [
    {
      title: 'supplier',
      fields: [
        { path: 'name', id: 'suppliername', label: 'suppliername', isRequired: true },
        { path: 'code', id: 'code', label: 'suppliercode' },
        { path: 'phone', id: 'phoneSupplier', label: 'profile.phone' },
        { path: 'email', id: 'email', label: 'profile.email' },
        { path: 'address', id: 'address', label: 'supplierAddress' },
      ],
    },
    contactPanel(),
    bankPanel,
    peoplePanel(),
  ],
  add: { method: 'add.supplier', args: supplier => [supplier] },
}

export const AddSupplier = (props: AddingProps) => (
  <AddPlaceDialog id="supplierAddModal" spec={supplierSpec} {...props} />
)
