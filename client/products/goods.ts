import { ProductOptions } from 'client/platform/collections'
import { readAmount, typedAmount } from 'client/platform/numbers'
import { language } from 'client/platform/texts'
import type { OpenProduct } from 'model/products/productMethods'
import type { StockEdit, StockRow, VariantEdit } from 'model/products/products'
import { type ChosenValue, variantId, variantName } from 'model/products/variants'
import { amountsOf, type Prices, pricesOf } from './pricing'

export interface VariantFields extends Prices {
  code: string
  barcode: string
}

/** What was typed over the goods of one store. */
interface TypedStock {
  count?: string
  /** What stood there before. */
  seen: number
  active?: boolean
}

/** What somebody has done to stores and variants, and nothing else. */
export interface TypedGoods {
  /** A new row is empty until somebody chooses its store. */
  newStores: string[]
  /** What was typed for each variant in each store. */
  stock: Record<string, TypedStock>
  newVariants: ChosenValue[][]
  removedVariants: string[]
  variants: Record<string, Partial<VariantFields>>
}

export const untouchedGoods: TypedGoods = {
  newStores: [],
  stock: {},
  newVariants: [],
  removedVariants: [],
  variants: {},
}

/** How much lies in one store, and whether it is sold from there. */
export interface StockLine {
  store: string
  count: string
  active: boolean
  /** Added in this form, so it can be taken out again. */
  isNew: boolean
}

export interface VariantLine {
  _id: string
  name: string
  options: ChosenValue[]
  isNew: boolean
  fields: VariantFields
  stock: StockLine[]
}

const placeOf = (variant: string, store: string) => `${variant}|${store}`

/** The stores of the product, or of one of its variants: those that are stored, then those that were added here. */
export function stockLines(typed: TypedGoods, rows: readonly Partial<StockRow>[] = [], variant = ''): StockLine[] {
  const line = (store: string, row?: Partial<StockRow>) => {
    const draft = typed.stock[placeOf(variant, store)]
    return {
      store,
      count: draft?.count ?? typedAmount(row?.count ?? 0),
      active: draft?.active ?? row?.active ?? true,
      isNew: !row,
    }
  }
  const added = typed.newStores.filter(store => !rows.some(row => row.store === store))
  return [...rows.map(row => line(row.store!, row)), ...added.map(store => line(store))]
}

export function variantLines(typed: TypedGoods, product?: OpenProduct): VariantLine[] {
  const options = ProductOptions.find()
  const kept = (product?.variants ?? []).filter(({ _id }) => !typed.removedVariants.includes(_id))
  // A store that one variant has, all have.
  const places = [...new Set(kept.flatMap(({ stores = [] }) => stores.map(({ store }) => store)))]
  const added = typed.newVariants.map(options => ({ _id: variantId(options), options }))
  return [
    ...kept.map(variant => ({
      ...variant,
      isNew: false,
      fields: { ...pricesOf(variant), code: variant.code ?? '', barcode: variant.barcode ?? '' },
    })),
    ...added.map(variant => ({
      ...variant,
      name: '',
      isNew: true,
      stores: places.map(store => ({ store })),
      fields: { ...pricesOf(), code: '', barcode: '' },
    })),
  ].map(({ _id, name, options: chosen, isNew, fields, stores }) => ({
    _id,
    isNew,
    options: chosen,
    name: variantName(chosen, options, language.current) || name,
    fields: { ...fields, ...typed.variants[_id] },
    stock: stockLines(typed, stores, _id),
  }))
}

/** What goes to the back-end: all of what is new, else what was typed. */
export function editsOf(
  typed: TypedGoods,
  product: OpenProduct | undefined,
  { multiVariant, trackInventory }: { multiVariant: boolean; trackInventory: boolean },
): { stores?: StockEdit[]; variants?: VariantEdit[] } {
  const stockEdits = (lines: StockLine[], variant = '') =>
    lines.flatMap(({ store, count, active, isNew }): StockEdit[] => {
      const draft = typed.stock[placeOf(variant, store)]
      if (!store || !(draft || isNew)) return []
      const counted = draft?.count === undefined ? {} : { count: readAmount(count) ?? 0 }
      return [{ store, seen: draft?.seen ?? 0, active, ...counted }]
    })
  if (!multiVariant) return trackInventory ? { stores: stockEdits(stockLines(typed, product?.stores)) } : {}

  const variants = variantLines(typed, product).flatMap(({ _id, options, isNew, fields, stock }): VariantEdit[] => {
    const stores = stockEdits(stock, _id)
    const touched = typed.variants[_id]
    if (!isNew && !touched && stores.length === 0) return []
    const { price: _, sale_price: __, buyPrice: ___, lowSalePrice: ____, ...texts } = isNew ? fields : (touched ?? {})
    return [{ _id, stores, ...texts, ...amountsOf(isNew ? fields : touched), ...(isNew && { options }) }]
  })
  return { stores: typed.newStores.filter(Boolean).map(store => ({ store, seen: 0 })), variants }
}

