/*
 * Stores what product forms send: new products, edits and removed pictures. Fields and counts take
 * separate paths: a save first writes the product with a row for each store, its counts untouched,
 * and only then is stock booked as movements relative to what the form had seen. That order
 * matters, because booking looks for the saved rows. Records are read again after steps that
 * change them, so callers run the whole in one transaction.
 */
import { takeFiles } from 'backend/files/attachments'
import { addExpense } from 'backend/finance/money'
import { checkLinks } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { happened, tellStored } from 'backend/record/happened'
import { ProductOptions, Taxes } from 'backend/record/kinds'
import { mergedChanges } from 'backend/record/mergedChanges'
import { store } from 'backend/record/newRecords'
import { withTags } from 'backend/record/tags'
import { CallError } from 'live/CallError'
import { editablePart, visiblePart } from 'model/accounts/rights'
import { defaultCurrencyId } from 'model/platform/codes'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { getRandomNumber, newId } from 'model/platform/ids'
import { clean } from 'model/platform/schema'
import type { NewPurchase } from 'model/products/productMethods'
import {
  isEachOnce,
  maxGalleryImageLimit,
  mostVariants,
  type NewProductRecord,
  type ProductEdit,
  ProductRecord,
  ProductVariant,
  type StockEdit,
  type StockMovement,
  type StockRow,
  type VariantEdit,
} from 'model/products/products'
import { withTotals } from 'model/products/stock'
import { optionsOfVariants, purchaseCost, variantId, variantName } from 'model/products/variants'
import { mergeCustomFields } from 'model/record/customFieldValues'
import { Products, StockMovements } from './kinds'
import { changeStock, forgetStock } from './stock'

/** What a form says of stores and variants; counts are booked apart from it. */
type Goods = Pick<ProductEdit, 'stores' | 'variants' | 'removedVariants'>

/**
 * Adds a product, or brings a repeated form up to date, since the form carries the id. A repeat
 * keeps its barcode and books only what the first stock still lacks. With a purchase, the expense
 * is added last and takes name, currency and tags from the stored product. Its amount is worked
 * out from the counts in the form and not from what was booked just now, which may be nothing on a
 * repeat.
 */
export function addProduct(me: Me, { stores, variants, ...typed }: NewProductRecord, purchase?: NewPurchase): true {
  me.needs('products', 'add')
  // Has to be read before the record is stored, as afterwards a new product could not be told from
  // a repeated one.
  const known = me.table(Products).get(typed._id)
  // It may have been deleted since the form came first, and begins anew.
  if (!known) forgetStock(me, typed._id)
  const { customFields } = visiblePart(me.rights, 'products', typed)
  const barcode = typed.barcode || known?.barcode || freeBarcode(me)
  const taken = store(me, Products, clean(ProductRecord, { ...typed, customFields, barcode, userId: me.id }))
  // From here on the stored record counts and not the form.
  const product = me.wants(Products, typed._id)
  save(me, known, withGoods(me, product, { stores, variants }))
  bookCounts(me, product._id, { stores, variants }, 'initial')
  tellStored(me, 'product', product, taken)
  if (!purchase) return true
  const { _id, name, buyCurrency, tagIds } = product
  return addExpense(me, {
    ...purchase,
    product: _id,
    name,
    currency: buyCurrency ?? defaultCurrencyId,
    tags: tagIds,
    groupId: 'none',
    amount: purchaseCost({ ...typed, stores, variants }, tax => me.get(Taxes, tax)?.percent),
  })
}

/**
 * Changes only the fields that were sent and that the person may edit. Tags are merged against
 * what the form had seen, pictures are added to the gallery without doubles, and custom fields are
 * merged into the stored ones. Stock is booked last, as a difference.
 */
export function editProduct(me: Me, id: string, sent: ProductEdit, seen: Partial<ProductRecord> = {}): true {
  const { rights } = me.needs('products', 'edit')
  const { removedVariants = [], ...changes } = sent
  const before = me.wants(Products, id)
  const merged: ProductEdit = mergedChanges({ tagIds: before.tagIds }, { ...seen }, withTags(me, { ...changes }))
  const { stores, variants, gallery = [], customFields, ...fields } = editablePart(rights, 'products', merged)
  // Must come before the save: the removed variants still have to be in the product while their
  // stock is booked out.
  emptyVariants(me, before, removedVariants)

  // Emptying variants has changed the stock, and building on "before" would write the old counts
  // back.
  const stored = me.wants(Products, id)
  const changed = {
    ...stored,
    ...fields,
    barcode: 'barcode' in fields ? fields.barcode || freeBarcode(me) : stored.barcode,
    gallery: [...new Set([...stored.gallery, ...gallery])],
    customFields: customFields ? mergeCustomFields(stored.customFields, customFields) : stored.customFields,
  }
  save(me, before, withGoods(me, changed, { stores, variants, removedVariants }))
  bookCounts(me, id, { stores, variants }, 'manual')
  happened(me, { type: 'product', action: 'edit', record: me.wants(Products, id) })
  return true
}

