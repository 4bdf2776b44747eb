/*
 * Times one page of 50 contacts out of a very long list, over many kinds of sorting and searching.
 * It publishes straight to the host of a Backend in this process, so the figures hold no network
 * time. The whole set runs for two users, one after the other, and the slowest median of all is
 * held against the bound.
 */
import { foundDemoCompany } from 'backend/demo/company'
import { Backend } from 'backend/platform/backend'
import { rules } from 'backend/rules'
import { Session } from 'live/server/LiveServer'
import type { WebSocket } from 'ws'
import { median, report } from './figures'
import { addContacts, settings } from './surroundings'

const contactCount = 100_000

const nameFirst = { contactname: 1 }
const newestFirst = { createdAt: -1 }
/**
 * Label, sort, search and offset. The offsets belong to `contactCount`: a page of 50 from 99,950
 * ends at 100,000, so another count needs other offsets.
 */
const searches: [what: string, sort: object, search?: object, offset?: number][] = [
  ['newest first', newestFirst],
  ['by name', nameFirst],
  ['by name, a page from the middle', nameFirst, undefined, 50_000],
  ['by birthday, the last page', { birthday: -1 }, undefined, 99_950],
  ['part of a name', nameFirst, { contactname: 'ƏLİ' }],
  ['a name that nobody has', newestFirst, { contactname: '(.*[' }],
  ['part of a phone number', newestFirst, { phones: '050 014 20' }],
  [
    "part of a text in one of the company's own fields",
    newestFirst,
    { customFields: { input: [{ _id: 'contactCity', type: 'input', content: 'text', value: 'GƏNCƏBASAR' }] } },
  ],
  ['born on 15 April', nameFirst, { birthdayString: new Date('2024-04-14T20:00:00Z') }],
  [
    'men without a source, of one person',
    newestFirst,
    { gender: 'male', contactSource: 'less', responsibleUser: 'demoUserseller' },
  ],
  [
    'with a won deal, added this year',
    newestFirst,
    { checkLead: 'true', linkedDealStatus: 'true', createdAt: { $gte: new Date(new Date().getFullYear(), 0) } },
  ],
]

/** The time that the back-end needs for one page of a long list. */
export async function benchPages() {
  const backend = new Backend(settings, rules)
  await foundDemoCompany(backend)
  addContacts(backend, contactCount)
  console.log(`A page of 50 out of ${contactCount} contacts`)
  const medians: number[] = []
  for (const username of ['demo', 'manager']) {
    // A session for each user, with a plain object in place of a socket; `readyState` and `OPEN`
    // differ, so it does not look open.
    const session = new Session(backend.live.host, { readyState: 0, OPEN: 1 } as WebSocket, 'bench')
    session.person = { userId: `demoUser${username}`, token: '' }
    for (const [what, sort, search, offset = 0] of searches) {
      // The median is the eighth smallest of 15, so a slow first run hardly touches it and is
      // printed beside it instead.
      const times = Array.from({ length: 15 }, () => {
        const started = performance.now()
        backend.live.host.publish(session, 'getContacts', [50, offset, sort, search])
        return performance.now() - started
      })
      // Collected over both users, which makes 22 medians from 11 searches. The single lines have
      // no bound; the last line checks the worst.
      medians.push(median(times))
      report(`  ${username}: ${what} (first time ${times[0]!.toFixed(0)} ms)`, median(times), 'ms')
    }
  }
  report('  The slowest of them', Math.max(...medians), 'ms', 50)
  backend.store.close()
}
