/*
 * Lists the legal entities, with the names of their legal and tax types in the current language.
 * Rows hold just the ids of these types, so the cells look the names up in collections that the
 * list subscribes to beside its rows.
 */
import { LegalType, TaxType } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { language } from 'client/platform/texts'
import { nameCell, textCell } from 'client/record/list/cells'
import { lastColumns, textColumn } from 'client/record/places/columns'
import { PlaceList, type PlaceListProps } from 'client/record/places/PlaceList'
import type { LegalEntityRow } from 'model/organisation/organisationMethods'
import { placePaths } from './placePaths'

const legalEntityList: PlaceListProps<LegalEntityRow> = {
  title: 'legalEntities',
  module: 'settings',
  path: placePaths.legalEntity,
  addPath: '/addlegalentity',
  keptUnder: 'legalEntitiesPerPage',
  // The two dictionaries feed the lookups in the cells below. Only the last subscription is
  // returned, as it alone brings rows.
  useRows(...page) {
    useSubscription('legalTypes', language.current)
    useSubscription('taxTypes', language.current)
    return useSubscription('allLegalEntity', ...page)
  },
  countMethod: 'count.legalEntity',
  columns: [
    {
      key: 'companyName',
      title: 'entityCompanyName',
      width: 240,
      cell: ({ _id, companyName }) => nameCell(placePaths.legalEntity + _id, companyName),
    },
    textColumn('director', 'entityDirector'),
    {
      key: 'legalType',
      title: 'entityType',
      // A type that isn't found, as before its dictionary has arrived, gives `undefined` instead
      // of failing.
      cell: ({ legalType = '' }) => textCell(LegalType.get(legalType)?.name),
    },
    { key: 'taxType', title: 'taxType', cell: ({ taxType = '' }) => textCell(TaxType.get(taxType)?.name) },
    ...lastColumns,
  ],
  // On a phone an entity without a director gets an empty second text.
  phoneItem: ({ companyName, director = '' }) => ({ title: companyName, about: director }),
}

export const LegalEntityList = () => <PlaceList {...legalEntityList} />
