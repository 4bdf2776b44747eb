import { useWidth } from 'client/platform/device'
import { lazy } from 'client/platform/lazy'
import { Loading } from 'client/ui/Loading'
import { observer } from 'mobx-react-lite'
import type { CalendarTask } from 'model/tasks/taskMethods'
import type { CalendarRange } from './calendarRange'
import { PhoneCalendar } from './PhoneCalendar'

const CalendarGrid = lazy(() => import('./CalendarGrid'), 'CalendarGrid')

export interface TaskCalendarProps {
  range: CalendarRange
  feed: { docs: CalendarTask[]; ready: boolean; isChanging: boolean }
  onOpen(task: CalendarTask): void
}

/** Tasks in their hours, by the company's clock wherever the device is. Whoever may edit them moves them by hand. */
export const TaskCalendar = observer(function TaskCalendar(props: TaskCalendarProps) {
  const isPhone = useWidth() === 'narrow'
  return isPhone ? <PhoneCalendar {...props} /> : <CalendarGrid waiting={<Loading />} {...props} />
})
