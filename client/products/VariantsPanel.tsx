/*
 * Lists the variants of a product with their codes, prices and stock, and opens dialogs for adding
 * variants and for the prices or the stock of one of them. VariantsPanel remembers which dialog is
 * open for which variant; a row only asks for it to be opened. Values are not kept here: they come
 * from `form.variants`, and changes go back through the methods of the form. Both dialogs for one
 * variant share VariantDialog, which lets somebody leave only after typing is finished.
 */
import { ActionIcon, Button, TextInput, UnstyledButton } from '@mantine/core'
import { IconChevronRight, IconPencil, IconPlus, IconTrash } from '@tabler/icons-react'
import { showAlert } from 'client/platform/alerts'
import { ProductOptions, Stores } from 'client/platform/collections'
import { centsText, numberText, readAmount } from 'client/platform/numbers'
import { canSee, isHidden } from 'client/platform/rights'
import { language, t } from 'client/platform/texts'
import { Form } from 'client/record/add/Form'
import { DictionarySelect } from 'client/record/fields/selects'
import { placeText } from 'client/record/names'
import { AmountField } from 'client/ui/AmountField'
import { CountBadge } from 'client/ui/CountBadge'
import { Dialog, type DialogProps } from 'client/ui/Dialog'
import { EditableFields } from 'client/ui/EditableFields'
import { FieldGrid } from 'client/ui/FieldGrid'
import { LimitedText } from 'client/ui/LimitedText'
import { OpeningButton } from 'client/ui/OpeningButton'
import { Panel } from 'client/ui/Panel'
import { finishTyping } from 'client/ui/typing'
import { observer } from 'mobx-react-lite'
import { optionsOfVariants, optionText } from 'model/products/variants'
import { useId, useRef, useState } from 'react'
import type { VariantLine } from './goods'
import { OptionsDialog } from './OptionsDialog'
import styles from './ProductForm.module.css'
import { StockFields } from './StockPanel'
import type { OpenProductForm } from './useProductForm'

interface FormProps {
  form: OpenProductForm
  /** Else there is only to read. */
  canEdit: boolean
}

export const VariantsPanel = observer(function VariantsPanel({ form, canEdit }: FormProps) {
  const { variants, product } = form
  const [isAdding, setAdding] = useState(false)
  // Holds the id and not the variant itself, because `variantLines` builds new objects from what
  // was typed. A kept object would go on showing the old values.
  const [open, setOpen] = useState<{ id: string; what: 'prices' | 'stock' }>()
  // Undefined if nothing is open or if the variant is gone; the dialogs take that as closed.
  const opened = variants.find(({ _id }) => _id === open?.id)
  const close = () => setOpen(undefined)

  // The heading over the names, with the options joined by a slash, such as Colour/Size. An option
  // that is not in the collection yet leaves its place empty.
  const names = optionsOfVariants(variants).map(({ _id }) => {
    const option = ProductOptions.get(_id)
    return option && optionText(option, option.name.i18n, language.current)
  })
  return (
    <Panel
      isFlush
      title={
        <>
          {t('variants')} <CountBadge count={variants.length} />
        </>
      }
      actions={
        <Button variant="default" leftSection={<IconPlus />} onClick={() => setAdding(true)}>
          {t('users.add')}
        </Button>
      }
    >
      {variants.length > 0 && (
        <div className={`${styles.variantHead} ${styles.variantColumns}`} aria-hidden>
          <span>{names.join('/')}</span>
          <span>{t('productCode')}</span>
          <span>{t('product.barcode')}</span>
          <span>{t('product.qiymet')}</span>
          <span>{t('storeCount')}</span>
        </div>
      )}
      <ul className={styles.variants}>
        {variants.map((variant, index) => (
          <Variant
            key={variant._id}
            form={form}
            canEdit={canEdit}
            variant={variant}
            isFirst={index === 0 && variants.length > 1}
            onOpen={what => setOpen({ id: variant._id, what })}
          />
        ))}
      </ul>
      <OptionsDialog form={form} isSingle={!!product} opened={isAdding} onClose={() => setAdding(false)} />
      <PricesDialog
        form={form}
        canEdit={canEdit}
        variant={open?.what === 'prices' ? opened : undefined}
        onClose={close}
      />
      <StockDialog
        form={form}
        canEdit={canEdit}
        variant={open?.what === 'stock' ? opened : undefined}
        onClose={close}
      />
    </Panel>
  )
})

interface VariantProps extends FormProps {
  /**
   * The line as it stands now, with what was typed already laid over what is stored.
   */
  variant: VariantLine
  /** What it has can be copied to the others. */
  isFirst: boolean
  /**
   * The panel adds the id of the variant, so the row says only which dialog it wants.
   */
  onOpen(what: 'prices' | 'stock'): void
}

/**
 * One row of the list. The delete button is there only while the product has more than one
 * variant, so the last one cannot be removed here. The copy buttons belong to the first row, and
 * only if there are others to copy to.
 */
