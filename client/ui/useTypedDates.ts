import { useRef, useState } from 'react'
import { isWrongDate, tidyDate } from './dateText'
import { useTyping } from './typing'

/**
 * For a field with one typed date or more: they are tidied when the field is left or the form is saved. Only then one that
 * no calendar has is `wrong`.
 */
export function useTypedDates(
  dates: readonly string[],
  onChange: (dates: string[]) => void,
  { tidy = tidyDate, isWrong = isWrongDate } = {},
) {
  const ref = useRef<HTMLInputElement>(null)
  const [isLeft, setLeft] = useState(true)
  useTyping(ref, leave)
  function leave(): boolean {
    setLeft(true)
    const tidied = dates.map(tidy)
    if (tidied.join() !== dates.join()) onChange(tidied)
    return !tidied.some(isWrong)
  }
  return { wrong: isLeft ? dates.find(isWrong) : undefined, ref, onInput: () => setLeft(false), onBlur: leave }
}