/** Takes a picture off the product that shows it. */
export function removePicture(me: Me, field: 'images' | 'gallery', picture: string, id: string): true {
  const product = me.needs('products', 'edit').wants(Products, id)
  const { images, gallery } = product
  // A picture that is gone already counts as done, so a repeated call changes and tells nothing.
  if (field === 'images' ? images !== picture : !gallery.includes(picture)) return true
  const changes = field === 'images' ? { images: undefined } : { gallery: gallery.filter(each => each !== picture) }
  save(me, product, { ...product, ...changes })
  happened(me, { type: 'product', action: 'edit', record: product })
  return true
}

/**
 * The one way by which this code writes a product. All checks run before the write and throw when
 * they fail; "before" is undefined for a new product. Totals are worked out anew from the rows
 * each time, so callers need not keep them in step.
 */
function save(me: Me, before: ProductRecord | undefined, after: ProductRecord) {
  if (after.gallery.length > maxGalleryImageLimit) throw new CallError(TolvanErrorReasons.invalidObject)
  checkBarcodes(me, after)
  checkLinks(me, Products, after, before)
  takeFiles(me, Products, before, after)
  me.change(Products, after._id, withTotals(after))
}

// Barcodes

/** Also when the person does not see the product that has it. */
export const isBarcodeTaken = (me: Me, barcode: string, id?: string | null) =>
  ['barcode', 'variants.barcode'].some(path =>
    me
      .table(Products)
      .lookUp(path, barcode)
      .some(({ _id }) => _id !== id),
  )

/**
 * Draws again until neither a product nor a variant has the number.
 */
function freeBarcode(me: Me): string {
  const barcode = String(getRandomNumber(13))
  return isBarcodeTaken(me, barcode) ? freeBarcode(me) : barcode
}

function checkBarcodes(me: Me, { _id, barcode, variants = [] }: ProductRecord) {
  const barcodes = [barcode, ...variants.map(variant => variant.barcode)]
  // The look-up leaves out the product itself, so doubles within it are found by position: in
  // ['222', '222'] the second has an earlier equal and is taken.
  const taken = barcodes.find((code, index) => barcodes.indexOf(code) < index || isBarcodeTaken(me, code, _id))
  if (taken) throw new CallError({ ...TolvanErrorReasons.duplicateBarcode, barcode: taken })
}

// Stores and variants

function withGoods(me: Me, product: ProductRecord, { stores = [], variants = [], removedVariants = [] }: Goods) {
  // Without variants the stock lies in the product's own rows, and variants that were sent are
  // ignored.
  if (!product.multiVariant) return { ...product, variants: undefined, stores: withRows(product.stores, stores) }
  const kept = (product.variants ?? []).filter(({ _id }) => !removedVariants.includes(_id))
  const edits = new Map(variants.map(edit => [edit._id, edit]))
  const edited = kept.map(variant => withChanges(me, variant, edits.get(variant._id)))
  // Only an edit with options can become a new variant. One without them whose variant is gone is
  // dropped, so a late edit does not bring it back.
  const added = variants.filter(({ _id, options }) => options && !kept.some(variant => variant._id === _id))
  const all = [...edited, ...added.map(edit => newVariant(me, edit))]
  // Ids of new variants come from their options, so two with the same combination, or one that is
  // there already, are refused here.
  if (all.length === 0 || all.length > mostVariants || !isEachOnce(all.map(({ _id }) => _id)))
    throw new CallError(TolvanErrorReasons.invalidObject)

  // A store has a place for each variant, be it empty.
  const places = new Set([...stores, ...all.flatMap(variant => variant.stores ?? [])].map(({ store }) => store))
  // Rows move wholly into the variants. If "s" is in the centre and Ganja is named for the
  // product, "s" gets a Ganja row with 0 beside its old one.
  return {
    ...product,
    stores: undefined,
    variantOptions: optionsOfVariants(all).map(({ _id, values }) => ({ _id, values: [...values] })),
    variants: all.map(variant => ({
      ...variant,
      stores: withRows(variant.stores, [
        ...(edits.get(variant._id)?.stores ?? []),
        ...[...places].map(store => ({ store })),
      ]),
    })),
  }
}

