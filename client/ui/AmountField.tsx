import { TextInput, type TextInputProps } from '@mantine/core'
import { observer } from 'mobx-react-lite'
import styles from './AmountField.module.css'
import { type AmountFacts, useTypedAmounts } from './useTypedAmounts'

interface AmountFieldProps extends Omit<TextInputProps, 'value' | 'onChange' | 'type' | 'max'>, AmountFacts {
  /** What stands in the field: `typedAmount` gives the first text, `readAmount` the amount that is meant. */
  value: string
  onChange(text: string): void
}

/**
 * One amount of money, a percent or a quantity. It is a text field: one for numbers would drop the comma of "12,5" without
 * a word, and count on when somebody turns the mouse wheel.
 */
export const AmountField = observer(function AmountField({
  value,
  onChange,
  isCount,
  max,
  onLeave,
  error,
  ...field
}: AmountFieldProps) {
  const { error: wrong, ...typing } = useTypedAmounts([value], { isCount, max, onLeave })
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
