import { TextInput, type TextInputProps } from '@mantine/core'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { isWrongDayOfYear, isWrongYear, tidyDayOfYear } from './dateText'
import { useTypedDates } from './useTypedDates'

/** `from` and `to` cut its placeholder out of that of a whole date. */
const parts = {
  dayOfYear: { from: 0, to: 5, isWrong: isWrongDayOfYear, tidy: tidyDayOfYear },
  year: { from: 6, to: 10, isWrong: isWrongYear, tidy: (text: string) => text.trim() },
}

interface PartOfDateFieldProps extends Omit<TextInputProps, 'value' | 'onChange'> {
  part: keyof typeof parts
  value: string
  onChange(text: string): void
}

/** The day on which a birthday returns, such as "15.04", or a year. */
export const PartOfDateField = observer(function PartOfDateField({
  part,
  value,
  onChange,
  ...field
}: PartOfDateFieldProps) {
  const { from, to, ...rules } = parts[part]
  const { wrong, ...typing } = useTypedDates([value], ([text = '']) => onChange(text), rules)
  return (
    <TextInput
      {...field}
      {...typing}
      placeholder={t('dateForm').slice(from, to)}
      autoComplete="off"
      maxLength={to - from}
      value={value}
      error={wrong && t('validationErrors.invalidDate', { name: wrong })}
      onChange={event => onChange(event.currentTarget.value)}
    />
  )
})
