/*
 * Runs the recurring work of the back-end on timers until the function that `startJobs` gives back
 * is called. A table holds the interval and the work of each job, and `startJobs` sets one timer
 * per entry. Jobs that depend on the time are passed over whenever the shared clock watch does not
 * find the clock right, and a job that fails is logged without ending its timer.
 */
import { askForAddresses, noteOpenLogins } from './accounts/accounts'
import { forgetOldNotifications } from './activity/notifications'
import { channels } from './channels'
import { finishRemovals, removeForgottenFiles } from './files/files'
import { removeBrokenUploads } from './files/uploads'
import { writeViews } from './integrations/formViews'
import { mailNotifications } from './messaging/email/notices'
import { watchMailboxes } from './messaging/email/watching'
import { followBalances } from './messaging/sms/account'
import { foundWhenWanted } from './newCompanies'
import { goOnSending } from './outgoing/outgoing'
import type { Backend } from './platform/backend'
import { ClockWatch } from './platform/clock'
import { copyEachNight, copyWhenWanted } from './platform/copies'
import { forgetOldTraces } from './record/forgetting'
import { remindOfTasks, repeatTasks } from './tasks/jobs'
import { remindOfCallbacks } from './telephony/callbacks'
import { endHangingCalls } from './telephony/runningCalls'

interface Job {
  /**
   * May be a fraction: 1 / 12 makes 5,000 milliseconds and 1 / 60 makes 1,000.
   */
  minutes: number
  /** It makes no difference to it what time it is. */
  anyTime?: true
  /**
   * May give back a promise. The timer does not wait for it, so a slow job can be started again
   * while its last run is still going on.
   */
  run(backend: Backend): unknown
}

/** What the back-end does by itself, again and again. */
const jobs: Job[] = [
  { minutes: 1, anyTime: true, run: ({ live }) => live.tick() },
  { minutes: 1, run: repeatTasks },
  { minutes: 1, run: remindOfTasks },
  { minutes: 1, run: remindOfCallbacks },
  { minutes: 1, run: endHangingCalls },
  { minutes: 1, anyTime: true, run: backend => goOnSending(backend, channels) },
  { minutes: 1, anyTime: true, run: mailNotifications },
  { minutes: 1, anyTime: true, run: askForAddresses },
  { minutes: 1, anyTime: true, run: watchMailboxes },
  { minutes: 1, anyTime: true, run: writeViews },
  { minutes: 10, anyTime: true, run: followBalances },
  { minutes: 1 / 12, anyTime: true, run: copyWhenWanted },
  { minutes: 1 / 60, anyTime: true, run: foundWhenWanted },
  { minutes: 60, run: copyEachNight },
  { minutes: 60, run: noteOpenLogins },
  { minutes: 60, run: forgetOldNotifications },
  { minutes: 60, run: forgetOldTraces },
  { minutes: 60, run: removeForgottenFiles },
  { minutes: 60, run: finishRemovals },
  { minutes: 60, run: removeBrokenUploads },
]

/** Gives back how to end them. */
export function startJobs(backend: Backend) {
  // One watch serves all timers, and only jobs without `anyTime` ask it.
  const clock = new ClockWatch()
  const timers = jobs.map(({ minutes, anyTime, run }) =>
    setInterval(async () => {
      // The `await` inside keeps a rejected promise within reach of the `catch`; the next interval
      // then tries again.
      try {
        if (anyTime || clock.isRight()) await run(backend)
      } catch (error) {
        console.error(error)
      }
    }, minutes * 60_000),
  )
  // Prevents further runs; one that has already begun goes on to its end.
  return () => timers.forEach(clearInterval)
}
