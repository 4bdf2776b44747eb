/*
 * Draws one person's day as a scrolling column and sets the task of the form among the times
 * already taken. The busy times come from a subscription for that person and day; the task being
 * typed is added from the props, so its box follows the form before anything is saved. Each time
 * is turned into minutes since the start of the day, and the same minutes serve lanesOf, which
 * gives every time its lane, and the position and height of the boxes.
 */
import { useSubscription } from 'client/platform/connection'
import { language, t } from 'client/platform/texts'
import { personName } from 'client/record/names'
import { Portrait } from 'client/record/people'
import { observer } from 'mobx-react-lite'
import { endOfDay, showDate, startOfDay } from 'model/platform/dates'
import type { BusyTime } from 'model/tasks/taskMethods'
import { endOf } from 'model/tasks/tasks'
import { useEffect, useRef } from 'react'
import styles from './Agenda.module.css'
import { rangeTitle } from './calendarRange'
import { lanesOf } from './lanes'

interface AgendaProps {
  id: string
  /** Whose day it is. */
  userId: string
  /** When the task of the form begins. */
  start: Date
  task_time: string
  /** The task of the form, when it is stored already. */
  taskId?: string
}

const hours = Array.from({ length: 24 }, (_, hour) => hour)
/** So much of the day stands above the task. */
const minutesBefore = 90

/** What somebody has to do on the day of a task, beside its form. A minute is a pixel high. */
export const Agenda = observer(function Agenda({ id, userId, start, task_time, taskId }: AgendaProps) {
  const day = startOfDay(start)
  const scroll = useRef<HTMLDivElement>(null)
  const { docs: busy } = useSubscription('taskResponsibleUser', userId, day, endOfDay(day), taskId)

  // Held between 0 and 1440, so that a time reaching over midnight stays inside the column. One
  // from 23:30 to 01:30 gets 1410 and 1440 and is drawn 29 pixels high.
  const minutes = (moment: Date) => Math.min(Math.max((moment.valueOf() - day.valueOf()) / 60_000, 0), 24 * 60)
  const begins = minutes(start)
  // Depends on the minute alone, so other renders leave the place that somebody has scrolled to. A
  // start at 10:00 scrolls to 510; one before 01:30 gives a negative number, and the browser stops
  // at the top.
  useEffect(() => {
    scroll.current?.scrollTo({ top: begins - minutesBefore })
  }, [begins])

  const own: BusyTime = { _id: 'this', deadline: start, task_time }
  // The own time has to stay last, because the drawing below knows it by that place.
  const shown = [...busy, own].map(time => ({ ...time, from: minutes(time.deadline), to: minutes(endOf(time)) }))
  const places = lanesOf(shown)
  const name = personName(userId)
  return (
    <aside id={id} className={styles.agenda} aria-label={name}>
      <header className={styles.head}>
        <Portrait id={userId} name={name} size="medium" />
        <div>
          <b>{rangeTitle({ view: 'day', moment: day }, language.ofDates)}</b>
          <span>{name}</span>
        </div>
      </header>
      <div className={styles.window}>
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: nothing in it takes the focus, and the arrow keys scroll it */}
        <div ref={scroll} className={styles.scroll} tabIndex={0}>
          <ol className={styles.day}>
            {hours.map(hour => (
              <li key={hour} className={styles.hour} style={{ top: hour * 60 }} aria-hidden>
                {`${hour}`.padStart(2, '0')}:00
              </li>
            ))}
            {shown.map((time, index) => {
              // The places are read by the index of the time, so both lists must keep one order.
              // Lane 1 of 2 begins at 50% and takes half the width less 2 pixels.
              const { lane, lanes } = places[index]!
              // Asked before the mission is looked at: the own time has none either, and would
              // otherwise be marked as hidden and read as busy.
              const isOwn = time === shown.at(-1)
              return (
                <li
                  key={time._id}
                  className={styles.time}
                  data-is={isOwn ? 'own' : time.mission ? undefined : 'hidden'}
                  data-short={time.to - time.from < 30 || undefined}
                  style={{
                    top: time.from,
                    height: Math.max(time.to - time.from, 15) - 1,
                    insetInlineStart: `${(lane / lanes) * 100}%`,
                    width: `calc(${100 / lanes}% - 2px)`,
                  }}
                  title={time.mission}
                >
                  <span>{isOwn ? ownTime(time) : showDate(time.deadline, 'HH:mm')}</span>{' '}
                  {time.mission ?? (isOwn ? '' : <span>{t('task.busy')}</span>)}
                </li>
              )
            })}
          </ol>
        </div>
      </div>
    </aside>
  )
})

const ownTime = (time: BusyTime) => `${showDate(time.deadline, 'HH:mm')} – ${showDate(endOf(time), 'HH:mm')}`
