import { Switch } from '@mantine/core'
import { Branches } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import type { FieldProps } from 'client/record/add/addForm'
import { DictionarySelect, GroupSelect, PersonSelect } from 'client/record/fields/selects'
import { observer } from 'mobx-react-lite'
import { StoreRecord } from 'model/products/stores'
import { LinkRows } from './LinkRows'
import type { PlacePanel, PlaceSpec } from './placeSpec'

/** Whom one asks there. */
export const contactPanel = (suffix = ''): PlacePanel => ({
  title: 'relatedContact',
  fields: [
    { path: 'contactPerson.name', id: `cpname${suffix}`, label: 'company.contactad' },
    { path: 'contactPerson.phone', id: `cpphone${suffix}`, label: 'profile.phone' },
    { path: 'contactPerson.email', id: `cpemail${suffix}`, label: 'profile.email' },
    { path: 'contactPerson.note', id: `cpnote${suffix}`, label: 'note', isLong: true },
  ],
})

/** Who looks after it, and who can see it. */
export const peoplePanel = (suffix = ''): PlacePanel => ({
  title: 'other',
  fields: [
    {
      ...{ path: 'responsibleUser', id: `responsibleUser${suffix}`, label: 'contact.cavabdeh' },
      input: field => <PersonSelect prompt={{ value: '', label: t('contact.cavabdeh_sec') }} {...field} />,
    },
    {
      ...{ path: 'groupId', id: `groupId${suffix}`, label: 'lead.kimgorebiler', start: 'none' },
      input: field => <GroupSelect {...field} />,
    },
  ],
})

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
          ...{ path: 'settings.type', id: 'type_store', label: 'storeType' },
          input: field => <DictionarySelect of="storeType" canAdd={can('settings', 'show')} {...field} />,
        },
        {
          ...{ path: 'settings.branches', id: 'branches_store', label: 'relBranch', isPageOnly: true, start: [] },
          input: field => <BranchRows {...field} />,
        },
        {
          ...{ path: 'settings.active', id: 'storeStatus', label: 'product.statusActive', start: true },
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
    args(id, changes, before) {
      const linked = before.settings.branches ?? []
      const chosen = changes.settings ? (changes.settings.branches ?? []) : linked
      return [id, changes, linked.filter(each => !chosen.includes(each)), chosen.filter(each => !linked.includes(each))]
    },
  },
}
