/*
 * Describes how a branch is shown, added, edited and removed; the list's add page, the branch page
 * and the dialog share this spec. The dialogs for a new store or legal entity come through
 * `adding`, which imports them when needed. A direct import would close a circle, because
 * `AddPlaces` imports this spec.
 */
import { Stores } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { named } from 'client/record/fields/choices'
import { DictionarySelect } from 'client/record/fields/selects'
import { LinkRows } from 'client/record/places/LinkRows'
import { activeField, contactPanel, peoplePanel, reachPanel } from 'client/record/places/panels'
import { changedLinks, type PlaceSpec } from 'client/record/places/placeSpec'
import { BranchRecord } from 'model/organisation/organisation'
import { addingLegalEntity, addingStore } from './adding'
import { NamedBy } from './NamedBy'
import { placePaths } from './placePaths'

/**
 * Subscribes to the stores and reads them from the local collection, sorted by name. Until they
 * arrive the choices are empty. It is handed to `LinkRows` as a hook, not as a list.
 */
function useStores() {
  useSubscription('getStoresForSelect')
  return Stores.find({}, { sort: { name: 1 } }).map(named)
}

/** The form of a branch. */
export const branchSpec: PlaceSpec<typeof BranchRecord, 'add.branch', 'edit.branch'> = {
  module: 'settings',
  path: placePaths.branch,
  listPath: '/settings/sales?path=branch',
  schema: BranchRecord,
  title: 'newBranch',
  removalTitle: 'deleteBranch',
  classes: { add: 'addDataBranch', edit: 'editData', remove: 'delData' },
  usePlace: id => useSubscription('getBranch', id),
  panels: [
    reachPanel('branch', { name: 'name', code: 'code', phone: 'phoneB', address: 'address', note: 'note' }),
    {
      title: 'branchSettings',
      fields: [
        {
          path: 'settings.legalEntity',
          id: 'legalEntity',
          label: 'legalEntity',
          isWide: true,
          // `field` is spread last, so what the form passes wins over a prop of the same name set
          // here.
          input: field => (
            <DictionarySelect
              of="legalEntity"
              className="selectpicker_entity changeLegalEntitySelect"
              label={t('legalEntity')}
              path={placePaths.legalEntity}
              canAdd
              adding={addingLegalEntity}
              {...field}
            />
          ),
        },
        {
          path: 'settings.stores',
          label: 'relStore',
          isWide: true,
          isPageOnly: true,
          start: [],
          // Without the right to add stores there is no dialog for a new one, though existing
          // stores can still be linked. A missing value becomes an empty list.
          input: ({ value, onChange }) => (
            <LinkRows
              label="relStore"
              prompt="choose_relStore"
              path={placePaths.store}
              names={{ more: 'addMoreStore', select: 'changeStoreSelect', plus: 'setStoreId', remove: 'removeRelOne' }}
              useChoices={useStores}
              adding={can('stores', 'add') ? addingStore : undefined}
              value={value || []}
              onChange={onChange}
            />
          ),
        },
        activeField('branchStatus'),
      ],
    },
    contactPanel(),
    peoplePanel('Branch'),
  ],
  add: { method: 'add.branch', args: branch => [branch] },
  edit: {
    method: 'edit.branch',
    // Links to stores travel as further arguments after the id and the changes. `changedLinks`
    // gets the stores in `seen` and the changed ones, which are `undefined` when no setting was
    // changed.
    args: (id, changes, seen) => [id, changes, ...changedLinks(seen.settings.stores, changes.settings?.stores)],
  },
  removeMethod: 'delete.branch',
  // Tells before the deletion how many others name this branch.
  beforeRemoval: id => <NamedBy place="branch" id={id} />,
}
