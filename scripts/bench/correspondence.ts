/*
 * Fills a store on disk with contacts, a million calls and 100000 mails, then times how long
 * single pages of them take to read. All of it runs in this process, without network or browser.
 * The list of calls is asked for through its publication, as two different people; the other
 * figures come straight from the stored entries. The contacts have to be there before the calls,
 * which borrow their numbers.
 */
import { join } from 'node:path'
import { Contacts } from 'backend/contacts/kinds'
import { foundDemoCompany } from 'backend/demo/company'
import { demoTenant } from 'backend/demo/people'
import { Backend } from 'backend/platform/backend'
import { Calls, IncomingEmails, putEmail } from 'backend/platform/correspondence'
import type { PutEntry } from 'backend/platform/entries'
import { rules } from 'backend/rules'
import { Session } from 'live/server/LiveServer'
import { ReceivedEmailRecord } from 'model/messaging/messages'
import { clean } from 'model/platform/schema'
import type { CallSearch } from 'model/telephony/callHistory'
import { CallRecord } from 'model/telephony/calls'
import type { WebSocket } from 'ws'
import { median, report } from './figures'
import { addContacts, folder, settings } from './surroundings'

const callCount = 1_000_000
const emailCount = 100_000
const day = 86_400_000
const tenant = demoTenant
const words = ['Sifariş', 'Müqavilə', 'Каталог', 'Ödəniş', 'Görüş', 'Qəhvə', 'Fındıq', 'Çatdırılma', 'Endirim', 'Menyu']
const people = ['demoUserseller', ...Array.from({ length: 19 }, (_, index) => `person${index}`)]
/**
 * Starts again from the front when the index passes the end; the list must not be empty.
 */
const oneOf = <Entry>(list: Entry[], index: number) => list[index % list.length]!
/**
 * Spreads the entries evenly over three years, the last index being the newest. With a million
 * calls they lie about 95 seconds apart.
 */
const since = (index: number, count: number) => new Date(Date.now() - (count - index) * ((3 * 365 * day) / count))

