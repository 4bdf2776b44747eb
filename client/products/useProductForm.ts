/*
 * Keeps the state of the product form, both for a new product and for the card of an existing one.
 * Typed values start as undefined and fall back to the stored ones, so a product that changes
 * meanwhile shows through wherever nobody has typed. On submit the merged values become a record,
 * which goes to addProduct or editProduct. Pictures and the receipt are uploaded beside the form
 * and have to be marked as taken after a save. Barcodes known to be taken are kept in state and
 * cleared when the next save builds its arguments.
 */
import { showAlert } from 'client/platform/alerts'
import { Stores } from 'client/platform/collections'
import { call, useSubscription } from 'client/platform/connection'
import { numberText } from 'client/platform/numbers'
import { canSee } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { useCustomFields } from 'client/record/customFields'
import { ownCurrency } from 'client/record/names'
import { tagIdsOf, tagNames } from 'client/record/tags'
import { useSteady } from 'client/ui/useSteady'
import { sayRefused, useUploads } from 'client/ui/useUploads'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { NewPurchase, type OpenProduct } from 'model/products/productMethods'
import { maxGalleryImageLimit, NewProductRecord, type ProductEdit } from 'model/products/products'
import type { CustomFieldDefinition } from 'model/record/customFields'
import {
  type CustomFieldForm,
  customFieldForm,
  newCustomFieldForm,
  valuesForAdd,
  valuesForEdit,
} from 'model/record/customFieldValues'
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import {
  editsOf,
  goodsActions,
  movedStock,
  stockLines,
  type TypedGoods,
  untouchedGoods,
  type VariantFields,
  variantLines,
} from './goods'
import { amountsOf, changePrices, type Prices, pricesOf } from './pricing'
import { purchaseOf, type TypedPurchase } from './purchase'

interface Fields extends Prices {
  name: string
  nameAZ: string
  nameEN: string
  nameRU: string
  code: string
  description: string
  category: string
  type: string
  barcode: string
  currency: string
  buyCurrency: string
  supplier: string
  country: string
  manufacturer: string
  groupId: string
  tags: string[]
  customFields: CustomFieldForm
  trackInventory: boolean
  allowMinusInventory: boolean
  multiVariant: boolean
}

/** All other fields show the product as colleagues change it meanwhile. */
type Typed = { [Name in keyof Fields]: Fields[Name] | undefined } & TypedGoods & {
    /** Of a new product: what the purchase is booked with, if it is. */
    purchase: TypedPurchase | null
  }

/**
 * The purchase is optional because the record carries undefined there when nothing is to be
 * booked.
 */
const WithPurchase = NewProductRecord.extend({ purchase: NewPurchase.optional() })

/**
 * The defaults depend on whether there is a product at all. A new one starts with type '1' and the
 * own currency, while an existing one without a type shows '0' and one without a currency shows an
 * empty text, so that a gap in the record is not passed off as a choice.
 */
const fieldsOf = (product: OpenProduct | undefined, definitions: readonly CustomFieldDefinition[]): Fields => ({
  ...pricesOf(product),
  name: product?.name ?? '',
  nameAZ: product?.namei18n?.az ?? '',
  nameEN: product?.namei18n?.en ?? '',
  nameRU: product?.namei18n?.ru ?? '',
  code: product?.code ?? '',
  description: product?.description ?? '',
  category: product?.category ?? '',
  type: String(product ? (product.type ?? 0) : 1),
  barcode: product?.barcode ?? '',
  currency: product ? (product.currency ?? '') : ownCurrency(),
  buyCurrency: product ? (product.buyCurrency ?? '') : ownCurrency(),
  supplier: product?.supplier ?? '',
  country: product?.country ?? '',
  manufacturer: product?.manufacturer ?? '',
  groupId: product?.groupId || 'none',
  tags: tagNames(product?.tagIds),
  customFields: product ? customFieldForm(product.customFields) : newCustomFieldForm(definitions),
  trackInventory: product?.trackInventory ?? false,
  allowMinusInventory: product?.allowMinusInventory ?? true,
  multiVariant: product?.multiVariant ?? false,
})

/**
 * Taken from a sample result, so that a field added to fieldsOf joins the merging and the edit
 * without a second list.
 */
