/*
 * Describes how a store is shown, added, edited and removed. It mirrors the spec of a branch:
 * there stores are linked, here branches, and an edit from either side sends its links separately.
 * The dialog for a new branch is imported when needed, which keeps this module and `AddPlaces`
 * from importing each other directly.
 */
import { Branches } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { can } from 'client/platform/rights'
import { named } from 'client/record/fields/choices'
import { DictionarySelect } from 'client/record/fields/selects'
import { LinkRows } from 'client/record/places/LinkRows'
import { activeField, contactPanel, peoplePanel, reachPanel } from 'client/record/places/panels'
import { changedLinks, type PlaceSpec } from 'client/record/places/placeSpec'
import { StoreRecord } from 'model/products/stores'
import { addingBranch } from './adding'
import { placePaths } from './placePaths'

/**
 * Keeps the subscription and the read together, so whoever uses the hook gets choices sorted by
 * name that fill up once the branches arrive.
 */
function useBranches() {
  useSubscription('getBranchesForSelect')
  return Branches.find({}, { sort: { name: 1 } }).map(named)
}

/** The form of a store. */
export const storeSpec: PlaceSpec<typeof StoreRecord, 'add.store', 'edit.store'> = {
  module: 'stores',
  path: placePaths.store,
  listPath: '/stores',
  schema: StoreRecord,
  title: 'newStore',
  removalTitle: 'deleteStore',
  usePlace: id => useSubscription('getStore', id),
  panels: [
    reachPanel('oneStore', {
      name: 'name_store',
      code: 'code_store',
      phone: 'phoneB_store',
      address: 'address_store',
      note: 'note_store',
    }),
    {
      title: 'storeSettings',
      fields: [
        {
          path: 'settings.type',
          id: 'type_store',
          label: 'storeType',
          isWide: true,
          // Adding a store type hangs on the right to see the settings, not on a right to the
          // stores.
          input: field => <DictionarySelect of="storeType" canAdd={can('settings', 'show')} {...field} />,
        },
        {
          path: 'settings.branches',
          id: 'branches_store',
          label: 'relBranch',
          isWide: true,
          isPageOnly: true,
          start: [],
          // Branches belong to the settings, so that right decides whether a new one can be added
          // from here. A missing value is shown as no links.
          input: ({ value, onChange }) => (
            <LinkRows
              label="relBranch"
              prompt="choose_relBranch"
              path={placePaths.branch}
              names={{
                more: 'addMoreBranch',
                select: 'changeBranchSelect',
                plus: 'setBranchId',
                remove: 'removeRelBranchOne',
              }}
              useChoices={useBranches}
              adding={can('settings', 'show') ? addingBranch : undefined}
              value={value || []}
              onChange={onChange}
            />
          ),
        },
        activeField('storeStatus'),
      ],
    },
    contactPanel('_store'),
    peoplePanel('_store'),
  ],
  add: { method: 'add.store', args: store => [store] },
  edit: {
    method: 'edit.store',
    // The spread puts the result of `changedLinks` behind the id and the changes, so its order is
    // part of the call to `edit.store`.
    args: (id, changes, seen) => [id, changes, ...changedLinks(seen.settings.branches, changes.settings?.branches)],
  },
  removeMethod: 'delete.store',
}
