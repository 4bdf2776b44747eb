import { Input, Popover } from '@mantine/core'
import { DatePicker } from '@mantine/dates'
import { IconCalendar } from '@tabler/icons-react'
import { useWidth } from 'client/platform/device'
import { language, t, textOf } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { dateRangePresets, planningPresets, readPeriod, showDate } from 'model/platform/dates'
import { type FocusEvent, type ReactNode, useId, useState } from 'react'
import { dateText, hasOwnDateField, isoDay, tidyDate, typedDay } from './dateText'
import styles from './RangeField.module.css'
import { stepLabels, useCalendar } from './useCalendar'
import { useTypedDates } from './useTypedDates'

/** Both ends as they stand in the field; an empty one is open. `getDateIntervalQuery` makes a condition of them. */
export type DateRange = [start: string, end: string]

interface DateRangeFieldProps {
  value: DateRange
  onChange(range: DateRange): void
  label?: ReactNode
  id?: string
  inputNames?: DateRange
  /** Offers one to six weeks from this day on, in place of today, this month and the like. */
  plannedFrom?: Date
  /** What is wrong with days that can be read. */
  error?: ReactNode
}

/** From one day to another: typed, picked from the calendar, or one of the usual periods. */
export const DateRangeField = observer(function DateRangeField({
  value,
  onChange,
  label,
  id,
  inputNames,
  plannedFrom,
  error,
}: DateRangeFieldProps) {
  const name = typeof label === 'string' ? label : t('addon.vaxt_interval')
  const calendar = useCalendar(name)
  const madeId = useId()
  const firstId = `${id ?? madeId}Start`
  const isWide = useWidth() === 'wide'
  /** The days before the first of two clicks: the calendar stays as it is for the second one. */
  const [begunOver, setBegunOver] = useState<string>()
  const { wrong, ref, ...typing } = useTypedDates(value, ([start = '', end = '']) => onChange([start, end]))

  /** Whoever typed the later day first means the time between both as well. */
  function turn({ currentTarget, relatedTarget }: FocusEvent) {
    if (currentTarget.contains(relatedTarget)) return
    const [start, end] = [tidyDate(value[0]), tidyDate(value[1])]
    if (!readPeriod([start, end]) && readPeriod([end, start])) onChange([end, start])
  }

  const presets = plannedFrom ? planningPresets(language.ofDates, plannedFrom) : dateRangePresets(language.ofDates)

  const end = (place: 0 | 1) => (
    <input
      {...typing}
      ref={place === 0 ? ref : undefined}
      id={place === 0 ? firstId : undefined}
      name={inputNames?.[place]}
      aria-label={[label && name, t(place === 0 ? 'from' : 'to')].filter(Boolean).join(' – ')}
      aria-haspopup={hasOwnDateField ? undefined : 'dialog'}
      type={hasOwnDateField ? 'date' : 'text'}
      placeholder={t(place === 0 ? 'from' : 'to')}
      autoComplete="off"
      value={value[place]}
      onChange={event => onChange(value.with(place, event.currentTarget.value) as DateRange)}
    />
  )

  const field = (
    <Input.Wrapper
      id={id}
      label={label}
      labelProps={{ htmlFor: firstId }}
      error={wrong ? t('validationErrors.invalidDate', { name: typeof label === 'string' ? label : wrong }) : error}
    >
      <Input
        component="div"
        error={!!(wrong || error)}
        onBlur={turn}
        className={`input-daterange ${styles.field} ${styles.days}`}
        rightSection={
          hasOwnDateField ? <Periods name={name} presets={presets} onChange={onChange} /> : <IconCalendar />
        }
        rightSectionPointerEvents={hasOwnDateField ? 'all' : 'none'}
      >
        {end(0)}
        <span aria-hidden>–</span>
        {end(1)}
      </Input>
    </Input.Wrapper>
  )
  if (hasOwnDateField) return field

  const days: [string | null, string | null] = [isoDay(value[0]), isoDay(value[1])]
  // Beside this month the one before, where most of what one looks for has happened.
  const lastMonth = presets.find(({ key }) => key === 'lastMonth')?.start
  return (
    <Popover opened={calendar.isOpen} onChange={calendar.setOpen} position="bottom-start" offset={4} withRoles={false}>
      <Popover.Target>
        <div {...calendar.field}>{field}</div>
      </Popover.Target>
      <Popover.Dropdown {...calendar.layer}>
        <DatePicker
          type="range"
          key={begunOver ?? days.join()}
          numberOfColumns={isWide ? 2 : 1}
          value={days}
          defaultDate={(days[0] ?? (isWide && showDate(lastMonth, 'YYYY-MM-DD'))) || undefined}
          highlightToday
          hideOutsideDates
          ariaLabels={stepLabels()}
          allowSingleDateInRange
          presets={presets.map(({ key, start, end }) => ({
            value: [showDate(start, 'YYYY-MM-DD'), showDate(end, 'YYYY-MM-DD')] as [string, string],
            label: textOf(key),
          }))}
          onChange={([start, end]) => {
            const isBegun = !!start && !end
            setBegunOver(isBegun ? days.join() : undefined)
            onChange([start ? typedDay(start) : '', end ? typedDay(end) : ''])
            if (!isBegun) calendar.close()
          }}
        />
      </Popover.Dropdown>
    </Popover>
  )
})

interface PeriodsProps extends Pick<DateRangeFieldProps, 'onChange'> {
  name: string
  presets: readonly { key: string; start: Date; end: Date }[]
}

/** The usual periods where the device's own calendar has none: its own list opens over the icon. */
const Periods = ({ name, presets, onChange }: PeriodsProps) => (
  <span className={styles.periods}>
    <IconCalendar aria-hidden />
    <select
      aria-label={`${name} – ${t('usualPeriods')}`}
      value=""
      onChange={event => {
        const chosen = presets.find(({ key }) => key === event.currentTarget.value)
        if (chosen) onChange([dateText(chosen.start), dateText(chosen.end)])
      }}
    >
      <option value="" disabled hidden />
      {presets.map(({ key }) => (
        <option key={key} value={key}>
          {textOf(key)}
        </option>
      ))}
    </select>
  </span>
)
