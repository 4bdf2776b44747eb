import { ActionIcon } from '@mantine/core'
import { IconX } from '@tabler/icons-react'
import { showAlert } from 'client/platform/alerts'
import { Branches, Stores, Taxes } from 'client/platform/collections'
import { amountText, numberText, readAmount, typedAmount, typedCents } from 'client/platform/numbers'
import { shortageText } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { dictionaries, named } from 'client/record/fields/choices'
import { currencyName } from 'client/record/names'
import { AmountField } from 'client/ui/AmountField'
import { SelectField } from 'client/ui/SelectField'
import { keepFocus } from 'client/ui/typing'
import { isSame } from 'live/merge'
import { observer } from 'mobx-react-lite'
import { isForeign, largestCount, type OfferItem } from 'model/deals/offers'
import { branchOf, lineKey, type Offerable } from 'model/products/offerable'
import { useRef, useState } from 'react'
import { isShort, itemOf, type OfferLine, stockIn, withStock, withTotal } from './lines'
import styles from './OfferLines.module.css'
import { LineName, Missing, taxText } from './OfferTable'

/** Nobody pays less than nothing. */
const isNothing = (typed: string) => !typed.trim() || readAmount(typed)! < 0

function theirsText(theirs: OfferItem | null) {
  if (!theirs) return t('offer.removedMeanwhile')
  const { count = 1, price, total } = theirs
  return t('offer.changedMeanwhile', { line: `${numberText(count)} × ${amountText(price)} = ${amountText(total)}` })
}

interface LineFieldsProps {
  line: OfferLine
  /** The product as it is now, where the person may see it. */
  now?: Offerable
  currency: string
  suffix?: string
  isLatest: boolean
  /** What becomes of the line; nothing: it goes. */
  onChange(line: OfferLine, changed?: OfferLine): void
}

