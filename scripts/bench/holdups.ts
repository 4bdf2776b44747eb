/*
 * Finds out how long one person's heavy work keeps everybody else waiting. Each round starts a
 * server on a fresh copy of a large data folder, sets a separate pulse process on it and on an
 * idle back-end, and runs the works one after the other. The pulse is asked for its slowest waits
 * after each work; the idle figure shows how much of that is the machine's own noise. The medians
 * over the rounds are reported at the end.
 */
import { cpSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { foundDemoCompany } from 'backend/demo/company'
import { Backend } from 'backend/platform/backend'
import { rules } from 'backend/rules'
import type { Connection } from 'live/client/Connection'
import { when } from 'mobx'
import { newId } from 'model/platform/ids'
import { median, report } from './figures'
import { backendFile, end, nextLine, type Started, start } from './processes'
import { signIn } from './signIn'
import { addContacts, folder, settings } from './surroundings'

const contactCount = 100_000
const peopleCount = 100
const rounds = 3
/** So many milliseconds it goes on preparing lists and searches after a start. */
const prepares = 2000

/**
 * The promise must not resolve before the work is done, because the pulse is read right after it.
 */
type Work = (person: Connection, url: string) => Promise<unknown>

const newestFirst = { createdAt: -1 }

/** Opens a list, and leaves it when it has come. */
const list =
  (sort: object, search?: object): Work =>
  async person => {
    const subscription = person.subscribe('getContacts', [50, 0, sort, search])
    await when(() => subscription.ready)
    // A list that ends in an error stops the run, so a refusal cannot pass for a quick answer.
    if (subscription.error) throw subscription.error
    subscription.stop()
  }

/**
 * Fixes name and arguments when the list of works is built; the connection comes later, a new one
 * in each round.
 */
const call =
  (name: string, ...args: unknown[]): Work =>
  person =>
    person.call(name, args)

const ownTexts = Array.from({ length: 50 }, () => ({
  _id: 'contactCity',
  type: 'input',
  content: 'text',
  value: 'gəncəbasar',
}))
/**
 * The limit is the number of contacts added, so the export is about as large as it can get here.
 */
const lastRange = {
  fieldM: ['contactname', 'phones', 'emails', 'company', 'responsibleUser', 'createdAt'],
  customFields: [],
  limit: contactCount,
  sort: newestFirst,
}

/** In this order, soon after a start: the first of a kind has the most to do. */
const works: [what: string, Work][] = [
  ['the newest contacts', list(newestFirst)],
  ['contacts by name', list({ contactname: 1 })],
  ['a search by phone', list(newestFirst, { phones: '050 014 20' })],
  ['a search by e-mail', list(newestFirst, { emails: 'nobody.at.all' })],
  ['a search by name', list(newestFirst, { contactname: 'nobody at all' })],
  ['a search with as many conditions as are allowed', list(newestFirst, { customFields: { input: ownTexts } })],
  ['whose number this is', call('checkContactNumber', '050 014 20 11')],
  ['an export', call('prepareExportData', lastRange)],
  ['the first removal of a contact', call('removeContact', 'benchContact5000')],
  [
    'the removal of 100 contacts',
    call(
      'removeContacts',
      Array.from({ length: 100 }, (_, index) => `benchContact${6000 + index}`),
    ),
  ],
  [`${peopleCount} people who sign in at once`, signInAll],
  ['an import of 10 MB', importFile],
]

/** How long others wait for a sign of life while one person works, beside a back-end that has nothing to do. */
export async function benchHoldups() {
  const dataDir = join(folder, 'many')
  const backend = new Backend({ ...settings, dataDir }, rules)
  await foundDemoCompany(backend)
  addContacts(backend, contactCount)
  // Closed before the folder is copied, so that no copy is taken while this back-end still writes.
  backend.store.close()
  const { child: idle, line: idleUrl } = await start(backendFile, [], /http\S+/, join(folder, 'idle'))

  const starts: number[] = []
  const waits = new Map<string, { slowest: number[]; noise: number[] }>()
  for (let round = 0; round < rounds; round++) {
    // The works remove and import contacts, so every round needs the data as it was:
    // `benchContact5000` can be removed just once per copy.
    const copy = join(folder, `many${round}`)
    cpSync(dataDir, copy, { recursive: true })
    const started = performance.now()
    const { child: server, line: url } = await start(backendFile, [], /http\S+/, copy)
    starts.push(performance.now() - started)
    const { child: pulse } = await start('scripts/bench/pulse.ts', [url, idleUrl], /open/)
    const person = await signIn(url, 'demo')
    await setTimeout(prepares)
    for (const [what, work] of works) {
      // This answer is dropped. It marks the beginning of the work, so that what happened earlier
      // is not held against it.
      await slowestOf(pulse)
      await work(person, url)
      const [slowest, noise] = await slowestOf(pulse)
      const known = waits.get(what) ?? { slowest: [], noise: [] }
      // Adds one pair per round under the work's label, so labels must differ. A Map keeps the
      // order of insertion, and the report follows the order of the works.
      waits.set(what, { slowest: [...known.slowest, slowest!], noise: [...known.noise, noise!] })
    }
    person.close()
    // Pulse before server, so it does not measure a back-end that is going down; the copy is
    // deleted when no process uses it any more.
    await end(pulse)
    await end(server)
    rmSync(copy, { recursive: true })
  }
  await end(idle)
  report(`A start with ${contactCount} contacts`, median(starts), 'ms', 2000)
  console.log(`The longest that others wait, with ${contactCount} contacts (beside it, with nothing to do)`)
  for (const [what, { slowest, noise }] of waits)
    report(`  ${what} (${median(noise).toFixed(0)} ms)`, median(slowest), 'ms', 100)
}

async function slowestOf(pulse: Started): Promise<number[]> {
  // Listens before it asks, so the answer cannot slip by. A line `slowest 12.5 0.8` becomes 12.5
  // and 0.8, the busy back-end first and the idle one second, as their addresses were given to the
  // pulse.
  const answer = nextLine(pulse, /slowest .*/)
  pulse.stdin.write('\n')
  return (await answer).split(' ').slice(1).map(Number)
}

/**
 * The person passed in is not needed, as the crowd signs in by itself: 100 browsers share four
 * users, 25 to each, and open ten subscriptions apiece. `open` comes when the last of these is
 * ready.
 */
async function signInAll(_person: Connection, url: string) {
  const { child } = await start('scripts/bench/crowd.ts', [url, `${peopleCount}`, 'atOnce'], /open/)
  await end(child)
}

/** Sends a file as a browser does, and imports it. */
async function importFile(person: Connection, url: string) {
  const about = 'What somebody wrote about this person. '.repeat(12)
  // A line has about 519 bytes, 468 of them the repeated text, so 20,000 lines come to some 10.4
  // MB. Adding to 1,000,000 keeps each phone number at seven digits and unlike the others.
  const lines = Array.from(
    { length: 20_000 },
    (_, index) => `Person ${index};050 ${1_000_000 + index};person${index}@mail.example;${about}`,
  )
  const bytes = Buffer.from(['Name;Phone;Mail;About', ...lines].join('\n'))
  const _id = newId()
  const file = { _id, collection: 'import_files', name: 'people.csv', size: bytes.length }
  const ticket = String(await person.call('uploadTicket', [file]))
  const tus = { 'tus-resumable': '1.0.0' }
  // An upload by the tus protocol: the POST announces the length and hands over the ticket, and
  // the PATCH sends all bytes from offset 0 to the location it got back. That may be a relative
  // address, hence the `new URL`.
  const opened = await fetch(`${url}/upload`, {
    method: 'POST',
    headers: {
      ...tus,
      'upload-length': `${bytes.length}`,
      'upload-metadata': `ticket ${Buffer.from(ticket).toString('base64')}`,
    },
  })
  await fetch(new URL(opened.headers.get('location')!, url), {
    method: 'PATCH',
    headers: { ...tus, 'content-type': 'application/offset+octet-stream', 'upload-offset': '0' },
    body: bytes,
  })
  await person.call('parseImportData', [_id, 'ContactImportApi'])
  // The `About` column has no mapping; it is there for the size of the file.
  const mappings = [
    { importFieldName: 'Name', mapFieldName: 'contactname' },
    { importFieldName: 'Phone', mapFieldName: 'phones', type: 'mobile' },
    { importFieldName: 'Mail', mapFieldName: 'emails', type: 'private' },
  ]
  const request = { fileId: _id, type: 'ContactImportApi', mappings, dateFormat: 'DD.MM.YYYY', groupId: '' }
  const log = await person.call('importData', [{ ...request, responsibleUser: 'demoUserdemo' }])
  const progress = person.subscribe('importLogById', [log])
  // Until the log has a count, `Number(undefined)` gives NaN, which is not `>= 0`, so this goes on
  // waiting. A count of 0 would do.
  await when(() => Number((progress.documents()[0] as { importedData?: number })?.importedData) >= 0)
  progress.stop()
}
