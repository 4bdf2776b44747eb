/*
 * Lets the user search products by several criteria, tick lines across the results and hand the
 * ticked ones back to the caller. The filter holds what is typed; a search copies it into the
 * criteria, and these together with a growing limit drive the subscription. The products found are
 * turned into offered lines, where one product can stand for several. Ticks are kept by line key
 * and cleared whenever the filter changes, so they refer to the current search. Searching waits
 * until the lists behind the filter fields are ready.
 */
import { Button, Checkbox } from '@mantine/core'
import { useDebouncedCallback, useIntersection } from '@mantine/hooks'
import { IconAdjustmentsHorizontal, IconArrowBackUp, IconCheck, IconX } from '@tabler/icons-react'
import { useStillRows, useSubscription } from 'client/platform/connection'
import { centsText, numberText } from 'client/platform/numbers'
import { reasonOf } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { storesOfBranches } from 'client/record/fields/choices'
import { currencyName } from 'client/record/names'
import { FilterForm } from 'client/record/search/FilterForm'
import { FilterState } from 'client/record/search/filterState'
import { Dialog, DialogFoot } from 'client/ui/Dialog'
import { EmptyState } from 'client/ui/EmptyState'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import { lineKey, meantOf, type Offerable } from 'model/products/offerable'
import { totalOf } from 'model/products/stock'
import type { SearchCriteria } from 'model/record/criteria'
import { recordKinds } from 'model/record/recordKinds'
import { useEffect, useState } from 'react'
import styles from './ProductPickerDialog.module.css'
import { productSearch } from './search'

interface ProductPickerProps {
  opened: boolean
  onClose(): void
  /** The keys of what is among the lines already: it is not added once more. */
  chosen: readonly string[]
  /** `store` is the one that was looked into. */
  onFinish(picked: Offerable[], store: string): void
}

/** Finds products by whatever is known of them, and picks several at once. */
export const ProductPickerDialog = (props: ProductPickerProps) => {
  // Outlives the open dialog, so that the next products are looked for in the same way.
  const [filter] = useState(() => new FilterState(productSearch, 'dialog'))
  // The inner part gets the filter from here and keeps criteria, ticks and limit itself.
  return (
    <Dialog
      id="productSearchModal"
      opened={props.opened}
      onClose={props.onClose}
      size="min(96vw, 1200px)"
      title={t('modal_header_choose_product_with_search')}
    >
      <ProductPicker {...props} filter={filter} />
    </Dialog>
  )
}

/**
 * Both the first limit and the step by which it grows.
 */
const batch = 20

