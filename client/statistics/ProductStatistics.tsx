/*
 * Describes the statistics of products and services, with selects for type and store. Each select
 * appears only to those who may see that column, and writes its choice into the address. `read`
 * checks the same rights again before it puts type and store into the query, so that an address
 * typed by hand gets no further than the selects do.
 */
import { canSee } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { DictionarySelect } from 'client/record/fields/selects'
import { useFigureFilter } from 'client/record/figures/filter'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { productTypes } from 'model/platform/codes'
import { productRecords } from './records'
import { StatisticsPage } from './StatisticsPage'
import type { StatisticsSpec } from './statisticsSpec'

const { product, service } = productTypes
/**
 * Addresses hold text, so the code is compared as text. Anything but the code of a service, even
 * no `type` at all, means products.
 */
const typeIn = (address: URLSearchParams) => (address.get('type') === `${service}` ? service : product)

const Filter = observer(function Filter() {
  const { address, change } = useFigureFilter()
  return (
    <>
      {canSee('products', 'type') && (
        <SelectField
          id="dataType"
          aria-label={t('product.group')}
          title={t('product.group')}
          choices={[
            { value: `${product}`, label: t('product.item') },
            { value: `${service}`, label: t('product.service') },
          ]}
          value={`${typeIn(address)}`}
          onChange={type => change({ type })}
        />
      )}
      {canSee('products', 'stores') && (
        <DictionarySelect
          of="store"
          id="store"
          label={undefined}
          aria-label={t('oneStore')}
          title={t('oneStore')}
          prompt={{ value: '', label: t('choose_relStore') }}
          value={address.get('store') ?? ''}
          onChange={store => change({ store: store || undefined })}
        />
      )}
    </>
  )
})

const productStatistics = {
  title: 'menu.products',
  currency: 'any',
  Filter,
  // Whoever may see types gets products until services are chosen; for others type stays
  // undefined. A store that is absent, empty or not to be seen becomes an empty string.
  read: address => ({
    type: canSee('products', 'type') ? typeIn(address) : undefined,
    store: (canSee('products', 'stores') && address.get('store')) || '',
  }),
  tabs: [
    {
      id: 'all',
      text: 'statistics.all',
      of: 'products',
      feed: 'product_statistics',
      groups: ['by_authors', 'by_manufacturer'],
      records: productRecords,
    },
  ],
} as const satisfies StatisticsSpec<'product_statistics'>

/** Products and services that were added. */
export const ProductStatistics = () => <StatisticsPage spec={productStatistics} />
