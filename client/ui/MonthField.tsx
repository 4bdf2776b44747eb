/*
 * Lets somebody choose a month and translates both ways: the caller keeps it as "MM.YYYY", the
 * picker takes a whole date.
 */
import { MonthPickerInput, type MonthPickerInputProps } from '@mantine/dates'
import { IconCalendar } from '@tabler/icons-react'
import { language } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { dateHeading, readDate, showDate } from 'model/platform/dates'
import { stepLabels } from './useCalendar'

interface MonthFieldProps extends Omit<MonthPickerInputProps, 'value' | 'onChange'> {
  /** "12.2026" */
  value: string
  /**
   * Not called when the picker reports nothing, so a month can be replaced here but not cleared.
   */
  onChange(month: string): void
}

/** A month, picked from a calendar of months on every device. */
export const MonthField = observer(function MonthField({ value, onChange, ...field }: MonthFieldProps) {
  // A first day makes a whole date of it: "12.2026" is read as "01.12.2026" and reaches the picker
  // as "2026-12-01".
  const month = readDate(`01.${value}`)
  return (
    <MonthPickerInput
      {...field}
      rightSection={<IconCalendar />}
      rightSectionPointerEvents="none"
      ariaLabels={stepLabels()}
      value={showDate(month, 'YYYY-MM-DD')}
      valueFormatter={() => dateHeading(month, 'MMMM YYYY', language.ofDates)}
      onChange={picked => picked && onChange(showDate(readDate(picked), 'MM.YYYY'))}
    />
  )
})
