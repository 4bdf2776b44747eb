import { markWhole } from 'client/platform/markWhole'
import { numberText, readAmount } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { largestAmount } from 'model/platform/prices'
import { useReadable } from './typing'

export interface AmountFacts {
  /** How many of something, and no money. */
  isCount?: boolean
  /** Half of one makes no sense. */
  isWhole?: boolean
  max?: number
  /** The field is left, or saved while somebody still types, with an amount that can be read. `false`: it cannot stay. */
  onLeave?(field: HTMLInputElement): boolean
}

/** What a form says under an amount that it cannot take, which must not be below zero. */
export const wrongAmount = (type: string) => t(type === 'minNumber' ? 'belowZero' : 'validationErrors.invalidAmount')

/** For a field with one typed amount or more: one that cannot be read or is too large is marked once the field is left. */
export function useTypedAmounts(
  amounts: readonly string[],
  { isCount = false, isWhole = false, max = largestAmount, onLeave }: AmountFacts = {},
) {
  function wrong() {
    const read = amounts.filter(text => text.trim()).map(readAmount)
    if (isWhole && !read.every(Number.isInteger)) return t('validationErrors.invalidWhole')
    if (read.includes(undefined)) return t(`validationErrors.${isCount ? 'invalidCount' : 'invalidAmount'}`)
    return read.some(amount => Math.abs(amount!) > max) && t('largestNumber', { max: numberText(max) })
  }
  return { ...useReadable(wrong, onLeave), onMouseDown: markWhole }
}
