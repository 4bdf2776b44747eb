/*
 * Shows the tasks of a feed in a day, week or month grid, and lets those with the right to edit
 * drag and stretch them. Every task of the feed becomes an event through eventOf, and TaskEvent
 * draws what is inside it. A drop or a resize goes through move, which holds the task at its new
 * place while the save runs and until the feed has caught up. When the save fails, move returns
 * false and the handler puts the event back.
 */
import '@fullcalendar/react/skeleton.css'
import '@fullcalendar/react/themes/classic/theme.css'
import 'temporal-polyfill/global'
import Calendar, { type EventInput } from '@fullcalendar/react'
import dayGrid from '@fullcalendar/react/daygrid'
import interaction from '@fullcalendar/react/interaction'
import az from '@fullcalendar/react/locales/az'
import ru from '@fullcalendar/react/locales/ru'
import classic from '@fullcalendar/react/themes/classic'
import timeGrid from '@fullcalendar/react/timegrid'
import { can } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { language, t } from 'client/platform/texts'
import { when } from 'mobx'
import { observer } from 'mobx-react-lite'
import { taskProps } from 'model/platform/codes'
import { dateHeading, showDate } from 'model/platform/dates'
import { hoursText } from 'model/platform/durations'
import type { CalendarTask } from 'model/tasks/taskMethods'
import { endOf } from 'model/tasks/tasks'
import { useState } from 'react'
import styles from './CalendarGrid.module.css'
import { rangeTitle } from './calendarRange'
import type { TaskCalendarProps } from './TaskCalendar'
import { TaskMark } from './TaskMark'

const views = { day: 'timeGridDay', week: 'timeGridWeek', month: 'dayGridMonth' } as const
const plugins = [dayGrid, timeGrid, interaction, classic]
const doneColour = '#5cb85c'
/**
 * In minutes, like the longest, which is 1425. Between them lies what a resize can store, the same
 * span that the durations in TaskForm offer.
 */
const shortest = 15
const longest = 23 * 60 + 45
/** In milliseconds: a list that has not followed by then will not. */
const longestWait = 5_000

/**
 * A drop fills in the deadline alone and a resize the task_time alone; what is left out keeps its
 * stored value.
 */
type Place = Partial<Pick<CalendarTask, 'deadline' | 'task_time'>>

/**
 * The moments are compared as numbers, since two Date objects for one moment are not equal under
 * ===.
 */
const isSamePlace = (a: CalendarTask, b: CalendarTask) =>
  a._id === b._id && a.deadline.valueOf() === b.deadline.valueOf() && a.task_time === b.task_time

/** `movedTo`: where somebody has dropped it just now. */
function eventOf(stored: CalendarTask, movedTo?: Place): EventInput {
  // The end below is worked out from the merged task, so a dropped one moves with its whole length
  // and a resized one keeps its start. Without movedTo the spread adds nothing.
  const task = { ...stored, ...movedTo }
  return {
    id: task._id,
    title: [task.mission, task.teyinati && `(${task.teyinati})`].filter(Boolean).join(' '),
    start: task.deadline,
    end: endOf(task),
    extendedProps: { task, isMoving: !!movedTo },
  }
}