/**
 * Where a colleague has changed the stock since somebody began to type over it. What he typed counts as so many more or
 * fewer, so another number than his is stored.
 */
export function movedStock(typed: TypedGoods, product: OpenProduct | undefined): { store: string; count: number }[] {
  const places = [
    { _id: '', stores: product?.multiVariant ? [] : product?.stores },
    ...(product?.multiVariant ? (product.variants ?? []) : []),
  ]
  return places.flatMap(({ _id, stores = [] }) =>
    stores.flatMap(({ store, count = 0 }) => {
      const draft = typed.stock[placeOf(_id, store)]
      if (draft?.count === undefined || draft.seen === count) return []
      return [{ store, count: count + (readAmount(draft.count) ?? 0) - draft.seen }]
    }),
  )
}

/** What people do to stores and variants. `change` puts the result into the form. */
export function goodsActions(
  product: OpenProduct | undefined,
  change: (make: (typed: TypedGoods) => Partial<TypedGoods>) => void,
) {
  const rowsOf = (variant: string) =>
    variant ? product?.variants?.find(({ _id }) => _id === variant)?.stores : product?.stores
  const seenIn = (variant: string, store: string) => rowsOf(variant)?.find(row => row.store === store)?.count ?? 0
  const typedOver = (variant: string, store: string, { stock }: TypedGoods, typed: Partial<TypedStock>) => {
    const place = placeOf(variant, store)
    return [place, { seen: seenIn(variant, store), ...stock[place], ...typed }] as const
  }

  return {
    changeStock: (store: string, typed: Partial<TypedStock>, variant = '') =>
      change(goods => ({
        stock: { ...goods.stock, ...Object.fromEntries([typedOver(variant, store, goods, typed)]) },
      })),
    addStore: () => change(({ newStores }) => ({ newStores: [...newStores, ''] })),
    chooseStore: (before: string, store: string) =>
      change(({ newStores }) => ({
        newStores: newStores.length > 0 ? newStores.map(each => (each === before ? store : each)) : [store],
      })),
    removeStore: (store: string) =>
      change(({ newStores }) => ({ newStores: newStores.filter((_, index) => index !== newStores.indexOf(store)) })),

    /** Those that were there already keep what was typed. */
    generateVariants: (newVariants: ChosenValue[][]) => change(() => ({ newVariants })),
    addVariant: (options: ChosenValue[]) =>
      change(({ newVariants, removedVariants }) => {
        const id = variantId(options)
        return removedVariants.includes(id)
          ? { removedVariants: removedVariants.filter(each => each !== id) }
          : { newVariants: [...newVariants, options] }
      }),
    removeVariant: ({ _id, isNew }: VariantLine) =>
      change(({ newVariants, removedVariants }) =>
        isNew
          ? { newVariants: newVariants.filter(options => variantId(options) !== _id) }
          : { removedVariants: [...removedVariants, _id] },
      ),
    typeOver: (ids: readonly string[], fields: Partial<VariantFields>) =>
      change(({ variants }) => ({
        variants: { ...variants, ...Object.fromEntries(ids.map(id => [id, { ...variants[id], ...fields }])) },
      })),
    copyStock: ([first, ...others]: readonly VariantLine[]) =>
      change(goods => {
        const copied = others.flatMap(({ _id }) =>
          (first?.stock ?? []).map(({ store, count, active }) => typedOver(_id, store, goods, { count, active })),
        )
        return { stock: { ...goods.stock, ...Object.fromEntries(copied) } }
      }),
  }
}