/** One line of an offer, with its place, count, price and tax. */
export const LineFields = observer(function LineFields(props: LineFieldsProps) {
  const { now, currency, suffix = '', isLatest, onChange } = props
  const line = withStock(props.line, now)
  const {
    count,
    price,
    tax_type = '',
    percent,
    total,
    store = '',
    branch = '',
    stores = [],
    lowSalePrice,
    theirs,
  } = line
  /** The line as it was before somebody began to type its count. */
  const kept = useRef(line)
  const [refusal, setRefusal] = useState<string>()
  /** The press on "Save" that left the field has brought the refusal: it must not save the old count at once. */
  const isNews = useRef(false)
  const foreign = isForeign(line, { currency }) && { theirs: currencyName(line.currency), ours: currencyName(currency) }
  const branches = Branches.find().filter(({ settings }) => settings?.stores?.includes(store))

  const id = (field: string) => `${lineKey(line)}${field}${suffix}`
  function change(changed: OfferLine) {
    setRefusal(undefined)
    // A field that writes "8" as "8.00" when it is left has not decided anything.
    onChange(line, { ...changed, theirs: isSame(itemOf(changed), itemOf(line)) ? theirs : undefined })
  }

  function leaveCount(field: HTMLInputElement): boolean {
    const typed = readAmount(count) ?? 1
    const wanted = Math.max(1, typed)
    const isLacking = isShort(line, wanted)
    if (!isLacking && count !== typedAmount(wanted)) onChange(line, withTotal(line, { count: typedAmount(wanted) }))
    if (!isLacking && typed === wanted) return !isNews.current
    isNews.current = true
    const read = () => {
      isNews.current = false
    }
    for (const next of ['pointerdown', 'keydown']) addEventListener(next, read, { once: true, capture: true })
    if (isLacking) {
      showAlert('danger', t('notEnoughProductInThisStore'))
      onChange(line, kept.current)
      setRefusal(t('offer.countIsBack', { stock: stockIn(line, store)?.count, kept: kept.current.count }))
    } else setRefusal(t('offer.leastCount'))
    // Whoever left the field is taken back: the next digit replaces the count.
    requestAnimationFrame(() => {
      field.focus()
      field.select()
    })
    return false
  }

  function moveTo(store: string) {
    const wanted = readAmount(count) ?? 1
    if (!isShort(line, wanted, store)) return change({ ...line, store, branch: branchOf(Branches.find(), store) })
    showAlert('danger', t('notEnoughProductInThisStore'))
    const left = stockIn(line, store)?.count ?? 0
    setRefusal(shortageText({ store: Stores.get(store)?.name ?? '', left, wanted }))
  }

  return (
    <fieldset
      className={`leadAddProductList ${styles.line}`}
      aria-label={line.name}
      data-foreign={!!foreign || undefined}
    >
      <div className={styles.product}>
        <LineName
          line={line}
          hasPage={!!now}
          foreign={foreign ? foreign.theirs : undefined}
          hasPlace={stores.length === 0}
        />
        {stores.length > 0 && (
          <div className={styles.places}>
            <SelectField
              id={id('chosenProductStore')}
              className="select_store"
              aria-label={t('store')}
              size="xs"
              value={store}
              onChange={moveTo}
              choices={stores.flatMap(({ store, count }) => {
                const name = Stores.get(store)?.name
                // The number first: a long name is cut off.
                const stock = count === undefined ? '' : `${numberText(count)} · `
                return name ? { value: store, label: stock + name } : []
              })}
            />
            {branches.length > 0 && (
              <SelectField
                id={id('chosenProductBranch')}
                className="select_branch"
                aria-label={t('branch')}
                size="xs"
                value={branch}
                onChange={branch => change({ ...line, branch })}
                choices={branches.map(named)}
              />
            )}
          </div>
        )}
      </div>
      <AmountField
        id={id('count')}
        className={`productCount ${styles.field}`}
        label={t('product.count')}
        autoFocus={isLatest}
        value={count}
        error={refusal}
        isCount
        max={largestCount}
        onFocus={({ currentTarget }) => {
          kept.current = line
          currentTarget.select()
        }}
        onChange={count => change(withTotal(line, { count }))}
        onLeave={leaveCount}
      />
      <AmountField
        id={id('amount')}
        className={`productPrice ${styles.field}`}
        label={t('product.price')}
        hasCents
        value={price}
        error={foreign && t('offer.otherCurrency', foreign)}
        // What is typed anew is meant in the currency of the offer.
        onChange={price => change(withTotal({ ...line, currency }, { price }))}
        onLeave={() => {
          if (isNothing(price)) change(withTotal(line, { price: typedCents() }))
          return true
        }}
      />
      <SelectField
        id={id('taxType')}
        className={`productTax ${styles.field}`}
        label={t('product.vergi_novu')}
        // Today's rate can be chosen beside the one that the line has had so far.
        value={Taxes.get(tax_type)?.percent === percent ? tax_type : `${tax_type} ${percent}`}
        prompt={{ value: '', label: t('product.vergisiz') }}
        nameOfMissing={taxText(line)}
        choices={dictionaries.tax.choices()}
        onChange={tax_type => change(withTotal(line, { tax_type }))}
      />
      <AmountField
        id={id('total')}
        className={`productTotal ${styles.field}`}
        label={t('product_total')}
        hasCents
        value={total}
        onChange={total => change({ ...line, total })}
        onLeave={() => {
          if (isNothing(total)) change({ ...line, total: typedCents() })
          return true
        }}
      />
      <ActionIcon
        className={`deleteChoosen ${styles.remove}`}
        aria-label={`${t('delete')}: ${line.name}`}
        title={t('delete')}
        onMouseDown={keepFocus}
        onClick={() => onChange(line)}
      >
        <IconX />
      </ActionIcon>
      {!refusal && <Missing line={itemOf(line)} now={now} />}
      {theirs !== undefined && <p className={styles.theirs}>{theirsText(theirs)}</p>}
      {!!lowSalePrice && (
        <p className={styles.hint}>
          {`* ${t('lowSalePrice')}: ${amountText(lowSalePrice)} ${currencyName(now?.currency ?? line.currency)}`}
        </p>
      )}
    </fieldset>
  )
})
