import { roundToTwo } from 'model/platform/prices'
import { type LanguageCode, languageCodes } from 'model/platform/reference'
import type { ProductOptionRecord } from 'model/record/dictionaries'
import type { ProductRecord, ProductVariant } from './products'

/** An option of the product with one of its values: the colour is red. */
export type ChosenValue = ProductVariant['options'][number]

/** An option with those of its values that a product is sold in. */
interface ChosenOption {
  _id: string
  values: readonly string[]
}

/** The same values make the same variant, in whatever order the options stand. */
export const variantId = (options: readonly ChosenValue[]) =>
  options
    .map(({ value }) => value)
    .sort()
    .join('/')

/** Every way to take one value of each option; the values of the last one change first. */
export const combinations = (options: readonly ChosenOption[]): ChosenValue[][] =>
  options.reduce<ChosenValue[][]>(
    (begun, { _id, values }) => begun.flatMap(chosen => values.map(value => [...chosen, { _id, value }])),
    options.length > 0 ? [[]] : [],
  )

/** The options that variants differ in, with the values that occur. */
export function optionsOfVariants(variants: readonly Pick<ProductVariant, 'options'>[]): ChosenOption[] {
  const values = new Map<string, Set<string>>()
  for (const { _id, value } of variants.flatMap(({ options }) => options))
    values.set(_id, (values.get(_id) ?? new Set()).add(value))
  return [...values].map(([_id, values]) => ({ _id, values: [...values] }))
}

type Texts = NonNullable<ProductOptionRecord['name']['i18n']>

/** A text of an option in this language, else in the one that it was first written in. */
export const optionText = (option: ProductOptionRecord, texts: Texts | undefined, language: LanguageCode) =>
  texts?.[language] || texts?.[option.defaultLanguage] || ''

/** "Red/XL"; nothing where an option or a value is gone. */
export function variantName(
  options: readonly ChosenValue[],
  known: readonly ProductOptionRecord[],
  language: LanguageCode,
): string | undefined {
  const texts = options.map(({ _id, value }) => {
    const option = known.find(each => each._id === _id)
    return option && optionText(option, option.values.find(each => each._id === value)?.i18n, language)
  })
  return texts.every(Boolean) ? texts.join('/') : undefined
}

/** Its variants once an option has other texts, each called in the language that it was named in. */
export function withOption(
  product: ProductRecord,
  known: readonly ProductOptionRecord[],
  changed: ProductOptionRecord,
): ProductRecord {
  const after = known.map(option => (option._id === changed._id ? changed : option))
  // What lacks a text in a language is called as in the first one, which comes first here too.
  const languages = [changed.defaultLanguage, ...languageCodes]
  const variants = product.variants?.map(variant => {
    const { options, name } = variant
    const language = languages.find(language => variantName(options, known, language) === name)
    return { ...variant, name: (language && variantName(options, after, language)) || name }
  })
  return { ...product, variants }
}

type Bought = Partial<Pick<ProductVariant, 'buyPrice' | 'buyTaxType'>> & { stores?: readonly { count?: number }[] }

/** What the goods of a new product have cost, with tax. Where nobody counts them, it is one of each. */
export function purchaseCost(
  product: Pick<ProductRecord, 'multiVariant' | 'trackInventory'> & Bought & { variants?: readonly Bought[] },
  percentOf: (taxId: string) => number | undefined,
): number {
  const { multiVariant, trackInventory, variants = [] } = product
  const costOf = ({ buyPrice = 0, buyTaxType = '', stores = [] }: Bought) => {
    const count = trackInventory ? stores.reduce((sum, { count = 0 }) => sum + count, 0) : 1
    return buyPrice * (1 + (percentOf(buyTaxType) ?? 0) / 100) * count
  }
  const cost = (multiVariant ? variants : [product]).reduce((sum, each) => sum + costOf(each), 0)
  return Math.max(0, roundToTwo(cost))
}
