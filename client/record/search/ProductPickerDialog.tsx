/*
 * Shows a filter form beside a table of products, lets several be ticked, and hands the ticked
 * ones to the caller. A change in the form clears the ticks and, after a short pause, takes new
 * criteria from the filter; these and a row limit feed one subscription, whose rows fill the
 * table. Scrolling near the end raises the limit. The filter belongs to the outer component, while
 * ticks, criteria and limit belong to the inner one. Nothing is searched before the lists of
 * branches, stores and tags are ready.
 */
import { Button, Checkbox } from '@mantine/core'
import { useDebouncedCallback } from '@mantine/hooks'
import { IconArrowBackUp, IconCheck, IconX } from '@tabler/icons-react'
import { useSubscription } from 'client/platform/connection'
import { numberText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { storesOfBranches } from 'client/record/fields/choices'
import { currencyName } from 'client/record/names'
import { Dialog } from 'client/ui/Dialog'
import { EmptyState } from 'client/ui/EmptyState'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import type { OfferedProduct } from 'model/products/productMethods'
import type { SearchCriteria } from 'model/record/criteria'
import { useEffect, useRef, useState } from 'react'
import { FilterForm } from './FilterForm'
import { FilterState } from './filterState'
import styles from './ProductPickerDialog.module.css'

/** A product that was picked: one piece, from the store and branch of the lines that it joins. */
export type PickedProduct = OfferedProduct & { count: number; branch?: string; store?: string }

interface ProductPickerProps {
  opened: boolean
  onClose(): void
  /** Products that are among the lines already: they are not added once more. */
  chosenIds: readonly string[]
  branch?: string
  store?: string
  onFinish(products: PickedProduct[]): void
}

/** Finds products by whatever is known of them, and picks several at once. */
export const ProductPickerDialog = (props: ProductPickerProps) => {
  // Outlives the open dialog, so that the next products are looked for in the same way.
  const [filter] = useState(() => new FilterState('product', 'dialog'))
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

const batch = 20

const ProductPicker = observer(function ProductPicker({
  onClose,
  chosenIds,
  branch,
  store,
  onFinish,
  filter,
}: ProductPickerProps & { filter: FilterState<'product'> }) {
  // The first search waits for these: the first store can be the default, and tag names are
  // matched against the known tags.
  const lists = [
    useSubscription('getBranchesForSelect'),
    useSubscription('getStoresForSelect'),
    useSubscription('tags'),
  ]
  const [criteria, setCriteria] = useState<SearchCriteria<'product'>>()
  const [limit, setLimit] = useState(batch)
  const [ticked, setTicked] = useState<ReadonlySet<string>>(new Set())
  const [resets, setResets] = useState(0)
  const found = useSubscription(criteria ? 'ModalTableProducts' : false, criteria, limit)
  const table = useRef<HTMLDivElement>(null)

  // Criteria are taken at an event and kept in state. Asked for while drawing, a name that no tag
  // has would get a new id each time and start the subscription over.
  const search = () => setCriteria(filter.criteria())
  // Changes at 0, 100 and 200 ms lead to one search, 250 ms after the last.
  const searchSoon = useDebouncedCallback(search, 250)
  function start() {
    filter.startWith({ store: store || storesOfBranches()[0]?.value })
    search()
  }
  const areListsReady = lists.every(({ ready }) => ready)
  useEffect(() => {
    if (!areListsReady) return
    // A filter that holds a store already is searched as it stands; only one without a store is
    // started first.
    if (filter.values.store) search()
    else start()
  }, [areListsReady])

  /** The end of the table is in sight, and there may be more. */
  function grow() {
    const { scrollHeight, scrollTop, clientHeight } = table.current!
    // With 900 px of rows, 470 scrolled and 400 in view, 30 are left, so a full limit of 20
    // becomes 40. If 33 products then come, 33 < 40 shows that there are no more. While the result
    // is changing, scrolling must not raise the limit again.
    if (scrollHeight - scrollTop - clientHeight > 30 || found.isChanging || found.docs.length < limit) return
    setLimit(limit + batch)
  }
  // Rows too few to fill the table give no scroll event, so the space is checked after each new
  // number of rows too.
  useEffect(grow, [found.docs.length])

  function finish() {
    const picked = found.docs.filter(({ _id }) => ticked.has(_id) && !chosenIds.includes(_id))
    // The spread comes first, so that the caller's branch and store and a count of 1 replace what
    // the product itself brought.
    onFinish(picked.map(product => ({ ...product, branch, store, count: 1 })))
    onClose()
  }
  function tick(id: string) {
    // React needs a new Set to see a change. delete tells whether the id was there: if so, the
    // tick is now gone; if not, it is added.
    const others = new Set(ticked)
    if (!others.delete(id)) others.add(id)
    setTicked(others)
  }

  return (
    <>
      <div className={styles.columns}>
        <div className={styles.filter}>
          <h3 className={styles.heading}>{t('search.param')}:</h3>
          <FilterForm
            key={resets}
            filter={filter}
            onChange={() => {
              setTicked(new Set())
              searchSoon()
            }}
          />
          <Button
            variant="default"
            leftSection={<IconArrowBackUp size={16} stroke={1.75} />}
            onClick={() => {
              setTicked(new Set())
              // The new key builds the form afresh, which drops half-typed text; start then
              // searches at once, without the pause.
              setResets(resets + 1)
              start()
            }}
          >
            {t('table.reset')}
          </Button>
        </div>
        <div
          ref={table}
          className={`modalDataScrool show-loading ${found.isChanging ? 'data-loading' : ''} ${styles.products}`}
          onScroll={grow}
        >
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
              {found.docs.map(product => (
                <ProductLine
                  key={product._id}
                  product={inStore(product, filter.values.store)}
                  isTicked={ticked.has(product._id)}
                  onTick={() => tick(product._id)}
                />
              ))}
            </tbody>
          </table>
          {found.docs.length === 0 &&
            (found.ready ? <EmptyState text={t('table.emptyTable')} /> : <SkeletonRows count={8} />)}
        </div>
      </div>
      <footer className={styles.foot}>
        <Button onClick={finish}>{t('profile.bitir')}</Button>
      </footer>
    </>
  )
})

/** What the chosen store has of it. A service lies in none. */
function inStore(product: OfferedProduct, store: unknown): OfferedProduct {
  const row = product.stores?.find(each => each.store === store)
  // A product of type 1 with count 50 and a row of 3 for this store shows 3; other types keep
  // their own count. Without a row the product stays as it is, and prices are not touched.
  return row ? { ...product, active: row.active, count: product.type === 1 ? row.count : product.count } : product
}

interface ProductLineProps {
  product: OfferedProduct
  isTicked: boolean
  onTick(): void
}

const ProductLine = observer(function ProductLine({ product, isTicked, onTick }: ProductLineProps) {
  const { _id, name, count, lowSalePrice, price, currency, active } = product
  const State = active ? IconCheck : IconX
  return (
    <tr>
      <td>
        <Checkbox id={`check${_id}`} aria-label={name} checked={isTicked} disabled={!active} onChange={onTick} />
      </td>
      <td>
        <a href={`/product/${_id}`} target="_blank" rel="noopener">
          {name}
        </a>
      </td>
      <td className={styles.number}>{amount(count)}</td>
      <td className={`${styles.number} ${styles.extra}`}>{amount(lowSalePrice)}</td>
      <td className={styles.number}>
        {amount(price)} ({currencyName(currency)})
      </td>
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

/**
 * An undefined value leaves the cell empty, while 0 is still written as a number.
 */
const amount = (value: number | undefined) => (value === undefined ? '' : numberText(value))
