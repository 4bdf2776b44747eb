/*
 * Describes how a legal entity is shown, added, edited and removed. The place comes from a
 * subscription by its id, and the panels write into the paths of `LegalEntityRecord`. An edit
 * sends the id and the changes alone, since no field here links to other places.
 */
import { useSubscription } from 'client/platform/connection'
import { bankPanel, peoplePanel, typeField } from 'client/record/places/panels'
import type { PlaceSpec } from 'client/record/places/placeSpec'
import { LegalEntityRecord } from 'model/organisation/organisation'
import { NamedBy } from './NamedBy'
import { placePaths } from './placePaths'

/** The form of a firm that the company trades as. */
export const legalEntitySpec: PlaceSpec<typeof LegalEntityRecord, 'add.legalEntity', 'edit.legalEntity'> = {
  module: 'settings',
  path: placePaths.legalEntity,
  listPath: '/settings/sales?path=legalEntity',
  schema: LegalEntityRecord,
  title: 'newLegalEntity',
  removalTitle: 'deleteLegalEntity',
  formId: 'legalEntityForm',
  // Calls a hook, so it has to run during rendering.
  usePlace: id => useSubscription('getLegalEntity', id),
  nameField: 'companyName',
  panels: [
    {
      title: 'legalEntity',
      fields: [
        { path: 'companyName', id: 'companyName', label: 'entityCompanyName', isRequired: true, isWide: true },
        { path: 'director', id: 'director', label: 'entityDirector', isWide: true },
        typeField('legalType', 'legalType', 'entityType', 'legalType'),
        typeField('taxType', 'taxRegime', 'taxType', 'taxType'),
      ],
    },
    bankPanel,
    peoplePanel('Entity'),
  ],
  add: { method: 'add.legalEntity', args: entity => [entity] },
  edit: { method: 'edit.legalEntity', args: (id, changes) => [id, changes] },
  removeMethod: 'delete.legalEntity',
  // Shows the counts of those who name this entity before it is deleted.
  beforeRemoval: id => <NamedBy place="legalEntity" id={id} />,
}
