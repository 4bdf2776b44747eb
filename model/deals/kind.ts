/*
 * Gathers what shared record code needs to know of deals: rights, paths, table, columns and search
 * criteria. `as const satisfies` checks the object against `KindFacts` and still keeps its literal
 * types. The two lists below put the deal's own name together with fields that come from shared
 * modules.
 */
import { exported, type FieldKey } from 'model/record/fieldKeys'
import { type FilterField, ofDealsAndProjects, typed } from 'model/record/filterField'
import type { KindFacts } from 'model/record/kindFacts'
import { stagedColumns, stagedFieldKeys, stagedFields } from 'model/staged/staged'
import { dealCriteria } from './criteria'

/** What both sides know of a deal. */
export const dealKind = {
  module: 'deals',
  rights: {
    type: 'leads',
    actions: 'show board add edit delete export',
    fields: `${stagedFields} lead_perc fail_reason fail_desc endDay contactSource`,
  },
  nameField: 'leadname',
  path: '/lead/',
  listPath: '/leads',
  addPath: '/leadadd',
  table: 'leads',
  settings: 'leadsTable',
  columns: stagedColumns({ field: 'leadname', title: 'contact.sozlesme_ad' }, { field: 'leadDate', sortBy: 'date' }),
  firstTable: { rowsPerPage: 10 },
  criteria: dealCriteria,
  customFields: 'leads',
  ownerField: 'lead_id',
  filterType: 'lead',
} as const satisfies KindFacts

export const dealFieldKeys: FieldKey[] = stagedFieldKeys(exported('leadname', 'lead.sozlesme_ad'))

/**
 * The name stands first; the spread copies the shared fields, so their own list stays unchanged.
 */
export const dealFilterFields: FilterField[] = [
  typed('leadname', 'contact.sozlesmeninadi', 'leadNameField'),
  ...ofDealsAndProjects,
]