const Variant = observer(function Variant({ form, canEdit, variant, isFirst, onOpen }: VariantProps) {
  const { _id, name, fields, stock } = variant
  // Sends the present fields along with the typed ones, so that the form knows what stood there
  // before the change.
  const change = (typed: Partial<typeof fields>) => form.changeVariant(_id, fields, typed)
  // The id goes along with the barcode so that the form can tell which variant is asking.
  const error = form.barcodeError(fields.barcode, _id)
  // Copies the four prices and both taxes to the other variants. `typeOver` lays them over as they
  // are and calculates nothing, so a price with tax that was typed by hand arrives unchanged.
  function copyPrices() {
    // Code and barcode are taken out because they belong to one variant; left in, they would
    // overwrite those of the others.
    const { code: _, barcode: __, ...prices } = fields
    // This row is left out, as it already has the values.
    const others = form.variants.filter(variant => variant._id !== _id)
    form.typeOver(
      others.map(({ _id }) => _id),
      prices,
    )
    showAlert('success', t('copiedValuesToAll'))
  }
  function copyStock() {
    // `copyStock` in goods.ts takes the first of the list as the source and the rest as targets.
    // The whole list has to go in, in its order; it fits because only the first row has this
    // button.
    form.copyStock(form.variants)
    showAlert('success', t('copiedValuesToAll'))
  }
  // Adds up the stores of this variant, also those it is not sold from. Counts of '3' and '2' give
  // 5, and an amount that cannot be read adds nothing.
  const total = stock.reduce((sum, { count }) => sum + (readAmount(count) ?? 0), 0)
  return (
    <li className={styles.variantColumns}>
      <h3 className={styles.variantName} title={name}>
        {name}
      </h3>
      <TextInput
        id={`productCode${_id}`}
        className={`productCode ${styles.variantCode}`}
        label={t('productCode')}
        autoComplete="off"
        value={fields.code}
        onChange={event => change({ code: event.currentTarget.value })}
      />
      {canSee('products', 'barcode') !== false && (
        <LimitedText
          id={`barcode${_id}`}
          className={styles.variantBarcode}
          label={t('product.barcode')}
          placeholder={t('automatic')}
          title={t('product.barcode_add_automatic_notify')}
          inputMode="numeric"
          maxLength={40}
          autoComplete="off"
          value={fields.barcode}
          error={error}
          onChange={event => change({ barcode: event.currentTarget.value })}
          onBlur={() => form.checkBarcode(fields.barcode)}
        />
      )}
      {canSee('products', 'sale_price') !== false && (
        <OpenButton
          id={`pricingModalButton${_id}`}
          className={`pricingModalButton ${styles.variantPrice}`}
          word={t('product.qiymet')}
          name={name}
          canEdit={canEdit}
          value={centsText(readAmount(fields.sale_price))}
          onClick={() => onOpen('prices')}
        />
      )}
      {canSee('products', 'stores') !== false && (
        <OpenButton
          id={`storeModalButton${_id}`}
          className={`storeModalButton ${styles.variantStock}`}
          word={t('storeCount')}
          name={name}
          canEdit={canEdit}
          value={numberText(total)}
          onClick={() => onOpen('stock')}
        />
      )}
      {form.variants.length > 1 && (
        <ActionIcon
          id={`deleteVariantButton${_id}`}
          className={`deleteVariant ${styles.variantDelete}`}
          aria-label={`${t('settings.delete')}: ${name}`}
          onClick={() => form.removeVariant(variant)}
        >
          <IconTrash />
        </ActionIcon>
      )}
      {isFirst && (
        <>
          <UnstyledButton
            id="copyPriceToAll"
            className={styles.copyPrice}
            aria-label={`${t('copyToAll')}: ${t('product.qiymet')}`}
            onClick={copyPrices}
          >
            {t('copyToAll')}
          </UnstyledButton>
          <UnstyledButton
            id="copyStoreToAll"
            className={styles.copyStock}
            aria-label={`${t('copyToAll')}: ${t('storeCount')}`}
            onClick={copyStock}
          >
            {t('copyToAll')}
          </UnstyledButton>
        </>
      )}
    </li>
  )
})

interface OpenButtonProps {
  id: string
  className?: string
  word: string
  name: string
  canEdit: boolean
  value: string
  onClick(): void
}

/**
 * The label puts word, name and value together, since the same word stands in each row: with a
 * stock of 5, the variant Red is read as the word, then "Red: 5". The pencil promises editing; the
 * arrow says that there is only something to read.
 */
const OpenButton = ({ word, name, canEdit, value, className, ...button }: OpenButtonProps) => (
  <OpeningButton {...button} className={`${styles.open} ${className}`} aria-label={`${word}, ${name}: ${value}`}>
    <span className={styles.openWord}>{word}</span>
    {value}
    {canEdit ? <IconPencil aria-hidden /> : <IconChevronRight aria-hidden />}
  </OpeningButton>
)

