/*
 * The calendar for narrow screens: a grid of days to press, and a list of the tasks on the chosen
 * day. The chosen day is the moment of the range, so pressing another one goes through show and
 * comes back as a new range. Both parts take their tasks from the same feed by the day of the
 * deadline.
 */
import { language, t } from 'client/platform/texts'
import { PhoneList } from 'client/record/list/PhoneList'
import { EmptyState } from 'client/ui/EmptyState'
import { observer } from 'mobx-react-lite'
import { clockAt, dateHeading, momentOf, showDate, startOfDay, weekDays } from 'model/platform/dates'
import { endOf } from 'model/tasks/tasks'
import styles from './PhoneCalendar.module.css'
import type { TaskCalendarProps } from './TaskCalendar'
import { stateOf, TaskMark } from './TaskMark'

/** The days with a dot for each task, and below them the tasks of one day. Nothing is dragged here. */
export const PhoneCalendar = observer(function PhoneCalendar({ range, feed, onOpen }: TaskCalendarProps) {
  const { view, start, end, moment, show } = range
  // Days are handled as the milliseconds of their beginning, so that they can be compared with ===
  // and serve as keys.
  const chosen = startOfDay(moment).valueOf()
  // A task counts for the day of its deadline alone, even when it ends after midnight.
  const ofDay = (day: number) => feed.docs.filter(task => startOfDay(task.deadline).valueOf() === day)
  // Steps by days of the clock and not by 24 hours. The results must be beginnings of days, as
  // ofDay and the mark on the chosen day compare them exactly.
  const days = Array.from({ length: clockAt(end).diff(clockAt(start), 'day') }, (_, index) =>
    momentOf(clockAt(start).add(index, 'day')).valueOf(),
  )
  // The first day is moved under its weekday and the others follow it. Sunday is 0 and gives
  // column 7, Monday is 1 and gives column 1. A day shows at most three dots, however many tasks
  // it has, and the note about an empty day waits until the feed is ready.
  return (
    <div data-changing={feed.isChanging || undefined}>
      {view !== 'day' && (
        <div className={styles.days}>
          {weekDays.map(day => (
            <span key={day} className={styles.weekDay}>
              {t(day)}
            </span>
          ))}
          {days.map((day, index) => (
            <button
              key={day}
              type="button"
              aria-pressed={day === chosen}
              aria-label={showDate(new Date(day), 'D MMMM', language.ofDates)}
              style={index === 0 ? { gridColumnStart: ((clockAt(day).day() + 6) % 7) + 1 } : undefined}
              onClick={() => show(view, new Date(day))}
            >
              <b>{clockAt(day).date()}</b>
              <span className={styles.dots}>
                {ofDay(day)
                  .slice(0, 3)
                  .map(task => (
                    <i key={task._id} data-state={stateOf(task)} />
                  ))}
              </span>
            </button>
          ))}
        </div>
      )}
      {/* The head of the calendar names a single day already. */}
      {view !== 'day' && (
        <h3 className={styles.title}>{dateHeading(new Date(chosen), 'dddd, D MMMM', language.ofDates)}</h3>
      )}
      {feed.ready && ofDay(chosen).length === 0 && <EmptyState text={t('tapsiriq_yoxdur')} />}
      <PhoneList
        rows={ofDay(chosen)}
        item={task => ({
          title: task.mission,
          about: [`${showDate(task.deadline, 'HH:mm')} – ${showDate(endOf(task), 'HH:mm')}`, task.teyinati]
            .filter(Boolean)
            .join(' · '),
          mark: <TaskMark task={task} size={22} />,
          open: () => onOpen(task),
        })}
      />
    </div>
  )
})
