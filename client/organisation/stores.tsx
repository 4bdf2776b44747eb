import { Switch } from '@mantine/core'
import { Branches } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import type { FieldProps } from 'client/record/fields/field'
import { DictionarySelect } from 'client/record/fields/selects'
import { LinkRows } from 'client/record/places/LinkRows'
import { contactPanel, peoplePanel } from 'client/record/places/panels'
import { changedLinks, type PlaceSpec } from 'client/record/places/placeSpec'
import { observer } from 'mobx-react-lite'
import { StoreRecord } from 'model/products/stores'

const BranchRows = observer(function BranchRows({ value, onChange }: Pick<FieldProps, 'value' | 'onChange'>) {
  useSubscription('getBranchesForSelect')
  return (
    <LinkRows
      label="relBranch"
      prompt="choose_relBranch"
      path="/branch/"
      addId="addMoreBranch"
      choices={Branches.find({}, { sort: { name: 1 } }).map(({ _id, name }) => ({ value: _id, label: name }))}
      value={value || []}
      onChange={onChange}
    />
  )
})

/** The form of a store. */
export const storeSpec: PlaceSpec<typeof StoreRecord, 'add.store', 'edit.store'> = {
  module: 'stores',
  path: '/store/',
  schema: StoreRecord,
  title: 'newStore',
  panels: [
    {
      title: 'oneStore',
      fields: [
        { path: 'name', id: 'name_store', label: 'suppliername', isRequired: true },
        { path: 'code', id: 'code_store', label: 'suppliercode' },
        { path: 'phone', id: 'phoneB_store', label: 'profile.phone' },
        { path: 'address', id: 'address_store', label: 'company.unvan' },
        { path: 'note', id: 'note_store', label: 'note', isLong: true },
      ],
    },
    {
      title: 'storeSettings',
      fields: [
        {
          path: 'settings.type',
          id: 'type_store',
          label: 'storeType',
          input: field => <DictionarySelect of="storeType" canAdd={can('settings', 'show')} {...field} />,
        },
        {
          path: 'settings.branches',
          id: 'branches_store',
          label: 'relBranch',
          isPageOnly: true,
          start: [],
          input: field => <BranchRows {...field} />,
        },
        {
          path: 'settings.active',
          id: 'storeStatus',
          label: 'product.statusActive',
          start: true,
          input: ({ id, value, onChange }) => (
            <Switch id={id} label={t('product.statusActive')} checked={value === true} onChange={onChange} />
          ),
        },
      ],
    },
    contactPanel('_store'),
    peoplePanel('_store'),
  ],
  add: { method: 'add.store', args: store => [store] },
  edit: {
    method: 'edit.store',
    args: (id, changes, seen) => [id, changes, ...changedLinks(seen.settings.branches, changes.settings?.branches)],
  },
}
