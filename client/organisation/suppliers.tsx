/*
 * Describes how a supplier is shown, added, edited and removed. The panels go from how to reach
 * him over contacts, legal and bank details to his people; the legal ones start folded. Adding
 * sends the whole record, editing the id and the changes. The path and the id of a field are
 * separate: the path says where its value lies in the record, as `legalRequisite.name` does for
 * `lName`.
 */
import { useSubscription } from 'client/platform/connection'
import { bankPanel, contactPanel, peoplePanel, reachPanel, typeField } from 'client/record/places/panels'
import type { PlaceSpec } from 'client/record/places/placeSpec'
import { SupplierRecord } from 'model/organisation/organisation'
import { NamedBy } from './NamedBy'
import { placePaths } from './placePaths'

/** The form of somebody whom the company buys from. */
export const supplierSpec: PlaceSpec<typeof SupplierRecord, 'add.supplier', 'edit.supplier'> = {
  module: 'settings',
  path: placePaths.supplier,
  listPath: '/settings/sales?path=supplier',
  schema: SupplierRecord,
  title: 'newSupplier',
  removalTitle: 'deleteSupplier',
  formId: 'supplierForm',
  classes: { add: 'addSupplier', edit: 'editSupplier', remove: 'delSupplier' },
  // Subscribes to this one supplier; being a hook, it is called while rendering.
  usePlace: id => useSubscription('getSupplier', id),
  panels: [
    reachPanel('supplier', {
      name: 'suppliername',
      code: 'code',
      phone: 'phoneSupplier',
      email: 'email',
      address: 'address',
    }),
    contactPanel(),
    {
      title: 'legalProperties',
      isFolded: true,
      fields: [
        { path: 'legalRequisite.name', id: 'lName', label: 'pFullName', isWide: true },
        { ...typeField('legalRequisite.type', 'customerType', 'legalType', 'legalType'), isWide: true },
        { path: 'legalRequisite.address', id: 'lAddress', label: 'supplierAddress', isWide: true },
        {
          path: 'legalRequisite.noteAddress',
          id: 'lNoteAddress',
          label: 'noteForAddress',
          isLong: true,
          isWide: true,
        },
      ],
    },
    bankPanel,
    peoplePanel(),
  ],
  add: { method: 'add.supplier', args: supplier => [supplier] },
  edit: { method: 'edit.supplier', args: (id, changes) => [id, changes] },
  removeMethod: 'delete.supplier',
  // Says how many others name the supplier, before he is deleted.
  beforeRemoval: id => <NamedBy place="supplier" id={id} />,
}
