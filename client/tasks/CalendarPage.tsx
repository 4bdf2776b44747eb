/*
 * Lays out the page on which the tasks of a search appear in a calendar. One range feeds
 * everything: its start and end go into the subscription, its name into the heading, and the tools
 * in the head change it. AssigneeFilter and SearchTool work on the search whose criteria are the
 * third condition of the subscription. On a narrow screen the same pieces are arranged
 * differently, with the applied filter moved into the body and the button for a new record among
 * the tools.
 */
import { useSubscription } from 'client/platform/connection'
import { useWidth } from 'client/platform/device'
import { can } from 'client/platform/rights'
import { language, t } from 'client/platform/texts'
import { AppliedFilter } from 'client/record/filters/AppliedFilter'
import type { OtherViewProps } from 'client/record/list/listSpec'
import { SearchTool } from 'client/record/search/SearchTool'
import { Page } from 'client/ui/Page'
import { observer } from 'mobx-react-lite'
import { useContext } from 'react'
import { AssigneeFilter } from './AssigneeFilter'
import styles from './CalendarPage.module.css'
import { RangeChoice, RangeSteps } from './CalendarTools'
import { rangeTitle, useCalendarRange } from './calendarRange'
import { TaskCalendar } from './TaskCalendar'
import { TaskActionsContext } from './useTaskDialogs'

/** The tasks that the search finds, in the days when they are to be done. */
export const CalendarPage = observer(function CalendarPage({ search, newRecord, viewSwitch }: OtherViewProps) {
  // Where no parent provides the actions, pressing a task does nothing, because the call below is
  // optional.
  const actions = useContext(TaskActionsContext)
  const range = useCalendarRange('month')
  const isPhone = useWidth() === 'narrow'
  const { start, end } = range
  const feed = useSubscription('calendar-tasks', start, end, search.criteria)
  // Shown once in either layout: as the title on a phone, and as a heading beside the arrows
  // elsewhere.
  const days = rangeTitle(range, language.ofDates)
  return (
    <Page
      form="table"
      // A phone has room for one of both.
      title={isPhone ? <span className={styles.range}>{days}</span> : t('task.task')}
      tab={t('task.task')}
      actions={
        <>
          {!isPhone && <AppliedFilter search={search} />}
          {!isPhone && newRecord}
          <RangeSteps range={range} />
          {!isPhone && <h2 className={styles.range}>{days}</h2>}
        </>
      }
      tools={
        <>
          <AssigneeFilter search={search} />
          {can('search', 'show') && <SearchTool search={search} />}
          {isPhone && newRecord}
          <div className={styles.views}>
            <RangeChoice range={range} />
            {viewSwitch}
          </div>
        </>
      }
    >
      {isPhone && <AppliedFilter search={search} />}
      <TaskCalendar range={range} feed={feed} onOpen={({ _id }) => actions?.open(_id)} />
    </Page>
  )
})
