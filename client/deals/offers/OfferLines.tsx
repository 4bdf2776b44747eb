/*
 * Edits the lines of an offer and shows their total. Products come in through the search field or
 * the picker dialog, and both ways end in add, which refuses duplicates and items that newLine
 * cannot turn into a line. The lines themselves belong to the form: they arrive as value, and
 * changes go back through onChange as functions on the current list. lineKey ties it all together,
 * as it identifies a line in the list, in the stock, in the search entries and as the latest one.
 */
import { ActionIcon } from '@mantine/core'
import { IconListSearch, IconSearch } from '@tabler/icons-react'
import { showAlert } from 'client/platform/alerts'
import { Branches } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { lazy } from 'client/platform/lazy'
import { amountText, centsText } from 'client/platform/numbers'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { type PickedRecord, RecordPicker, type Suggestion } from 'client/record/fields/RecordPicker'
import { currencyName } from 'client/record/names'
import { SteadyFields } from 'client/ui/SteadyFields'
import { useTyping } from 'client/ui/typing'
import { useSteady } from 'client/ui/useSteady'
import { observer } from 'mobx-react-lite'
import { isForeign, offerTotal } from 'model/deals/offers'
import { lineKey, meantOf, type Offerable, offerablesOf } from 'model/products/offerable'
import type { ProductNameRow } from 'model/products/productMethods'
import { useRef, useState } from 'react'
import { LineFields } from './LineFields'
import { itemOf, newLine, type OfferLine } from './lines'
import styles from './OfferLines.module.css'
import { LineHead, useStock } from './OfferTable'

// It comes after the lines, but before the first press.
const ProductPickerDialog = lazy(() => import('client/products/ProductPickerDialog'), 'ProductPickerDialog')

interface OfferLinesProps {
  value: readonly OfferLine[]
  /**
   * Takes a function from the old list to the new one, so that a change builds on the list as it
   * is then and not on the one of an earlier render.
   */
  onChange(change: (lines: OfferLine[]) => OfferLine[]): void
  /** The offer has it; prices in another one do not count, and stop the save. */
  currency: string
  /** Ends the ids of all fields, so that styles and scripts tell the form for changes from the one for a new offer. */
  suffix?: 'Edit'
}

