/*
 * Shows in which stores a product lies, how much is there and whether it is sold from there. The
 * panel turns the stores of the form into rows, and a row is a select, a plain name, or a name
 * with its amount and switch, depending on whether its store is chosen and whether the product has
 * variants. No state is kept here: what is typed goes to the form, and the rows are drawn again
 * from what the form then holds. The amount and the switch are a component of their own because
 * the dialog for the stock of one variant uses them too.
 */
import { ActionIcon, Button, Checkbox, Switch } from '@mantine/core'
import { IconHistory, IconX } from '@tabler/icons-react'
import { Stores } from 'client/platform/collections'
import { connection, useSubscription } from 'client/platform/connection'
import { readAmount } from 'client/platform/numbers'
import { can, canSee } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { NoneYet } from 'client/record/fields/NoneYet'
import { placeText } from 'client/record/names'
import { AddRowButton } from 'client/ui/AddRowButton'
import { AmountField } from 'client/ui/AmountField'
import { Panel } from 'client/ui/Panel'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import type { StoreChoice } from 'model/record/dictionaryMethods'
import { Link } from 'react-router'
import type { StockLine } from './goods'
import styles from './ProductForm.module.css'
import type { OpenProductForm } from './useProductForm'

/**
 * Stands in while the form has no store, so that there is a select to begin with. The form does
 * not hold this row: `chooseStore` in goods.ts finds `newStores` empty then and starts it with the
 * chosen store.
 */
const emptyLine: StockLine = { store: '', count: '0', active: true, isNew: true }

/** The stores that hold the product. With variants, each of those has quantities of its own. */
export const StockPanel = observer(function StockPanel({ form }: { form: OpenProductForm }) {
  const { product, values, field } = form
  // StoreRow asks by this same name whether the stores have arrived, so the two must stay alike.
  useSubscription('getStoresForSelect')
  const { trackInventory, multiVariant } = values
  const lines = form.stores.length > 0 ? form.stores : [emptyLine]
  // A store that has a row is not offered again. Rows use the store as their key and the typed
  // stock is filed under it, so a store may stand in one row only.
  const left = Stores.find().filter(({ _id }) => !lines.some(({ store }) => store === _id))
  // Only one row may wait for its store. `chooseStore` replaces each empty entry of `newStores`,
  // so two waiting rows would both become the chosen store.
  const canGrow = left.length > 0 && lines.every(({ store }) => store)
  return (
    <Panel
      title={
        <span className={styles.stockTitle}>
          {t('product.anbar')}
          <Switch
            id="trackInventory"
            name="trackInventory"
            label={t('trackInventory')}
            checked={trackInventory}
            onChange={field('trackInventory').onChange}
          />
        </span>
      }
      actions={
        product &&
        canSee('products', 'count') && (
          <Button
            component={Link}
            to={`/productHistory/${product._id}`}
            variant="subtle"
            color="gray"
            leftSection={<IconHistory />}
          >
            {t('viewProductHistory')}
          </Button>
        )
      }
    >
      {trackInventory && (
        <>
          {!multiVariant && (
            <div className={`${styles.stockHead} ${styles.stockColumns}`} aria-hidden>
              <span>{t('oneStore')}</span>
              <span>{t('size_amount')}</span>
              <span>{t('product.statusActive')}</span>
            </div>
          )}
          <ul className={multiVariant ? styles.storeNames : styles.stock}>
            {lines.map(line => (
              <StoreRow key={line.store} form={form} line={line} left={left} isOnly={lines.length === 1} />
            ))}
          </ul>
          <div className={styles.stockFoot}>
            {canGrow ? <AddRowButton id="addMoreStore" what={t('oneStore')} onClick={form.addStore} /> : <span />}
            <Checkbox
              id="allowMinusInventory"
              label={t('allowSellingOutOfStock')}
              checked={values.allowMinusInventory}
              onChange={field('allowMinusInventory').onChange}
            />
          </div>
        </>
      )}
    </Panel>
  )
})

interface StoreRowProps {
  form: OpenProductForm
  line: StockLine
  /** Stores that no row has yet. */
  left: StoreChoice[]
  /**
   * The last row stays, so there is no button to remove it.
   */
  isOnly: boolean
}

const StoreRow = observer(function StoreRow({ form, line, left, isOnly }: StoreRowProps) {
  const { store, isNew } = line
  const { multiVariant, allowMinusInventory } = form.values
  const known = Stores.get(store)
  // The row may be drawn before its store is in the collection.
  const name = known ? placeText(known) : '…'
  // An empty collection means that there are no stores only once the list has arrived; before that
  // the hint would show while loading.
  const hasNone = connection.hasArrived('getStoresForSelect') && Stores.count() === 0
  // Only a row added in this form can go: `removeStore` filters `newStores` and does not touch
  // stored rows.
  const removal = isNew && !isOnly && (
    <ActionIcon aria-label={`${t('delete')}: ${name}`} onClick={() => form.removeStore(store)}>
      <IconX />
    </ActionIcon>
  )
  // Comes before the check for variants, because a product with variants needs its new store
  // chosen as well.
  if (!store)
    return (
      <li className={multiVariant ? styles.newName : styles.stockColumns}>
        <SelectField
          id="selectStore"
          className={`select_store ${styles.store}`}
          aria-label={t('choose_store')}
          prompt={{ value: '', label: t('choose_store') }}
          choices={left.map(store => ({ value: store._id, label: placeText(store) }))}
          value=""
          onChange={chosen => form.chooseStore('', chosen)}
          error={
            hasNone && (
              <NoneYet
                text={t('noStoresYet')}
                first={can('stores', 'add') && { to: '/addstore', label: t('newStore') }}
              />
            )
          }
        />
        {removal}
      </li>
    )
  // With variants the amounts belong to each variant and are typed in the StockDialog of
  // VariantsPanel, so the name is enough here.
  if (multiVariant)
    return (
      <li className={styles.storeName}>
        {name}
        {removal}
      </li>
    )
  return (
    <li className={styles.stockColumns}>
      <span className={styles.store}>{name}</span>
      <StockFields
        storeName={name}
        line={line}
        mayLack={allowMinusInventory}
        onChange={typed => form.changeStock(store, typed)}
      />
      {removal}
    </li>
  )
})

interface StockFieldsProps {
  storeName: string
  line: StockLine
  /** More may be sold than there is. */
  mayLack?: boolean
  /**
   * Carries only the field that was touched. If the switch alone is pressed, `count` stays
   * undefined in the draft, and `movedStock` then leaves the store out.
   */
  onChange(typed: { count?: string; active?: boolean }): void
}

/**
 * Without `mayLack` a typed amount below zero becomes '0', so '-5' is passed on as '0'. Text that
 * cannot be read counts as 0 in that check and is passed on as it was typed.
 */
export const StockFields = observer(function StockFields({
  storeName,
  line,
  mayLack = false,
  onChange,
}: StockFieldsProps) {
  const { store, count, active } = line
  return (
    <>
      {canSee('products', 'count') !== false && (
        <AmountField
          id={`productCount${store}`}
          className={`productCount ${styles.count}`}
          aria-label={`${t('size_amount')}, ${storeName}`}
          placeholder="0"
          isCount
          value={count}
          onChange={count => onChange({ count: !mayLack && (readAmount(count) ?? 0) < 0 ? '0' : count })}
        />
      )}
      <Switch
        id={`productStatus${store}`}
        className="changeProductStatus"
        aria-label={`${t('product.statusActive')}, ${storeName}`}
        checked={active}
        onChange={event => onChange({ active: event.currentTarget.checked })}
      />
    </>
  )
})