const fieldNames = Object.keys(fieldsOf(undefined, [])) as (keyof Fields)[]
/**
 * Here undefined means that nobody has typed in the field. An emptied field holds '' instead, and
 * the two must stay apart.
 */
const untouched = {
  ...Object.fromEntries(fieldNames.map(name => [name, undefined])),
  ...untouchedGoods,
  purchase: null,
} as Typed

/** Where the record keeps what fields of another name mean. */
const recordNames: Partial<Record<keyof Fields, keyof ProductEdit>> = {
  nameAZ: 'namei18n',
  nameEN: 'namei18n',
  nameRU: 'namei18n',
  tags: 'tagIds',
}

interface ProductFormOptions {
  /** Left out: a new one. */
  product?: OpenProduct
  /** `staysOpen`: the form is empty again. */
  onSaved?(id: string, staysOpen: boolean): void
}

/** The form for a new product, and the card of one that is there: that sends only what somebody has touched. */
export function useProductForm({ product, onSaved }: ProductFormOptions) {
  const { ready, definitions } = useCustomFields('product')
  const lists = [useSubscription('tags'), useSubscription('productOptions'), useSubscription('tax.all')]
  // The tag ids the product had when somebody began to change its tags. An edit sends them along
  // as seen.
  const seenTags = useRef<string[]>(undefined)
  // The stock moves worked out when an edit is sent, kept until onSaved has reported them.
  const moved = useRef<ReturnType<typeof movedStock>>([])
  const [takenBarcodes, setTakenBarcodes] = useState<readonly string[]>([])
  const { picture, gallery, pictureCount } = usePictures(product)
  const receipt = useUploads({
    collection: 'expense_images',
    single: true,
    onRefused: sayRefused,
    // Removes receipts that were given up. A failed call is ignored, so it never disturbs the
    // form.
    forget: files => {
      for (const { _id } of files) void call('removeImageExp', _id).catch(() => undefined)
    },
  })

  const stored = fieldsOf(product, definitions)
  // Only null and undefined fall back to the stored value: with 'Tea' stored, an untouched name
  // shows 'Tea', but a name typed as '' stays empty.
  const shown = (typed: Typed) =>
    Object.fromEntries(fieldNames.map(name => [name, typed[name] ?? stored[name]])) as unknown as Fields
  const wrongPrice = () => t('validationErrors.minNumber', { name: t('product.price'), count: 0 })

  const { form, submit, ...open } = useRecordForm({
    start: untouched,
    schema: WithPurchase,
    labels: { name: 'product.name' },
    wrong: {
      price: wrongPrice,
      sale_price: wrongPrice,
      buyPrice: wrongPrice,
      lowSalePrice: wrongPrice,
    },
    nameField: 'name',
    means(typed) {
      const fields = shown(typed)
      const { nameAZ, nameEN, nameRU, tags, customFields } = fields
      // One filled name is enough to keep the whole object, with '' for the others. If all three
      // are blank after trimming, namei18n becomes null.
      const names = { az: nameAZ.trim(), en: nameEN.trim(), ru: nameRU.trim() }
      // The order of the spreads matters: what amountsOf and editsOf return replaces the typed
      // values of the same name in fields.
      return {
        ...fields,
        ...amountsOf(fields),
        ...editsOf(typed, product, fields),
        namei18n: Object.values(names).some(Boolean) ? names : null,
        tagIds: tagIdsOf(tags, product?.tagIds),
        customFields: product
          ? valuesForEdit(definitions, customFields)
          : valuesForAdd(definitions, { ...newCustomFieldForm(definitions), ...customFields }),
        images: picture.idsIn('product_images')[0],
        gallery: gallery.idsIn('product_images'),
        purchase: typed.purchase ? purchaseOf(typed.purchase, receipt.idsIn('expense_images')[0]) : undefined,
      }
    },
    add: {
      method: 'addProduct',
      // The purchase goes as a second argument with an id made from that of the product: 'abc'
      // gives 'abc-purchase'. Without a purchase the record goes alone.
      args({ purchase, ...record }) {
        setTakenBarcodes([])
        return purchase ? [record, { ...purchase, _id: `${record._id}-purchase` }] : [record]
      },
      done: 'product.added',
    },
    edit: product && {
      method: 'editProduct',
      // Touched fields go out under their names in the record. If nameAZ and nameRU were touched,
      // namei18n is listed twice, and fromEntries folds it into one key that holds all three
      // names. Goods edits, removed variants and the gallery are added whether touched or not, the
      // main picture only when a new one was uploaded.
      args(record, isTouched) {
        setTakenBarcodes([])
        const touched = fieldNames.filter(isTouched).map(name => recordNames[name] ?? name)
        // The form comes from the same useRecordForm call that receives this function, so this may
        // run only after that call has returned.
        const typed = form.getValues()
        moved.current = movedStock(typed, product)
        const data: ProductEdit = {
          ...Object.fromEntries(touched.map(name => [name, record[name as keyof typeof record]])),
          ...editsOf(typed, product, shown(typed)),
          removedVariants: typed.removedVariants,
          ...(record.images && { images: record.images }),
          gallery: record.gallery,
        }
        return [{ product_id: product._id, data, seen: { tagIds: seenTags.current } }]
      },
      done: 'product.edited',
    },
    // Takes over the refusal of a duplicate barcode and returns false for any other code.
    refused({ error }) {
      const { code, barcode = '' } = error as { code?: string; barcode?: string }
      if (code !== TolvanErrorReasons.duplicateBarcode.code) return false
      // Rendered at once, so that barcodeError already knows the barcode when this function
      // returns.
      flushSync(() => setTakenBarcodes(taken => [...taken, barcode]))
      // If no variant has the barcode, as when it is the product's own, the alert shows the text
      // without a name before it.
      const variant = variants.find(({ fields }) => fields.barcode === barcode)
      showAlert('danger', [variant?.name, t('existProductWithThisBarcode')].filter(Boolean).join(': '))
      return {}
    },
    onSaved({ record, staysOpen }) {
      // Uploads that are not marked as taken are given up with the form, which would remove files
      // the saved product now uses.
      picture.taken()
      gallery.taken()
      receipt.taken()
      // A store that is not in the collection is shown as '…', so that its count is still
      // reported.
      const stock = moved.current.map(({ store, count }) => `${Stores.get(store)?.name ?? '…'} – ${numberText(count)}`)
      if (stock.length > 0) showAlert('warning', t('product.stockMoved', { stock: stock.join(', ') }))
      moved.current = []
      onSaved?.(record._id, staysOpen)
    },
  })

  const values = shown(form.values)
  const variants = values.multiVariant ? variantLines(form.values, product) : []
  // With variants, the store lines start from the stores of the first variant, otherwise from
  // those of the product itself.
  const stores = stockLines(form.values, values.multiVariant ? product?.variants?.[0]?.stores : product?.stores)
  const actions = goodsActions(product, change => form.setValues(change(form.getValues())))

  // The form holds undefined for an untouched field, so its own value is dropped for the merged
  // one. This also keeps the input controlled from the first render.
  function field<Name extends keyof Fields>(name: Name) {
    const { value: _, ...props } = form.getInputProps(name)
    return { ...props, value: values[name], classNames: { input: props.error ? 'error' : '' } }
  }

  // Gathers the other barcodes within this form. For a variant these are the main barcode and
  // those of the other variants; without an id the main barcode itself is meant, so only the
  // variants count.
  const others = (variant?: string) => [
    ...(variant === undefined ? [] : [values.barcode]),
    ...variants.filter(({ _id }) => _id !== variant).map(({ fields }) => fields.barcode),
  ]
  // An empty barcode never counts as taken. The given one must be trimmed already, since only
  // those it is compared with are trimmed here.
  const isTaken = (barcode: string, variant?: string) =>
    barcode !== '' && [...takenBarcodes, ...others(variant)].some(each => each.trim() === barcode)

  // Works from the merged values, so that a price nobody has touched takes part with its stored
  // amount.
  const changePrice = useSteady((changes: Partial<Prices>) =>
    changePrices(prices => form.setValues(prices), values, changes),
  )
  // Holds one handler for each price name, made on first use, so that a price field gets the same
  // onChange in every render.
  const priceTies = useRef<Partial<Record<keyof Prices, (value: string) => void>>>({})
  const changeTags = useSteady((tags: string[]) => {
    // Must come before setValues, which ends the untouched state. Later changes leave the noted
    // ids alone, even if a colleague changes the tags in between.
    if (form.getValues().tags === undefined) seenTags.current = product?.tagIds
    form.setValues({ tags })
  })

  return {
    ...open,
    ...actions,
    product,
    values,
    definitions,
    picture,
    gallery,
    pictureCount,
    variants,
    stores,
    field,
    ready: ready && lists.every(list => list.ready),
    busy: open.busy || picture.busy || gallery.busy || receipt.busy,
    // Uploaded pictures are not among the form's values, so a form with nothing but a new picture
    // has to be recognised by its rows.
    isTyped: () => open.isTyped() || picture.rows.length > 0 || gallery.rows.length > 0,

    purchase: {
      receipt,
      value: form.values.purchase,
      error: !!form.errors.purchase,
      // Dropping the purchase gives up its receipt as well, since no record would refer to it.
      onChange(purchase: TypedPurchase | null) {
        if (!purchase) receipt.giveUp()
        form.setValues({ purchase })
      },
    },
    priceField(name: keyof Prices) {
      priceTies.current[name] ??= value => changePrice({ [name]: value })
      return { ...field(name), onChange: priceTies.current[name] }
    },
    tagField: { ...field('tags'), onChange: changeTags },
    // The prices from changePrices are spread last, so they win over the typed changes.
    changeVariant: (id: string, before: VariantFields, changes: Partial<VariantFields>) =>
      changePrices(prices => actions.typeOver([id], { ...changes, ...prices }), before, changes),

    barcodeError: (barcode: string, variant?: string) =>
      isTaken(barcode.trim(), variant) && t('existProductWithThisBarcode'),
    /** Says early what a save would be refused for. */
    async checkBarcode(barcode: string) {
      // A blank barcode is not asked about. A failed call counts as no collision, which leaves the
      // decision to the save.
      if (!barcode.trim()) return
      const isOthers = await call('checkBarcodeUnique', product?._id, barcode).catch(() => false)
      if (isOthers) setTakenBarcodes(taken => [...taken, barcode.trim()])
    },

    // Runs two checks before submit, and the first that fails shows its alert and sends nothing.
    // With variants switched on there must be at least one. Tracked inventory needs a store, but
    // on an existing product only from somebody who may see stores, as nobody else could tell what
    // is lacking.
    async save(staysOpen = false) {
      const hasStore = stores.some(({ store }) => store)
      const mustHaveStore = values.trackInventory && (!product || canSee('products', 'stores'))
      if (values.multiVariant && variants.length === 0) showAlert('danger', t('chooseVariants'))
      else if (mustHaveStore && !hasStore) showAlert('danger', t('chooseStoreInfo'))
      else await submit(staysOpen)
    },
  }
}
export type OpenProductForm = ReturnType<typeof useProductForm>

/** What is uploaded here is given up with the form, unless the product has taken it. */
function usePictures(product: OpenProduct | undefined) {
  const common = {
    collection: 'product_images',
    // All given up files go in one call, whose failure is ignored.
    forget(files: { _id: string }[]) {
      const ids = files.map(({ _id }) => _id)
      void call('product.remove.gallery', ids).catch(() => undefined)
    },
    onRefused: sayRefused,
  } as const
  const picture = useUploads({ ...common, single: true })
  const gallery = useUploads({
    ...common,
    // A batch is accepted or turned down as a whole. The function runs only when files are picked,
    // by which time countPictures below has been assigned.
    mayAdd(files) {
      const isFine = countPictures() + files.length <= maxGalleryImageLimit
      if (!isFine) showAlert('danger', t('validationErrors.imageLimit', { count: maxGalleryImageLimit }))
      return isFine
    },
  })
  // Counts stored and newly uploaded pictures together, without the refused ones: 3 stored and 3
  // rows, one of them refused, make 5. The main picture is not counted.
  const countPictures = () =>
    (product?.gallery?.length ?? 0) + gallery.rows.filter(({ state }) => state !== 'refused').length
  return { picture, gallery, pictureCount: countPictures() }
}
