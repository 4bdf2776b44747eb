// Measures the speed that the system promises, and prints each figure beside its bound. It fails nothing.
import { spawn, spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { chromium, type Page } from '@playwright/test'
import { Backend } from 'backend/backend'
import { foundDemoCompany } from 'backend/demo/company'
import { demoTenant } from 'backend/demo/people'
import { Contacts, Notes } from 'backend/kinds'
import { settingsFrom } from 'backend/settings'
import { startBackend } from 'backend/start'
import { Collection } from 'live/client/Collection'
import { Connection } from 'live/client/Connection'
import { Session } from 'live/server/LiveServer'
import { when } from 'mobx'
import { NoteRecord } from 'model/notes'
import { clean } from 'model/schema'
import { WebSocket } from 'ws'
import { ensureChromium, findChromium } from './chromium'

const contactCount = 100_000
const subscriptionCount = 500
const folder = mkdtempSync(join(tmpdir(), 'tolvan-bench-'))
const env = { ...process.env, PORT: '0', DATA_DIR: join(folder, 'data'), CLIENT_DIR: join(folder, 'client') }
const password = 'bench'

const median = (figures: number[]) => figures.toSorted((a, b) => a - b)[figures.length >> 1]!

function report(what: string, figure: number, unit: string, bound?: number) {
  const limit = bound === undefined ? '' : `(bound ${bound} ${unit})${figure > bound ? '  OVER' : ''}`
  console.log(`${what.padEnd(72)}${figure.toFixed(1).padStart(8)} ${unit.padEnd(3)} ${limit}`)
}

// Pages out of a hundred thousand contacts

const nameFirst = { contactname: 1 }
const newestFirst = { createdAt: -1 } as const
const searches: [what: string, sort: object, search?: object, offset?: number][] = [
  ['newest first', newestFirst],
  ['by name', nameFirst],
  ['by name, a page from the middle', nameFirst, undefined, 50_000],
  ['by birthday, the last page', { birthday: -1 }, undefined, 99_950],
  ['part of a name', nameFirst, { contactname: 'ƏLİ' }],
  ['a name that nobody has', newestFirst, { contactname: '(.*[' }],
  ['part of a phone number', newestFirst, { phones: '050 014 20' }],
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

async function benchPages() {
  const backend = new Backend({ ...settingsFrom(env), demoPassword: password })
  await foundDemoCompany(backend)
  addContacts(backend, contactCount)
  const all: number[] = []
  for (const username of ['demo', 'seller']) {
    const session = new Session(backend.live.host, { readyState: 0, OPEN: 1 } as WebSocket, 'bench')
    session.person = { userId: `demoUser${username}`, token: '' }
    for (const [what, sort, search, offset = 0] of searches) {
      const times = Array.from({ length: 15 }, () => {
        const started = performance.now()
        backend.live.host.publish(session, 'getContacts', [50, offset, sort, search])
        return performance.now() - started
      })
      all.push(...times)
      report(`  ${username}: ${what} (first time ${times[0]!.toFixed(0)} ms)`, median(times), 'ms')
    }
  }
  report(`A page of 50 out of ${contactCount} contacts`, median(all), 'ms', 50)
  backend.store.close()
}

/** The demo company's contacts many times over, each with a name of its own. */
function addContacts({ store }: Backend, count: number) {
  const table = store.table(Contacts, demoTenant)
  const contacts = table.find()
  store.database.transaction(() => {
    for (let place = contacts.length; place < count; place++) {
      const contact = contacts[place % contacts.length]!
      const [surname] = contacts[(place * 7) % contacts.length]!.contactname.split(' ').slice(-1)
      store.database.put(table, {
        ...contact,
        _id: `benchContact${place}`,
        contactname: `${contact.contactname.split(' ')[0]} ${surname} ${place}`,
        createdAt: new Date(contact.createdAt.getTime() - place * 1000),
      })
    }
  })
}

// One change with many subscriptions open

/** What a browser on the contacts page has open; each looks at a list of its own. */
const subscriptionsOf = (browser: number): [name: string, ...args: unknown[]][] => [
  ['ownUser'],
  ['user_access'],
  ['thisComaniesResponsibleUsers'],
  ['tags'],
  ['fieldsSettingsData', 'contact'],
  ['getContacts', 50, 0, newestFirst],
  ['getContacts', 25, browser * 25, nameFirst],
  ['getContacts', 25, 0, newestFirst, { responsibleUser: 'demoUserseller', contactname: 'a' }],
  ['getContacts', 10, 0, newestFirst, { phones: '050' }],
  ['getCompanies', 50, 0, newestFirst],
]

/** Signs somebody in, as a browser does that is opened anew. */
async function signIn(url: string, username: string) {
  Object.assign(globalThis, { WebSocket })
  const collections = new Map<string, Collection>()
  const connection = new Connection({
    url: `${url.replace('http', 'ws')}/live`,
    collection: name => collections.get(name) ?? collections.set(name, new Collection()).get(name)!,
    resume: async connection => void (await connection.callAhead('login', [username, password])),
  })
  await when(() => connection.connected)
  return connection
}

/** Runs in a process of its own, so that only the back-end's work counts. */
async function openCrowd(url: string) {
  const people = ['demo', 'manager', 'seller', 'murad']
  const browsers = subscriptionCount / subscriptionsOf(0).length
  for (let browser = 0; browser < browsers; browser++) {
    const connection = await signIn(url, people[browser % people.length]!)
    const open = subscriptionsOf(browser).map(([name, ...args]) => connection.subscribe(name, args))
    await when(() => open.every(({ ready }) => ready))
  }
  console.log('open')
}

/** Starts another process of this system, and waits for the line that says it is ready. */
async function start(file: string, args: string[], ready: RegExp) {
  const child = spawn(process.execPath, ['--import', 'tsx', file, ...args], {
    env,
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const line = await new Promise<string>(resolve => {
    child.stdout.on('data', data => {
      const [found] = ready.exec(String(data)) ?? []
      if (found) resolve(found)
    })
  })
  return { child, line }
}

async function benchChange() {
  const { child: server, line: url } = await start('backend/main.ts', [], /http\S+/)
  const { child: crowd } = await start(process.argv[1]!, [url], /open/)
  const actor = await signIn(url, 'demo')
  const watcher = await signIn(url, 'manager')
  const list = watcher.subscribe('getContacts', [50, 0, newestFirst])
  await when(() => list.ready)
  const times: number[] = []
  for (let round = 0; round < 40; round++) {
    const { _id } = list.documents()[0]!
    const started = performance.now()
    void actor.call('removeContact', [_id])
    await when(() => list.documents()[0]!._id !== _id)
    times.push(performance.now() - started)
    await new Promise(resolve => setTimeout(resolve, 100))
  }
  report(
    `One change with ${subscriptionCount} subscriptions open, until another browser has it`,
    median(times),
    'ms',
    50,
  )
  for (const connection of [actor, watcher]) connection.close()
  for (const child of [crowd, server]) child.kill()
}

// The first page

function benchFirstPage() {
  spawnSync('npx', ['vite', 'build', '--logLevel', 'warn'], {
    env,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  const page = readFileSync(join(env.CLIENT_DIR, 'index.html'), 'utf8')
  const files = [...page.matchAll(/(?:src|href)="([^"]+\.(?:js|css))"/g)].map(([, path]) => join(env.CLIENT_DIR, path!))
  const size = files.reduce((sum, file) => sum + gzipSync(readFileSync(file)).length, 0)
  report('First load of the login page, compressed scripts and styles', size / 1000, 'kB', 250)
}

// What a person waits for

async function benchBrowser() {
  await ensureChromium()
  const { backend, url, stop } = await startBackend({
    ...settingsFrom(env),
    demoPassword: password,
    dataDir: undefined,
  })
  addContacts(backend, 10_000)
  const browser = await chromium.launch({ executablePath: findChromium() })
  const page = await browser.newPage({ baseURL: url, viewport: { width: 1440, height: 900 } })
  await page.goto('/login')
  await page.locator('#user').fill('demo')
  await page.locator('#password').fill(password)
  await page.locator('#submit_form').click()
  await page.locator('.body').waitFor()
  await benchCard(backend, page)
  await benchFiles(page)
  await browser.close()
  await stop()
}

async function benchCard(backend: Backend, page: Page) {
  const newest = backend.store.table(Contacts, demoTenant).page({ sort: newestFirst }, 0, 10)
  for (const { _id } of newest) addNotes(backend, _id, 200)
  await page.goto('/contacts')
  const times: number[] = []
  for (const { _id } of newest) {
    await page.locator(`tbody [href="/contact/${_id}"]`).waitFor()
    await page.waitForLoadState('networkidle')
    times.push(await page.evaluate(timeToCard, _id))
    await page.goBack()
  }
  const what = 'A click among 10000 contacts until the card with its 200 notes is drawn'
  report(what, median(times), 'ms', 100)
}

async function benchFiles(page: Page) {
  const dialog = page.getByRole('dialog')
  /** From the press of the button until that is there. */
  async function timeUntil(wait: () => Promise<unknown>) {
    const started = performance.now()
    await Promise.all([wait(), dialog.locator('[type=submit]').click()])
    return performance.now() - started
  }
  await page.locator('#export').click()
  report('An export of 500 contacts', await timeUntil(() => page.waitForEvent('download')), 'ms')

  await page.locator('#import').click()
  const lines = Array.from({ length: 10_000 }, (_, place) => `Person ${place};050 ${place};person${place}@mail.example`)
  const buffer = Buffer.from(['Name;Phone;Mail', ...lines].join('\n'))
  await dialog.locator('[type=file]').setInputFiles({ name: 'people.csv', mimeType: 'text/csv', buffer })
  for (const [column, target] of [
    ['Name', 'Contact name and surname'],
    ['Phone', 'Mobile phone'],
    ['Mail', 'Private'],
  ])
    await dialog.getByLabel(`: ${column}`).selectOption(target!)
  const imported = () => dialog.locator('#okImport').waitFor({ timeout: 120_000 })
  report('An import of 10000 contacts', await timeUntil(imported), 'ms')
}

/** Runs in the page. */
async function timeToCard(id: string) {
  const started = performance.now()
  document.querySelector<HTMLElement>(`tbody [href="/contact/${id}"]`)!.click()
  await new Promise<void>(resolve => {
    new MutationObserver((_, observer) => {
      // The notes are the last to come.
      if (!document.querySelector('article')) return
      observer.disconnect()
      requestAnimationFrame(() => setTimeout(resolve))
    }).observe(document.body, { childList: true, subtree: true })
  })
  return performance.now() - started
}

function addNotes({ store }: Backend, contact_id: string, count: number) {
  store.database.transaction(() => {
    for (let place = 0; place < count; place++) {
      const note = clean(NoteRecord, { contact_id, text: `Note ${place}`, user_id: 'demoUserseller' })
      store.database.put(store.table(Notes, demoTenant), note)
    }
  })
}

const [crowdUrl] = process.argv.slice(2)
if (crowdUrl) await openCrowd(crowdUrl)
else {
  await benchPages()
  await benchChange()
  benchFirstPage()
  await benchBrowser()
}
rmSync(folder, { recursive: true })
