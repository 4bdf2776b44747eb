import { Popover, TextInput, type TextInputProps } from '@mantine/core'
import { DatePicker } from '@mantine/dates'
import { IconCalendar } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { showDate } from 'model/platform/dates'
import { hasOwnDateField, isoDay, isWrongBirthday, tidyBirthday, typedDay } from './dateText'
import { stepLabels, useCalendar } from './useCalendar'
import { useTypedDates } from './useTypedDates'

interface DateFieldProps extends Omit<TextInputProps, 'value' | 'onChange' | 'type'> {
  /** What stands in the field: `dateText` gives the first one, `readDate` the day that is meant. */
  value: string
  onChange(text: string): void
  /** For birthdays: the calendar asks for the year first, beginning a generation ago. */
  isLongAgo?: boolean
  /** The calendar offers no day before it. */
  earliest?: Date
}

/** A day, typed or picked from the calendar. On phones it is the field that the device has for dates. */
export const DateField = observer(function DateField({
  value,
  onChange,
  isLongAgo = false,
  earliest,
  error,
  ...field
}: DateFieldProps) {
  const name = typeof field.label === 'string' ? field.label : (field['aria-label'] ?? value)
  const calendar = useCalendar(name)
  const { wrong, ...typing } = useTypedDates([value], ([date = '']) => onChange(date), {
    ...(isLongAgo && { tidy: tidyBirthday, isWrong: isWrongBirthday }),
  })
  const common: TextInputProps = {
    autoComplete: 'off',
    ...field,
    ...typing,
    value,
    error: error ?? (wrong && t('validationErrors.invalidDate', { name })),
    onChange: event => onChange(event.currentTarget.value),
  }
  const first = earliest && showDate(earliest, 'YYYY-MM-DD')
  if (hasOwnDateField) return <TextInput {...common} type="date" min={first} />

  const day = isoDay(value)
  return (
    <Popover
      opened={calendar.isOpen}
      onChange={calendar.setOpen}
      position="bottom-start"
      offset={4}
      trapFocus={false}
      withRoles={false}
    >
      <Popover.Target>
        <div {...calendar.field}>
          <TextInput
            placeholder={t('dateForm')}
            {...common}
            aria-haspopup="dialog"
            rightSection={<IconCalendar />}
            rightSectionPointerEvents="none"
          />
        </div>
      </Popover.Target>
      <Popover.Dropdown {...calendar.layer} p={8}>
        <DatePicker
          key={day}
          value={day}
          defaultDate={day ?? (isLongAgo ? generationAgo() : undefined)}
          defaultLevel={isLongAgo && !day ? 'decade' : 'month'}
          highlightToday
          hideOutsideDates
          minDate={first}
          ariaLabels={stepLabels()}
          onChange={picked => {
            if (picked) onChange(typedDay(picked))
            calendar.close()
          }}
        />
      </Popover.Dropdown>
    </Popover>
  )
})

const generationAgo = () => `${new Date().getFullYear() - 30}-01-01`
