/*
 * Puts the calendar of one person into a panel. The range decides which days the subscription asks
 * for and what the title says, and the tools in the head change it.
 */
import { useSubscription } from 'client/platform/connection'
import { go } from 'client/platform/route'
import { language } from 'client/platform/texts'
import { Panel } from 'client/ui/Panel'
import { observer } from 'mobx-react-lite'
import { ownersOf } from 'model/activity/notes'
import { recordKinds } from 'model/record/recordKinds'
import { RangeChoice, RangeSteps } from './CalendarTools'
import { rangeTitle, useCalendarRange } from './calendarRange'
import styles from './PersonCalendar.module.css'
import { TaskCalendar } from './TaskCalendar'
import { useTaskDialogs } from './useTaskDialogs'

/**
 * What one person has to do, beginning with today. A task leads to the record that it belongs to; one without opens
 * itself.
 */
export const PersonCalendar = observer(function PersonCalendar({ userId }: { userId: string }) {
  const range = useCalendarRange('day')
  const { start, end } = range
  const feed = useSubscription('calendar-tasks-profile', start, end, userId)
  // This panel brings its own dialogs, where CalendarPage takes the actions from a context. They
  // have to be rendered below for the actions to have something to show.
  const { actions, dialogs } = useTaskDialogs()
  return (
    <Panel
      isFlush
      title={rangeTitle(range, language.ofDates)}
      actions={
        <>
          <RangeSteps range={range} />
          <RangeChoice range={range} />
        </>
      }
    >
      <div className={styles.calendar}>
        <TaskCalendar
          range={range}
          feed={feed}
          onOpen={task => {
            // A task with several owners leads to the first; with none, target is undefined and
            // the dialog is used.
            const [target] = ownersOf(task)
            // Path and id are joined with nothing between them, so the path must bring its own
            // separator.
            if (target) go(recordKinds[target.kind].path + target.id)
            else actions.open(task._id)
          }}
        />
      </div>
      {dialogs}
    </Panel>
  )
})
