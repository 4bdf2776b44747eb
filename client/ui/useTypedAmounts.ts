import { t } from 'client/platform/texts'
import { readAmount } from 'model/platform/prices'
import { useRef, useState } from 'react'
import { useTyping } from './typing'

const isWrong = (text: string) => text.trim() !== '' && readAmount(text) === undefined

/** What a form says under an amount that it cannot take, which must not be below zero. */
export const wrongAmount = (type: string) => t(type === 'minNumber' ? 'belowZero' : 'validationErrors.invalidAmount')

/**
 * For a field with one typed amount or more: one that cannot be read is marked once the field is left. `onLeave` hears of
 * the others; `false` says that they cannot stay.
 */
export function useTypedAmounts(amounts: readonly string[], onLeave?: (field: HTMLInputElement) => boolean) {
  const ref = useRef<HTMLInputElement>(null)
  const [isLeft, setLeft] = useState(true)
  useTyping(ref, leave)
  function leave(): boolean {
    setLeft(true)
    return !amounts.some(isWrong) && (onLeave?.(ref.current!) ?? true)
  }
  const error = isLeft && amounts.some(isWrong) && t('validationErrors.invalidAmount')
  return { error, ref, onInput: () => setLeft(false), onBlur: leave }
}
