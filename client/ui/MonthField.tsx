import { MonthPickerInput, type MonthPickerInputProps } from '@mantine/dates'
import { IconCalendar } from '@tabler/icons-react'
import { observer } from 'mobx-react-lite'
import { readDate, showDate } from 'model/platform/dates'
import { stepLabels } from './useCalendar'

interface MonthFieldProps extends Omit<MonthPickerInputProps, 'value' | 'onChange'> {
  /** "12.2026" */
  value: string
  onChange(month: string): void
}

/** A month, picked from a calendar of months on every device. */
export const MonthField = observer(function MonthField({ value, onChange, ...field }: MonthFieldProps) {
  return (
    <MonthPickerInput
      {...field}
      leftSection={<IconCalendar />}
      leftSectionPointerEvents="none"
      ariaLabels={stepLabels()}
      value={showDate(readDate(`01.${value}`), 'YYYY-MM-DD')}
      onChange={picked => picked && onChange(showDate(readDate(picked), 'MM.YYYY'))}
    />
  )
})