/** One row a store: those that are there already, then the new ones, which hold nothing yet. */
function withRows(rows: StockRow[] = [], edits: readonly Pick<StockEdit, 'store' | 'active'>[]): StockRow[] {
  // Existing rows keep their id and count, whatever count the edit names; that is booked later. A
  // store named without "active" keeps its state, and a new one starts active.
  const byStore = new Map(rows.map(row => [row.store, row]))
  for (const { store, active } of edits) {
    const row = byStore.get(store) ?? { _id: newId(), store, count: 0, active: true }
    byStore.set(store, active === undefined ? row : { ...row, active })
  }
  return [...byStore.values()]
}

function withChanges(me: Me, variant: ProductVariant, edit?: VariantEdit): ProductVariant {
  if (!edit) return variant
  // Stores are merged row by row elsewhere, and options stay as they are, because the variant's id
  // stands for them.
  const { stores: _, options: __, barcode, ...changes } = edit
  return { ...variant, ...changes, barcode: 'barcode' in edit ? barcode || freeBarcode(me) : variant.barcode }
}

/**
 * Name and id both come from the options and override what was typed. Options that give no name
 * are refused. Store rows and counts are matched by the id that was sent, so it has to be the one
 * that the options give.
 */
function newVariant(me: Me, { stores: _, barcode, options = [], ...typed }: VariantEdit): ProductVariant {
  const name = variantName(options, me.find(ProductOptions), me.user.profile.language ?? 'az')
  if (!name || options.length === 0) throw new CallError(TolvanErrorReasons.noObjectFound)
  const _id = variantId(options)
  return clean(ProductVariant, { ...typed, _id, name, options, barcode: barcode || freeBarcode(me) })
}

// Counts

/** The history tells where the goods of a variant went that is no more. */
function emptyVariants(me: Me, { _id: productId, variants = [] }: ProductRecord, removed: readonly string[]) {
  const gone = variants.filter(({ _id }) => removed.includes(_id))
  // Each store gives back exactly what it holds: a row with 3 is booked as -3.
  const changes = gone.flatMap(({ _id: variantId, stores = [] }) =>
    stores.map(({ store: storeId, count }) => ({ productId, variantId, storeId, by: -count })),
  )
  changeStock(me, changes, { action: 'manual' })
}

/**
 * Turns the counts of a form into movements. It reads the product anew, so it must run after the
 * save that made the rows. All changes go to the stock in a single call, which keeps the number of
 * writes low when there are many variants.
 */
function bookCounts(me: Me, id: string, { stores = [], variants = [] }: Goods, action: StockMovement['action']) {
  const product = me.wants(Products, id)
  const { multiVariant, allowMinusInventory } = product
  // Only a product without variants can be allowed to go below zero here.
  const mayLack = allowMinusInventory && !multiVariant
  // Earlier movements matter to a first stock alone; a manual count is compared with what its form
  // had seen.
  const movements = action === 'initial' ? me.entries(StockMovements).lookUp(id) : []
  const earlier = movements.filter(movement => movement.action === action)

  const changeTo = (rows: StockRow[] = [], { store, count, seen }: StockEdit, variantId?: string) => {
    const row = rows.find(row => row.store === store)
    // A row without a count only opens the store or switches it on or off, so there is nothing to
    // book.
    if (!row || count === undefined) return []
    // The same new product may be sent twice: then its first stock is there already.
    const booked = earlier.filter(movement => movement.storeId === store && movement.variantId === variantId)
    // For a manual count of 15 with 10 seen this is +5, whatever was sold since. For a first stock
    // of 7 with 0 seen and 5 booked it is +2.
    const by = count - booked.reduce((sum, movement) => sum + movement.count.adjustment, seen)
    // At most what is there can be taken: with 13 in the row, -20 becomes -13. A row that is below
    // zero already gives 0 here, so it can rise but not sink further.
    const least = mayLack ? -Infinity : Math.min(0, -row.count)
    return [{ productId: id, variantId, storeId: store, by: Math.max(by, least) }]
  }
  const changes = multiVariant
    ? variants.flatMap(({ _id, stores = [] }) => {
        const variant = product.variants?.find(each => each._id === _id)
        return stores.flatMap(edit => changeTo(variant?.stores, edit, _id))
      })
    : stores.flatMap(edit => changeTo(product.stores, edit))
  changeStock(me, changes, { action })
}