/** What a page costs to whoever reads the calls and mails of some years. */
export async function benchCorrespondence() {
  const backend = new Backend({ ...settings, dataDir: join(folder, 'correspondence') }, rules)
  await foundDemoCompany(backend)
  addContacts(backend, 100_000)
  const { store } = backend
  const known = store
    .table(Contacts, tenant)
    .find()
    .flatMap(({ phones }) => phones.map(({ number }) => number))
  const put: PutEntry = (kind, entry) => store.database.put(store.entries(kind, tenant), entry)
  const fill = (count: number, add: (index: number) => void) => {
    // The inner loop moves the index on, 10000 entries to a transaction, so a million calls take
    // 100 of them. A count that is no multiple of 10000 would be rounded up.
    for (let index = 0; index < count; )
      store.database.transaction(() => {
        for (const end = index + 10_000; index < end; index++) add(index)
      })
  }
  // Checked once and then copied into each call, which spares a million checks.
  const call = clean(CallRecord, { number: '', createdAt: new Date(), disposition: 'answered', callDuration: 60 })
  // Odd calls have the number of a contact, even ones one of 25000 made-up numbers, each used 20
  // times. Every third call is outgoing, the others are incoming, and all are answered; some
  // searches below rely on that to find nothing.
  fill(callCount, index =>
    put(Calls, {
      ...call,
      _id: `call${index}`,
      userId: oneOf(people, index * 7),
      number: index % 2 ? oneOf(known, index) : `50${1_000_000 + ((index * 7919) % 50_000)}`,
      callStatus: index % 3 ? 'incoming' : 'outgoing',
      createdAt: since(index, callCount),
    }),
  )
  // The subject joins two words and the index: mail 4321 has "Müqavilə Каталог 4321". The 5000
  // senders have 20 mails each.
  fill(emailCount, index => {
    const email = clean(ReceivedEmailRecord, {
      userId: oneOf(people, index),
      syncedAddress: `${oneOf(people, index)}@tolvan.example`,
      messageId: 'x',
      from: [{ address: `writer${index % 5_000}@poct.example`, name: `Leyla ${index}` }],
      to: [],
      subject: `${oneOf(words, index)} ${oneOf(words, Math.floor(index / 10))} ${index}`,
      text: 'Salam! '.repeat(300),
    })
    putEmail({ ...email, _id: `email${index}`, createdAt: since(index, emailCount) }, put)
  })

  const [calls, emails] = [store.entries(Calls, tenant), store.entries(IncomingEmails, tenant)]
  // Reaches from some months ago until now and grows with the index: 60 days for 0, 390 days for
  // 11.
  const month = (index: number) => ({ start: new Date(Date.now() - (index + 2) * 30 * day), end: new Date() })
  // Steps of 160 stay even and below 50000, so each of these numbers is among the made-up ones of
  // the calls.
  const numbers = Array.from({ length: 300 }, (_, index) => `50${1_000_000 + index * 160}`)
  const measure = (what: string, run: (index: number) => unknown, bound?: number) => {
    // Each of the 15 runs gets another index, so most measures ask for something else each time.
    // The result is not awaited: what counts is the work done until the function returns.
    const times = Array.from({ length: 15 }, (_, index) => {
      const started = performance.now()
      run(index)
      return performance.now() - started
    })
    report(`  ${what}`, median(times), 'ms', bound)
  }
  const listFor = (username: string) => {
    // The socket is a mere object whose state differs from OPEN, so it passes for one that is not
    // open. The person is set by hand, without a login.
    const session = new Session(backend.live.host, { readyState: 0, OPEN: 1 } as WebSocket, 'bench')
    session.person = { userId: `demoUser${username}`, token: '' }
    return (searchQuery: CallSearch, pageNum: number) =>
      backend.live.host.publish(session, 'callHistory', [{ searchQuery, pageNum, limit: 30 }])
  }
  const [rootList, ownList] = [listFor('demo'), listFor('seller')]
  console.log(`With ${callCount} calls and ${emailCount} mails`)
  // The pages lie further and further back, up to page 1401 in the last run.
  measure('The list of calls, with whom each was', index => rootList({}, 1 + index * 100), 50)
  measure('The list of one who sees only his own', index => ownList({}, 1 + index * 10), 50)
  measure('Calls by a part of a number', index => rootList({ from: `${1_000_000 + index * 160}` }, 1), 50)
  measure('Calls of a direction that none has', () => rootList({ callStatus: 'transfer' }, 1), 50)
  measure('A page of all calls', index => calls.newest({}, index * 30, 30), 50)
  measure("A page of one person's", index => calls.newest({ key: oneOf(people, index) }, 0, 30), 50)
  measure('A page of 300 numbers', index => calls.newest({ key: numbers.slice(index) }, 0, 30), 50)
  // Reading gives nothing for an answered call, so no generated call can fill the page and end the
  // search early.
  measure('Those of a month that nobody answered, which are none', index =>
    calls.newest({ period: month(index), read: one => (one.disposition === 'noAnswer' ? one : undefined) }, 0, 30),
  )
  measure('A year of calls by person and day', () => calls.days('incoming', month(11), 'group'))
  measure(
    'A mail by a word that many subjects have',
    index => emails.newest({ key: people, text: oneOf(words, index) }, 0, 20),
    50,
  )
  measure(
    'By a word of one subject',
    index => emails.newest({ key: people, text: `ödəniş ${oneOf(words, index)} ${index}` }, 0, 20),
    50,
  )
  // Looks for "ter4000@" and the like, which lies in the middle of the address of writer4000.
  measure('By a part of an address', index => emails.newest({ key: people, text: `ter${4000 + index}@` }, 0, 20), 50)
  measure('By two letters', () => emails.newest({ key: people, text: 'ça' }, 0, 20), 50)
  // The files have to be closed before the benchmark's folder is removed at the end.
  store.close()
}
