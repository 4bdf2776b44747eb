/*
 * Measures reading from a long list of tasks, within this process and without a network. The demo
 * tasks serve as patterns for the many that replace them, with deadlines spread over the next
 * month and the years before. Two people then ask for the same kinds of pages and for one full
 * month, fifteen times each, and the medians are reported.
 */
import { foundDemoCompany } from 'backend/demo/company'
import { demoTenant } from 'backend/demo/people'
import { Backend } from 'backend/platform/backend'
import { rules } from 'backend/rules'
import { Tasks } from 'backend/tasks/kinds'
import { Session } from 'live/server/LiveServer'
import type { WebSocket } from 'ws'
import { median, report } from './figures'
import { settings } from './surroundings'

const taskCount = 100_000
const inMonth = 1000
const day = 86_400_000

/** The time that the back-end needs for a page of a long list of tasks, and for a full month of the calendar. */
export async function benchTasks() {
  const backend = new Backend(settings, rules)
  await foundDemoCompany(backend)
  const { database } = backend.store
  const table = backend.store.table(Tasks, demoTenant)
  const known = table.find()
  // Deadlines and the month asked for below count from this one moment. Index 500 falls 15 days
  // after it, index 51,000 falls 1500 days before it.
  const now = Date.now()
  // A thousand in the next thirty days, the others in the years before.
  const momentOf = (index: number) =>
    index < inMonth ? now + (index / inMonth) * 30 * day : now - ((index - inMonth) / taskCount) * 3000 * day
  database.transaction(() => {
    // The demo tasks go, so that the table holds exactly the number that is printed. Their copies
    // in known still serve as patterns.
    for (const { _id } of known) database.remove(table, _id)
    for (let index = 0; index < taskCount; index++)
      database.put(table, {
        ...known[index % known.length]!,
        _id: `benchTask${index}`,
        deadline: new Date(momentOf(index)),
        recurring: false,
      })
  })

  console.log(`${taskCount} tasks`)
  for (const username of ['demo', 'seller']) {
    const session = new Session(backend.live.host, { readyState: 0, OPEN: 1 } as WebSocket, 'bench')
    session.person = { userId: `demoUser${username}`, token: '' }
    const measure = (what: string, name: string, ...args: unknown[]) => {
      // The first run may be slower than the others. It is named apart in the label, and hardly
      // moves the median of fifteen.
      const times = Array.from({ length: 15 }, () => {
        const started = performance.now()
        backend.live.host.publish(session, name, args)
        return performance.now() - started
      })
      report(`  ${username}: ${what} (first time ${times[0]!.toFixed(0)} ms)`, median(times), 'ms', 50)
    }
    measure('a page of 50, the latest first', 'getTask', 50, 0, { deadline: -1 }, {})
    measure("a page of one's own", 'getTask', 50, 0, { deadline: -1 }, { responsibleUser: `demoUser${username}` })
    measure('part of a name', 'getTask', 50, 0, { mission: 1 }, { mission: 'zəng' })
    // The same thirty days over which the first thousand deadlines were spread.
    measure(`a month with ${inMonth} tasks`, 'calendar-tasks', new Date(now), new Date(now + 30 * day), {})
  }
  backend.store.close()
}
