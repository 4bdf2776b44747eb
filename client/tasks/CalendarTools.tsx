/*
 * The controls for the range of a calendar: arrows that turn it back or forward, and a choice of
 * day, week or month. Both act on the range handed in and hold no state.
 */
import { ActionIcon } from '@mantine/core'
import { IconChevronLeft, IconChevronRight } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { Segments } from 'client/ui/Segments'
import { observer } from 'mobx-react-lite'
import type { CalendarRange } from './calendarRange'

/** Leads to the days before and after. */
export const RangeSteps = observer(function RangeSteps({ range: { turn } }: { range: CalendarRange }) {
  // The step is a direction, -1 or 1, and not a number of days; turn is taken out of the range, so
  // it has to work without its object.
  return (
    <span style={{ whiteSpace: 'nowrap' }}>
      <ActionIcon aria-label={t('task.previous')} title={t('task.previous')} onClick={() => turn(-1)}>
        <IconChevronLeft />
      </ActionIcon>
      <ActionIcon aria-label={t('task.next')} title={t('task.next')} onClick={() => turn(1)}>
        <IconChevronRight />
      </ActionIcon>
    </span>
  )
})

export const RangeChoice = observer(function RangeChoice({ range: { view, show } }: { range: CalendarRange }) {
  // Only the view is passed to show. PhoneCalendar calls it with a day as well, when one is chosen
  // there.
  return (
    <Segments
      label={t('table.view')}
      value={view}
      onChange={view => show(view)}
      options={[
        { value: 'day', label: t('task.day') },
        { value: 'week', label: t('week') },
        { value: 'month', label: t('month') },
      ]}
    />
  )
})
