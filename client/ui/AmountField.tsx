import { TextInput, type TextInputProps } from '@mantine/core'
import { readAmount, typedCents } from 'client/platform/numbers'
import { observer } from 'mobx-react-lite'
import styles from './AmountField.module.css'
import { type AmountFacts, useTypedAmounts } from './useTypedAmounts'

interface AmountFieldProps extends Omit<TextInputProps, 'value' | 'onChange' | 'type' | 'max'>, AmountFacts {
  /** What stands in the field: `typedAmount` gives the first text, `readAmount` the amount that is meant. */
  value: string
  onChange(text: string): void
  /** It stands beside others: once it is left it shows its cents, and so how it was read. */
  hasCents?: boolean
}

/**
 * One amount of money, a percent or a quantity. It is a text field: one for numbers would drop the comma of "12,5" without
 * a word, and count on when somebody turns the mouse wheel.
 */
export const AmountField = observer(function AmountField({
  value,
  onChange,
  hasCents,
  isCount,
  max,
  onLeave,
  error,
  ...field
}: AmountFieldProps) {
  function leave(input: HTMLInputElement) {
    const text = hasCents && value.trim() ? typedCents(readAmount(value)) : value
    if (text !== value) onChange(text)
    return onLeave?.(input) ?? true
  }
  const { error: wrong, ...typing } = useTypedAmounts([value], { isCount, max, onLeave: leave })
  return (
    <TextInput
      autoComplete="off"
      {...field}
      {...typing}
      inputMode="decimal"
      classNames={{ input: styles.amount }}
      value={value}
      error={error || wrong}
      onChange={event => onChange(event.currentTarget.value)}
    />
  )
})
