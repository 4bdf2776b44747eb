import { join } from 'node:path'
import { foundDemoCompany } from 'backend/demo/company'
import { demoTenant } from 'backend/demo/people'
import { Backend } from 'backend/platform/backend'
import { Calls, IncomingEmails, putEmail } from 'backend/platform/correspondence'
import type { PutEntry } from 'backend/platform/entries'
import { Contacts } from 'backend/platform/kinds'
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
const people = ['demoUserseller', ...Array.from({ length: 19 }, (_, place) => `person${place}`)]
const oneOf = <Entry>(list: Entry[], place: number) => list[place % list.length]!
const since = (place: number, count: number) => new Date(Date.now() - (count - place) * ((3 * 365 * day) / count))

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
  const fill = (count: number, add: (place: number) => void) => {
    for (let place = 0; place < count; )
      store.database.transaction(() => {
        for (const end = place + 10_000; place < end; place++) add(place)
      })
  }
  const call = clean(CallRecord, { number: '', createdAt: new Date(), disposition: 'answered', callDuration: 60 })
  fill(callCount, place =>
    put(Calls, {
      ...call,
      _id: `call${place}`,
      userId: oneOf(people, place * 7),
      number: place % 2 ? oneOf(known, place) : `50${1_000_000 + ((place * 7919) % 50_000)}`,
      callStatus: place % 3 ? 'incoming' : 'outgoing',
      createdAt: since(place, callCount),
    }),
  )
  fill(emailCount, place => {
    const email = clean(ReceivedEmailRecord, {
      userId: oneOf(people, place),
      syncedAddress: `${oneOf(people, place)}@tolvan.example`,
      messageId: 'x',
      from: [{ address: `writer${place % 5_000}@poct.example`, name: `Leyla ${place}` }],
      to: [],
      subject: `${oneOf(words, place)} ${oneOf(words, Math.floor(place / 10))} ${place}`,
      text: 'Salam! '.repeat(300),
    })
    putEmail({ ...email, _id: `email${place}`, createdAt: since(place, emailCount) }, put)
  })

  const [calls, emails] = [store.entries(Calls, tenant), store.entries(IncomingEmails, tenant)]
  const month = (place: number) => ({ start: new Date(Date.now() - (place + 2) * 30 * day), end: new Date() })
  const numbers = Array.from({ length: 300 }, (_, place) => `50${1_000_000 + place * 160}`)
  const measure = (what: string, run: (place: number) => unknown, bound?: number) => {
    const times = Array.from({ length: 15 }, (_, place) => {
      const started = performance.now()
      run(place)
      return performance.now() - started
    })
    report(`  ${what}`, median(times), 'ms', bound)
  }
  const listFor = (username: string) => {
    const session = new Session(backend.live.host, { readyState: 0, OPEN: 1 } as WebSocket, 'bench')
    session.person = { userId: `demoUser${username}`, token: '' }
    return (searchQuery: CallSearch, pageNum: number) =>
      backend.live.host.publish(session, 'callHistory', [{ searchQuery, pageNum, limit: 30 }])
  }
  const [rootList, ownList] = [listFor('demo'), listFor('seller')]
  console.log(`With ${callCount} calls and ${emailCount} mails`)
  measure('The list of calls, with whom each was', place => rootList({}, 1 + place * 100), 50)
  measure('The list of one who sees only his own', place => ownList({}, 1 + place * 10), 50)
  measure('Calls by a part of a number', place => rootList({ from: `${1_000_000 + place * 160}` }, 1), 50)
  measure('Calls of a direction that none has', () => rootList({ callStatus: 'transfer' }, 1), 50)
  measure('A page of all calls', place => calls.newest({}, place * 30, 30), 50)
  measure("A page of one person's", place => calls.newest({ key: oneOf(people, place) }, 0, 30), 50)
  measure('A page of 300 numbers', place => calls.newest({ key: numbers.slice(place) }, 0, 30), 50)
  measure('Those of a month that nobody answered, which are none', place =>
    calls.newest({ period: month(place), read: one => (one.disposition === 'noAnswer' ? one : undefined) }, 0, 30),
  )
  measure('A year of calls by person and day', () => calls.days('incoming', month(11), 'group'))
  measure(
    'A mail by a word that many subjects have',
    place => emails.newest({ key: people, text: oneOf(words, place) }, 0, 20),
    50,
  )
  measure(
    'By a word of one subject',
    place => emails.newest({ key: people, text: `ödəniş ${oneOf(words, place)} ${place}` }, 0, 20),
    50,
  )
  measure('By a part of an address', place => emails.newest({ key: people, text: `ter${4000 + place}@` }, 0, 20), 50)
  measure('By two letters', () => emails.newest({ key: people, text: 'ça' }, 0, 20), 50)
  store.close()
}
