import type { ColumnRow } from 'model/record/columnRows'
import { exported, type FieldKey } from 'model/record/fieldKeys'
import { type FilterField, ofDealsAndProjects, typed } from 'model/record/filterField'
import type { KindFacts } from 'model/record/recordKinds'
import { stagedColumns, stagedFieldKeys } from 'model/staged/staged'

/** What both sides know of a deal. */
export const dealKind = {
  module: 'deals',
  nameField: 'leadname',
  path: '/lead/',
  listPath: '/leads',
  addPath: '/leadadd',
  table: 'leads',
  customFields: 'leads',
  ownerField: 'lead_id',
  filterType: 'lead',
} as const satisfies KindFacts

export const dealColumns: ColumnRow[] = stagedColumns(
  { field: 'leadname', title: 'contact.sozlesme_ad' },
  {
    field: 'leadDate',
    sortBy: 'date',
  },
)

export const dealFieldKeys: FieldKey[] = stagedFieldKeys(exported('leadname', 'lead.sozlesme_ad'))

export const dealFilterFields: FilterField[] = [
  typed('leadname', 'contact.sozlesmeninadi', 'leadNameField'),
  ...ofDealsAndProjects,
]