/** Its own file: the library behind it is fetched when somebody first opens a calendar. */
export const CalendarGrid = observer(function CalendarGrid({ range, feed, onOpen }: TaskCalendarProps) {
  const { view, start } = range
  const { busy, save } = useSave()
  const [moved, setMoved] = useState<{ from: CalendarTask; to: Place }>()
  const mayMove = can('tasks', 'edit')

  /** It stands there until the list brings it from there. */
  async function move(from: CalendarTask, to: Place, store: () => Promise<boolean>) {
    // Set before the save begins: the events are drawn from the feed, which still has the old
    // place and would put the task back there on the next render.
    setMoved({ from, to })
    const isStored = await store()
    // True as soon as no task of the feed matches the old place, whether it came back with the new
    // one or has left the range.
    const hasFollowed = () => !feed.docs.some(task => isSamePlace(task, from))
    // The promise of when rejects at the timeout. Swallowing that lets the mark be cleared all the
    // same, and from then on the feed alone decides where the task stands. A failed save has
    // nothing to wait for.
    if (isStored) await when(hasFollowed, { timeout: longestWait }).catch(() => {})
    setMoved(undefined)
    return isStored
  }

  // The key makes a new Calendar when the view or the first day changes, because initialView and
  // initialDate count only while it mounts. In the events, the new place is laid over a task only
  // as long as that task still matches the old one, so a fresh version from the feed is drawn as
  // it comes.
  return (
    <div className={styles.calendar} id="calendar_list" data-view={view} data-changing={feed.isChanging || undefined}>
      <Calendar
        key={`${view} ${start.valueOf()}`}
        plugins={plugins}
        locales={[az, ru]}
        locale={language.current}
        timeZone="Asia/Baku"
        initialView={views[view]}
        initialDate={showDate(start, 'YYYY-MM-DD')}
        headerToolbar={false}
        // What a screen reader calls the calendar.
        titleFormat={() => rangeTitle(range, language.ofDates)}
        borderless
        height="100%"
        firstDay={1}
        showNonCurrentDates={false}
        fixedWeekCount={false}
        dayMaxEvents
        moreLinkText={number => t('more', { count: number })}
        timedText={t('menu.tasks')}
        allDaySlot={false}
        scrollTime="08:00"
        nowIndicator
        slotDuration="00:30"
        snapDuration="00:15"
        eventTimeFormat={{ hour: '2-digit', minute: '2-digit', hour12: false }}
        // Browsers do not know the days of every language.
        dayHeaderContent={day => (
          <>
            {dateHeading(day.date, 'dd', language.ofDates)}
            {(view === 'week' || day.inPopover) && dayNumber(day)}
          </>
        )}
        // The title of the page says which day it is.
        dayHeaders={view !== 'day'}
        dayHeaderDidMount={readOut(view === 'month' ? 'dddd' : 'dddd, D MMMM')}
        dayCellDidMount={readOut('D MMMM YYYY')}
        dayHeaderAlign="start"
        dayHeaderInnerClass={styles.day}
        dayCellTopClass={styles.dateLine}
        dayCellTopInnerClass={styles.date}
        dayCellTopContent={dayNumber}
        dayCellClass={weekend}
        dayLaneClass={weekend}
        slotHeaderInnerClass={styles.hour}
        slotLaneClass={halfHour}
        slotHeaderClass={halfHour}
        popoverClass={styles.dayList}
        nowIndicatorHeaderClass={styles.nowArrow}
        nowIndicatorLineClass={styles.now}
        slotEventOverlap={false}
        slotMinHeight={26}
        slotHeaderFormat={{ hour: '2-digit', minute: '2-digit', hour12: false }}
        editable={mayMove && !busy}
        events={feed.docs.map(task => eventOf(task, moved && isSamePlace(task, moved.from) ? moved.to : undefined))}
        eventDisplay="block"
        // The name inside is what one presses.
        eventInteractive={false}
        eventClass={styles.event}
        eventContent={({ event }) => (
          <TaskEvent {...(event.extendedProps as Moving)} title={event.title} onOpen={onOpen} />
        )}
        eventClick={({ event, jsEvent }) => {
          // The button in TaskEvent opens the task itself, and its click also arrives here.
          // Without this test one press on the title would call onOpen twice.
          const isButton = jsEvent.target instanceof Element && jsEvent.target.closest('button')
          if (!isButton) onOpen(event.extendedProps.task)
        }}
        // What is refused glides back.
        eventDrop={async ({ event, oldEvent, revert }) => {
          const deadline = event.start!
          const store = () => save('changeTaskDeadline', [event.id, deadline])
          if (!(await move(oldEvent.extendedProps.task, { deadline }, store))) revert()
        }}
        eventResize={async ({ event, oldEvent, revert }) => {
          // From 10:00 to 10:45 gives 45. A missing end counts as 0, which makes the difference
          // far below zero, and durationOf then raises it to the shortest.
          const minutes = ((event.end?.valueOf() ?? 0) - (event.start?.valueOf() ?? 0)) / 60_000
          const task_time = durationOf(minutes)
          const store = () => save('changeTaskDuration', [event.id, task_time])
          if (!(await move(oldEvent.extendedProps.task, { task_time }, store))) revert()
        }}
      />
    </div>
  )
})

const halfHour = ({ isMinor }: { isMinor: boolean }) => (isMinor ? styles.halfHour! : '')

const dayNumber = ({ date, isToday }: { date: Date; isToday: boolean }) => (
  <b data-today={isToday || undefined}>{showDate(date, 'D')}</b>
)

/** The hidden date beside the one that is seen: Chromium has no Azerbaijani months, and would say "2026 M12 24". */
const readOut =
  (form: string) =>
  ({ el, date }: { el: HTMLElement; date: Date }) => {
    // Finds the div that stands directly before an aria-hidden element. Where there is none, the
    // text stays as the library wrote it.
    const hidden = el.querySelector('div:has(+ [aria-hidden])')
    if (hidden) hidden.textContent = showDate(date, form, language.ofDates)
  }

/**
 * Brings the minutes into the bounds before they become text: 5 is stored as 15, and 1440 as 1425.
 */
const durationOf = (minutes: number) => hoursText(Math.min(Math.max(minutes, shortest), longest))

/**
 * The library counts from Sunday as 0 to Saturday as 6, and of these only 0 and 6 leave no
 * remainder.
 */
const weekend = ({ dow }: { dow: number }) => (dow % 6 === 0 ? styles.weekend! : '')

interface Moving {
  task: CalendarTask
  /** It is not stored there yet. */
  isMoving: boolean
}

interface TaskEventProps extends Moving, Pick<TaskCalendarProps, 'onOpen'> {
  title: string
}

function TaskEvent({ task, isMoving, title, onOpen }: TaskEventProps) {
  // Being done outweighs the type: a finished task has the one green, whatever colour its type
  // would give it.
  const colour = task.done ? doneColour : taskProps[task.tasktype].color
  return (
    <div
      className={styles.task}
      data-done={task.done || undefined}
      data-moving={isMoving || undefined}
      style={{ borderColor: colour }}
      title={title}
    >
      <span className={styles.tint} style={{ background: colour }} />
      <TaskMark task={task} classes={['cal-task-done', 'cal-task-done']} size={14} />
      <time>{showDate(task.deadline, 'HH:mm')}</time>
      <button type="button" className={styles.title} onClick={() => onOpen(task)}>
        {title}
      </button>
    </div>
  )
}
