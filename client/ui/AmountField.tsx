import { TextInput, type TextInputProps } from '@mantine/core'
import { readAmount, typedAmount, typedCents } from 'client/platform/numbers'
import { observer } from 'mobx-react-lite'
import styles from './AmountField.module.css'
import { type AmountFacts, useTypedAmounts } from './useTypedAmounts'

interface AmountFieldProps extends Omit<TextInputProps, 'value' | 'onChange' | 'type' | 'max'>, AmountFacts {
  /** What stands in the field: `typedAmount` gives the first text, `readAmount` the amount that is meant. */
  value: string
  onChange(text: string): void
  /** It stands beside others, so it always shows its cents. */
  hasCents?: boolean
  isPercent?: boolean
}

/**
 * One amount of money, a percent or a quantity. It is a text field: one for numbers would drop the comma of "12,5" without
 * a word, and count on when somebody turns the mouse wheel. Once money is left it shows how it was read.
 */
export const AmountField = observer(function AmountField({
  value,
  onChange,
  hasCents,
  isPercent,
  isCount,
  isWhole,
  max,
  onLeave,
  error,
  ...field
}: AmountFieldProps) {
  function leave(input: HTMLInputElement) {
    const written = hasCents ? typedCents : typedAmount
    const text = isPercent || !value.trim() ? value : written(readAmount(value))
    if (text !== value) onChange(text)
    return onLeave?.(input) ?? true
  }
  const { error: wrong, ...typing } = useTypedAmounts([value], { isCount, isWhole, max, onLeave: leave })
  return (
    <TextInput
      autoComplete="off"
      {...(isPercent && { rightSection: '%', rightSectionPointerEvents: 'none' })}
      {...field}
      {...typing}
      inputMode="decimal"
      classNames={{ input: styles.amount }}
      value={value}
      error={wrong || error}
      onChange={event => onChange(event.currentTarget.value)}
    />
  )
})