const ProductPicker = observer(function ProductPicker({
  onClose,
  chosen,
  onFinish,
  filter,
}: ProductPickerProps & { filter: FilterState<typeof productSearch> }) {
  // Their documents are not read here; what counts is that they are loaded before a default store
  // is chosen.
  const lists = [
    useSubscription('getBranchesForSelect'),
    useSubscription('getStoresForSelect'),
    useSubscription('tags'),
  ]
  // Undefined until the first search, which keeps the product subscription switched off.
  const [criteria, setCriteria] = useState<SearchCriteria<'product'>>()
  const [limit, setLimit] = useState(batch)
  // Holds keys from lineKey and not product ids, the same kind that the chosen prop brings.
  const [ticked, setTicked] = useState<ReadonlySet<string>>(new Set())
  // Serves as the key of the filter form: each increase makes React build the form anew, so its
  // inputs start from the reset filter.
  const [resets, setResets] = useState(0)
  /** On a phone, where the products would lie below a long way of fields. */
  const [isFilterOpen, setFilterOpen] = useState(false)
  // Passing false instead of a name leaves the subscription idle while there are no criteria.
  const found = useSubscription(criteria ? 'ModalTableProducts' : false, criteria, limit)
  useStillRows(found.keepStill)
  // The observed element stands below the table, and the margin reports it slightly before it
  // comes into view.
  const end = useIntersection({ rootMargin: '30px' })

  const search = () => setCriteria(filter.criteria())
  // Waits for a pause of 250 ms in typing, so that a word leads to one search and not to one for
  // each letter.
  const searchSoon = useDebouncedCallback(search, 250)
  // Begins with the first store of the branches, or with no store if there is none, and searches
  // at once.
  function start() {
    filter.startWith({ store: storesOfBranches()[0]?.value })
    search()
  }
  const areListsReady = lists.every(({ ready }) => ready)
  // Runs again when the lists become ready. A store already in the filter means that it was used
  // before, so the search repeats it as it stands; otherwise the defaults are set first.
  useEffect(() => {
    if (!areListsReady) return
    if (filter.values.store) search()
    else start()
  }, [areListsReady])

  const { name = '', barcode = '', code = '' } = criteria ?? {}
  // The typed name, barcode and code go along as one text, so that meantOf can pick the lines of a
  // product that were meant. The number of lines can therefore differ from the number of products.
  const offered = found.docs.flatMap(product => meantOf(product, `${name} ${barcode} ${code}`))
  /** The end of the table is in sight, and there may be more. */
  const isWanting = !!end.entry?.isIntersecting && !found.isChanging && found.docs.length >= limit
  // Grows the limit once each time isWanting turns true. With 20 products at a limit of 20 it
  // becomes 40; if 40 then arrive and the end is still in sight, it becomes 60. If only 33 arrive,
  // fewer than the limit, there is nothing more to fetch and it stops.
  useEffect(() => {
    if (isWanting) setLimit(limit => limit + batch)
  }, [isWanting])

  // Goes through the offered lines and not through the ticks, so the result keeps the order of the
  // table and carries whole items. Lines that the caller already has are left out even when
  // ticked.
  function finish() {
    const picked = offered.map(item => [lineKey(item), item] as const)
    onFinish(
      picked.flatMap(([key, item]) => (ticked.has(key) && !chosen.includes(key) ? item : [])),
      String(filter.values.store),
    )
    onClose()
  }
  function tick(id: string) {
    // Works on a copy, because React notices a new set but not a change inside the old one.
    const others = new Set(ticked)
    // Delete answers false when the key was not there, so one call both removes a tick and tells
    // whether to add one.
    if (!others.delete(id)) others.add(id)
    setTicked(others)
  }

  return (
    <>
      <div className={styles.columns}>
        <Button
          variant="default"
          className={styles.toggle}
          aria-expanded={isFilterOpen}
          leftSection={<IconAdjustmentsHorizontal />}
          onClick={() => setFilterOpen(!isFilterOpen)}
        >
          {t('search.param')}
        </Button>
        <div className={styles.filter} data-open={isFilterOpen || undefined}>
          <h3 className={styles.heading}>{t('search.param')}:</h3>
          <FilterForm
            key={resets}
            filter={filter}
            onChange={() => {
              // Cleared at once and not after the pause, since the lines ticked so far may be
              // missing from the next result.
              setTicked(new Set())
              searchSoon()
            }}
          />
          <Button
            variant="default"
            leftSection={<IconArrowBackUp />}
            onClick={() => {
              setTicked(new Set())
              setResets(resets + 1)
              // Searches without the pause, as a reset is a single click.
              start()
            }}
          >
            {t('table.reset')}
          </Button>
        </div>
        <div className={`modalDataScrool show-loading ${found.isChanging ? 'data-loading' : ''} ${styles.products}`}>
          <table className={styles.table}>
            <thead>
              <tr>
                <th>{t('choose')}</th>
                <th>{t('product.mehsulunAdi')}</th>
                <th className={styles.number}>{t('product.count')}</th>
                <th className={`${styles.number} ${styles.extra}`}>{t('lowSalePrice')}</th>
                <th className={styles.number}>{t('product.price')}</th>
                <th className={styles.extra}>{t('product.statusActive')}</th>
              </tr>
            </thead>
            <tbody>
              {offered.map(item => (
                <ProductLine
                  key={lineKey(item)}
                  item={item}
                  store={filter.values.store}
                  isTicked={ticked.has(lineKey(item))}
                  onTick={() => tick(lineKey(item))}
                />
              ))}
            </tbody>
          </table>
          {found.docs.length === 0 &&
            (found.ready ? (
              <EmptyState text={found.error ? reasonOf(found.error) : t('table.emptyTable')} />
            ) : (
              <SkeletonRows count={8} />
            ))}
          <div ref={end.ref} />
        </div>
      </div>
      <DialogFoot>
        <Button onClick={finish}>{t('profile.bitir')}</Button>
      </DialogFoot>
    </>
  )
})

interface ProductLineProps {
  item: Offerable
  /** Whose stock is shown; without one that has it, all stores together. */
  store: unknown
  /**
   * Kept by the parent, because the ticks must survive outside the single line until the dialog is
   * finished.
   */
  isTicked: boolean
  onTick(): void
}

const ProductLine = observer(function ProductLine({ item, store, isTicked, onTick }: ProductLineProps) {
  const { _id, parentId, name, type, lowSalePrice, price, currency, stores = [] } = item
  // Empty when the line has no row for the chosen store; all its stores are then used for both the
  // count and the active state.
  const here = stores.filter(row => row.store === store)
  const rows = here.length > 0 ? here : stores
  // A line without any store rows counts as active, otherwise it could not be ticked. With several
  // rows one active store is enough.
  const active = rows.length === 0 || rows.some(row => row.active)
  // Services lie in no store, and who may not see the stock gets no counts.
  const count = type !== 0 && rows[0]?.count !== undefined ? totalOf(rows) : undefined
  // Capitalised because JSX takes a lowercase name for an HTML element.
  const State = active ? IconCheck : IconX
  // A variant links to the card of its parent, in a new tab so that the search and the ticks stay.
  // Prices are compared with undefined, so a price of 0 is still shown while a missing one leaves
  // the cell empty.
  return (
    <tr>
      <td>
        <Checkbox
          id={`check${lineKey(item)}`}
          aria-label={name}
          checked={isTicked}
          disabled={!active}
          onChange={onTick}
        />
      </td>
      <td>
        <a href={recordKinds.product.path + (parentId ?? _id)} target="_blank" rel="noopener">
          {name}
        </a>
      </td>
      <td className={styles.number}>{count === undefined ? '' : numberText(count)}</td>
      <td className={`${styles.number} ${styles.extra}`}>
        {lowSalePrice === undefined ? '' : centsText(lowSalePrice)}
      </td>
      <td className={styles.number}>{price === undefined ? '' : `${centsText(price)} ${currencyName(currency)}`}</td>
      <td className={styles.extra}>
        <State
          size={16}
          stroke={2}
          className={active ? styles.active : styles.inactive}
          aria-label={t(active ? 'fields.yes' : 'fields.no')}
        />
      </td>
    </tr>
  )
})