/** The products and services of an offer, to be found, picked and priced. */
export const OfferLines = observer(function OfferLines({ value: lines, onChange, currency, suffix }: OfferLinesProps) {
  useSubscription('tax.all')
  useSubscription('getBranchesForSelect')
  useSubscription('getStoresForSelect')
  const element = useRef<HTMLDivElement>(null)
  const [isSearching, setSearching] = useState(false)
  // Maps a line's key to what can be offered of it now; a line without an entry gets undefined.
  const stock = useStock(lines)
  /** The line whose count is typed next. */
  const [latest, setLatest] = useState('')
  // Replaces a line, or removes it when no changed one is given. With lines A, B and C, change(B)
  // leaves A and C, while change(B, D) gives A, D and C, so the order stays.
  const change = useSteady((line: OfferLine, changed?: OfferLine) =>
    onChange(lines => lines.flatMap(each => (lineKey(each) === lineKey(line) ? (changed ?? []) : each))),
  )
  // The condition holds while no line is in a foreign currency, and so for an empty list too.
  useTyping(element, () => !lines.some(line => isForeign(line, { currency })))

  // Items are taken one by one, and a refused one does not stop the others: of three with one
  // duplicate, two are added and one alert is shown.
  function add(items: readonly Offerable[], store?: string) {
    const added: OfferLine[] = []
    for (const item of items) {
      // Gives either a line or, as a string, the text key of the reason why there can be none.
      const line = newLine(item, Branches.find(), store)
      // Looks at the lines added in this same call as well, since they are not in the list yet. A
      // duplicate is reported as such even if newLine has refused it too.
      if ([...lines, ...added].some(known => lineKey(known) === lineKey(item)))
        showAlert('danger', t('product.artiq_secilmis'))
      else if (typeof line === 'string') showAlert('danger', `${item.name}: ${t(line)}`)
      else added.push(line)
    }
    // Only a warning, given once for the whole batch: the foreign lines are added nonetheless.
    if (added.some(line => isForeign(line, { currency }))) showAlert('warning', t('differentCurrencyProduct'))
    onChange(lines => [...lines, ...added])
    // With several added at once, the last of them becomes the latest.
    setLatest(lineKey(added.at(-1) ?? {}))
  }

  // A suggestion is a whole product, which may offer several things; the id of the picked entry
  // says which of them becomes a line.
  const pick = useSteady((picked: PickedRecord | null, product?: Suggestion, typed?: string) => {
    if (!product) return
    add(offered(product).filter(isPicked(picked)))
    // The barcodes of the variants count as well, so a scanned variant is recognised like the
    // product itself. The reset has to follow add, which has just made the new line the latest;
    // the later of the two state updates wins.
    const barcodes = [product, ...(product.variants ?? [])].map(({ barcode }) => barcode)
    // Whoever scans goes on with the next barcode.
    if (typed && barcodes.includes(typed.trim())) setLatest('')
  })

  // Without the right to see products only the search goes away; lines that are there already can
  // still be changed.
  return (
    <div ref={element} className={styles.editor}>
      {can('products', 'show') && (
        <div className={styles.search}>
          <SteadyFields>
            <RecordPicker
              kind="product"
              names={searchNames}
              id="product_name"
              name="product_name"
              label={null}
              aria-label={t('product.product')}
              placeholder={t('offer.addLine')}
              leftSection={<IconSearch />}
              value={null}
              entriesOf={entriesOf}
              onChange={pick}
            />
            <ActionIcon
              variant="default"
              className={styles.find}
              aria-label={t('modal_header_choose_product_with_search')}
              title={t('modal_header_choose_product_with_search')}
              onClick={() => setSearching(true)}
            >
              <IconListSearch />
            </ActionIcon>
            <ProductPickerDialog
              opened={isSearching}
              onClose={() => setSearching(false)}
              chosen={lines.map(lineKey)}
              onFinish={add}
            />
          </SteadyFields>
        </div>
      )}
      <LineHead />
      {lines.length === 0 && <p className={styles.none}>{t('product.secilmis_product_veya_mehsul_yoxdur')}</p>}
      <SteadyFields>
        {lines.map(line => (
          <LineFields
            key={lineKey(line)}
            line={line}
            now={stock.get(lineKey(line))}
            currency={currency}
            suffix={suffix}
            isLatest={lineKey(line) === latest}
            onChange={change}
          />
        ))}
      </SteadyFields>
    </div>
  )
})

/** What the lines cost together, as far as they count. */
export const OfferTotal = observer(function OfferTotal({
  lines,
  currency,
  isEdit = false,
}: {
  lines: readonly OfferLine[]
  currency: string
  isEdit?: boolean
}) {
  // Computed from the typed lines, so it follows the typing and does not wait for a save.
  return (
    <p className={styles.total}>
      {t('lead.budce')}
      <output
        id={isEdit ? 'budget_edit' : 'budget'}
        className={isEdit ? 'calculatedResultBudgetEdit' : 'calculatedResultBudget'}
      >
        {centsText(offerTotal({ currency, products: lines.map(itemOf) }))}
      </output>
      {currencyName(currency)}
    </p>
  )
})

const searchNames = {
  inputClass: 'search_product_name',
  listClass: 'search_ul_li_product search_ul_li_task_popup',
  itemClass: 'search_li_product',
}

/**
 * The cast relies on the picker being asked for the kind "product".
 */
const offered = (suggestion: Suggestion) => offerablesOf(suggestion as ProductNameRow)
const isPicked = (picked: PickedRecord | null) => (item: Offerable) => lineKey(item) === picked?.id

/**
 * The id has to be the lineKey, as isPicked compares against it to find the chosen item again. A
 * price that is missing or zero leaves the text beside the name empty.
 */
const entriesOf = (suggestion: Suggestion, typed: string) =>
  meantOf(suggestion as ProductNameRow, typed).map(item => ({
    id: lineKey(item),
    name: item.name,
    about: item.price ? `${amountText(item.price)} ${currencyName(item.currency)}` : '',
  }))
