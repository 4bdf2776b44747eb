/*
 * Shows what a million journal entries cost in three places: the start of the back-end, the
 * reading of a page, and each change that is recorded. One data folder serves the whole run.
 * Starts are measured on it before and after the filling, and the difference is reported, so the
 * order of these steps matters. Reading and changing are then timed in this process on the filled
 * folder.
 */
import { execFileSync } from 'node:child_process'
import { join } from 'node:path'
import { Journal } from 'backend/activity/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { foundDemoCompany } from 'backend/demo/company'
import { demoTenant } from 'backend/demo/people'
import { Backend } from 'backend/platform/backend'
import { Me } from 'backend/platform/me'
import { happened } from 'backend/record/happened'
import { rules } from 'backend/rules'
import { Session } from 'live/server/LiveServer'
import type { JournalEntry } from 'model/activity/journal'
import { dateRangeText } from 'model/platform/dates'
import type { WebSocket } from 'ws'
import { median, report } from './figures'
import { backendFile, end, start } from './processes'
import { folder, settings } from './surroundings'

const entryCount = 1_000_000
const years = 3
const dataDir = join(folder, 'journal')
const actors = ['demo', 'manager', 'seller', 'murad'].map(name => `demoUser${name}`)
const day = 86_400_000

/** What a journal of some years costs: at the start, to whoever reads it, and to each change. */
export async function benchJournal() {
  // A new Backend for every phase. Each is closed before `startCost` runs, because the processes
  // started there open the same folder.
  const backend = () => new Backend({ ...settings, dataDir }, rules)
  const first = backend()
  await foundDemoCompany(first)
  first.store.close()
  const short = await startCost()

  const filling = backend()
  addEntries(filling)
  filling.store.close()
  const long = await startCost()
  console.log(`With ${entryCount} entries in the journal`)
  report('  A start takes longer by', long.time - short.time, 'ms', 500)
  report('  Memory after it, more by', long.memory - short.memory, 'MB', 50)

  const reading = backend()
  report('  The slowest page of any period and person, with its count', slowestPage(reading), 'ms', 50)
  // `false` goes first, to match the names on the left. Both passes change the same contacts, so
  // the difference is what `happened` adds.
  const [plain, told] = [false, true].map(isTold => changeTime(reading, isTold)) as [number, number]
  report('  What the journal and the notifications add to a change', told - plain, 'ms')
  reading.store.close()
}

/** The fastest of some: whatever else the machine does only adds to it. */
async function startCost() {
  const times: number[] = []
  let memory = 0
  for (let round = 0; round < 5; round++) {
    const started = performance.now()
    const { child } = await start(backendFile, [], /http\S+/, dataDir)
    times.push(performance.now() - started)
    // `ps` gives the resident memory in kilobytes, so this is in megabytes. It is read after the
    // time is taken and before the process ends; the value of the last round is the one returned.
    memory = Number(execFileSync('ps', ['-o', 'rss=', '-p', String(child.pid)])) / 1024
    await end(child)
  }
  return { time: Math.min(...times), memory }
}

function addEntries({ store }: Backend) {
  const journal = store.entries(Journal, demoTenant)
  const contacts = store.table(Contacts, demoTenant).find()
  // Three years over a million entries is one every 94.6 seconds. Entry 0 is dated three years
  // back, and the last one a single step before now.
  const step = (years * 365 * day) / entryCount
  // The inner loop moves `index` on, which makes 100 transactions of 10,000 entries. `entryCount`
  // has to be a multiple of 10,000, or the last batch would run past it.
  for (let index = 0; index < entryCount; ) {
    store.database.transaction(() => {
      for (const end = index + 10_000; index < end; index++) {
        const { _id, contactname, groupId } = contacts[index % contacts.length]!
        store.database.put(journal, {
          _id: `benchEntry${index}`,
          object_type: 'contact',
          action: 'edit',
          action_user: actors[index % actors.length],
          action_object: _id,
          action_object_name: contactname,
          groupId,
          createdAt: new Date(Date.now() - (entryCount - index) * step),
        } satisfies JournalEntry)
      }
    })
  }
}

/**
 * Two readers, five choices of person and four lengths of time make 40 medians, and the worst of
 * them is returned.
 */
function slowestPage({ live: { host } }: Backend): number {
  const medians = ['demo', 'seller'].flatMap(username => {
    const session = new Session(host, { readyState: 0, OPEN: 1 } as WebSocket, 'bench')
    session.person = { userId: `demoUser${username}`, token: '' }
    return ['none', ...actors].flatMap(person =>
      [1, 30, 365, years * 365].map(days => {
        const times = Array.from({ length: 9 }, (_, index) => {
          // Every run asks for another period: with 30 days and index 2 it starts 230 days ago and
          // ends 200 days ago. Nothing can be answered from the run before.
          const start = new Date(Date.now() - (days + index * 100) * day)
          const wanted = [person, dateRangeText({ start, end: new Date(start.getTime() + days * day) }), 'none']
          const started = performance.now()
          // The page of 15 and the count for its page numbers are timed together, since a reader
          // needs both.
          host.publish(session, 'journal', [15, ...wanted])
          host.call(session, 'journalPaginatCount', wanted)
          return performance.now() - started
        })
        return median(times)
      }),
    )
  })
  return Math.max(...medians)
}

function changeTime(backend: Backend, isTold: boolean): number {
  const me = new Me(backend, 'demoUserdemo')
  const contacts = me.find(Contacts)
  return median(
    Array.from({ length: 200 }, (_, index) => {
      // Another contact for each of the 200 runs, so the demo user must be able to see at least
      // that many.
      const { _id } = contacts[index]!
      const started = performance.now()
      me.transaction(() => {
        // The text differs by run and by pass, `false 7` and later `true 7`, so it really is a
        // change each time.
        me.change(Contacts, _id, { post: `${isTold} ${index}` })
        // Inside the same transaction, so the entry is stored together with the change, and the
        // record is read after it.
        if (isTold) happened(me, { type: 'contact', action: 'edit', record: me.wants(Contacts, _id) })
      })
      return performance.now() - started
    }),
  )
}