interface OpenVariantProps extends FormProps {
  /** Without one it is closed. */
  variant: VariantLine | undefined
  /**
   * Called once the dialog may really close, after typing is finished.
   */
  onClose(): void
}

/** Its fields belong to the product. Enter closes it; an amount that cannot be read keeps it open. */
function VariantDialog({ canEdit, onClose, children, ...dialog }: Omit<DialogProps, 'foot'> & { canEdit: boolean }) {
  const form = useRef<HTMLFormElement>(null)
  // Ties the button in the foot to the form. The button stands outside the form element, so it can
  // submit only by this id.
  const id = useId()
  // Closing the dialog and sending the form both end here. `finishTyping` is awaited first, and a
  // falsy answer keeps the dialog open. If no form is mounted there is nothing to finish, and it
  // closes at once.
  async function leave() {
    if (!form.current || (await finishTyping(form.current))) onClose()
  }
  // Who can only read finds the focus on the close button. For others the attribute is left out
  // altogether, which is why false is turned into undefined.
  return (
    <Dialog
      {...dialog}
      onClose={leave}
      foot={
        <Button variant="default" type="submit" form={id} data-autofocus={!canEdit || undefined}>
          {t('close')}
        </Button>
      }
    >
      <Form form={{ element: form, isHeld: false }} id={id} onSend={leave}>
        <EditableFields canEdit={canEdit}>{children}</EditableFields>
      </Form>
    </Dialog>
  )
}

/**
 * Stays mounted while closed, with `variant` undefined, so the fields are built only when there is
 * a variant.
 */
const PricesDialog = observer(function PricesDialog({ form, canEdit, variant, onClose }: OpenVariantProps) {
  // Makes the value and the change handler for one price or tax. It reads `variant` without a
  // check, so it may be called only inside the `variant &&` part below.
  const field = (name: 'price' | 'sale_price' | 'buyPrice' | 'lowSalePrice' | 'tax_type' | 'buyTaxType') => ({
    value: variant!.fields[name],
    // Only the one field is sent as changed, next to the fields as they stood. Other prices that
    // follow from it are left to the form.
    onChange: (typed: string) => form.changeVariant(variant!._id, variant!.fields, { [name]: typed }),
  })
  // Both tax selects share this. The prompt is the choice without tax, and pricing.ts calculates
  // with 0 percent when it finds no tax.
  const tax = { of: 'tax', prompt: { value: '', label: t('product.vergisiz') } } as const
  const amount = { placeholder: '0', hasCents: true }
  return (
    <VariantDialog
      id="pricingModal"
      canEdit={canEdit}
      opened={!!variant}
      onClose={onClose}
      title={`${t('product.qiymet')}: ${variant?.name ?? ''}`}
    >
      {variant && (
        <FieldGrid>
          <AmountField label={t('buyPrice')} {...amount} {...field('buyPrice')} />
          <DictionarySelect {...tax} {...field('buyTaxType')} />
          {!isHidden('products', 'price') && (
            <AmountField label={t('product.satis_qiymeti')} {...amount} {...field('price')} />
          )}
          {!isHidden('products', 'tax_type') && <DictionarySelect {...tax} {...field('tax_type')} />}
          <AmountField label={t('sale_price_with_tax')} {...amount} {...field('sale_price')} />
          {!isHidden('products', 'lowSalePrice') && (
            <AmountField label={t('lowSalePrice')} {...amount} {...field('lowSalePrice')} />
          )}
        </FieldGrid>
      )}
    </VariantDialog>
  )
})

/**
 * The same amounts and switches as in StockPanel, but for one variant: its id goes along with each
 * change, so the draft is filed under variant and store together. If tracking is off, or no store
 * is chosen yet, a sentence says so instead of leaving the dialog empty.
 */
const StockDialog = observer(function StockDialog({ form, canEdit, variant, onClose }: OpenVariantProps) {
  // Closed, the dialog has no lines.
  const lines =
    variant?.stock.flatMap(line => {
      const store = Stores.get(line.store)
      // A row that still waits for its store, or whose store has not arrived, is dropped. With
      // 'central' known and one row still empty, a single line remains.
      return store ? { line, name: placeText(store) } : []
    }) ?? []
  return (
    <VariantDialog
      id="storeModal"
      canEdit={canEdit}
      opened={!!variant}
      onClose={onClose}
      title={`${t('storeCount')}: ${variant?.name ?? ''}`}
    >
      {!form.values.trackInventory && <p>{t('inventoryTrackingIsOff')}</p>}
      {form.values.trackInventory && lines.length === 0 && <p>{t('chooseStores')}</p>}
      {form.values.trackInventory && (
        <ul className={styles.stock}>
          {lines.map(({ line, name }) => (
            <li key={line.store} className={styles.stockColumns}>
              <span className={styles.store}>{name}</span>
              <StockFields
                storeName={name}
                line={line}
                onChange={typed => form.changeStock(line.store, typed, variant!._id)}
              />
            </li>
          ))}
        </ul>
      )}
    </VariantDialog>
  )
})
