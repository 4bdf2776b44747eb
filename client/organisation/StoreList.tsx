import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { nameCell, plainLink, sharedCell, textCell } from 'client/record/list/cells'
import { PlaceList, type PlaceListProps } from 'client/record/places/PlaceList'
import type { StoreRow } from 'model/organisation/organisationMethods'
import { displayTableDateTime } from 'model/platform/dates'
import { Fragment } from 'react'

const storeList: PlaceListProps<StoreRow> = {
  title: 'store',
  noneYet: 'noStoresYet',
  module: 'stores',
  path: '/store/',
  addPath: '/addstore',
  keptUnder: 'storesPerPage',
  useRows: (...page) => useSubscription('allStores', ...page),
  countMethod: 'count.stores',
  columns: [
    { key: 'name', title: 'suppliername', width: 220, cell: ({ _id, name }) => nameCell(`/store/${_id}`, name) },
    {
      key: 'branches',
      title: 'relBranch',
      cell: ({ branches }) =>
        branches.map(({ _id, name }, place) => (
          <Fragment key={_id}>
            {place > 0 && ', '}
            {plainLink(`/branch/${_id}`, name)}
          </Fragment>
        )),
    },
    { key: 'code', title: 'suppliercode', width: 100, cell: ({ code }) => textCell(code) },
    { key: 'phone', title: 'profile.phone', cell: ({ phone }) => textCell(phone) },
    { key: 'note', title: 'note', cell: ({ note }) => textCell(note) },
    { key: 'address', title: 'supplierAddress', cell: ({ address }) => textCell(address) },
    { key: 'responsibleUser', title: 'contact.cavabdeh', cell: sharedCell('responsibleUser') },
    {
      key: 'groupId',
      title: 'lead.kimgorebiler',
      cell: ({ groupId }) => textCell(groupId === 'none' ? t('company.herkes') : groupId),
    },
    {
      key: 'createdAt',
      title: 'formsCreatedDate',
      cell: ({ createdAt }) => textCell(displayTableDateTime(createdAt)),
    },
  ],
  phoneItem: ({ name, address = '', phone }) => ({ title: name, about: address, phone }),
}

export const StoreList = () => <PlaceList {...storeList} />
