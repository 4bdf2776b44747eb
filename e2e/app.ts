import type { AddressInfo } from 'node:net'
import { resolve } from 'node:path'
import { test as base, expect, type Locator, type Page } from '@playwright/test'
import { foundDemoCompany } from 'backend/demo/company'
import { demoTenant } from 'backend/demo/people'
import { startHttp } from 'backend/http'
import { Backend } from 'backend/platform/backend'
import { type Kind, Logins, Users } from 'backend/platform/kinds'
import { hashToken, newToken } from 'backend/platform/secrets'
import { refuse } from 'backend/refuse'
import { rules } from 'backend/rules'
import type { Document, Selector } from 'live/selector'
import type { ModuleName } from 'model/accounts/rights'
import type { LanguageCode } from 'model/platform/reference'

export { expect }

export const password = 'open sesame'

export interface App {
  backend: Backend
  /** What the demo company has stored. */
  find<Doc extends Document>(kind: Kind<Doc>, selector?: Selector<NoInfer<Doc>>): Doc[]
  /** Stores records as they are, also over those with the same ids; open pages hear of it. */
  put<Doc extends Document>(kind: Kind<Doc>, ...documents: Doc[]): void
  remove<Doc extends Document>(kind: Kind<Doc>, documents: Doc[]): void
  /** Takes rights from a user group: to do something with these records, or to see fields of theirs. */
  refuse(groupId: string, module: ModuleName, ...names: string[]): void
  /** A new browser of its own, where the person has signed in before. */
  signIn(username: string, options?: SignInOptions): Promise<Page>
  /** Ends all connections and takes no new ones, like a killed process. */
  stopBackend(): Promise<void>
  /** Is there again, at the same address, with the same records. With a page: waits until that has found it. */
  startBackend(page?: Page): Promise<void>
}

interface SignInOptions {
  width?: number
  height?: number
  language?: LanguageCode
  /** A real phone: taps, and a window that gets wider with what stands in it. */
  isMobile?: boolean
}

/** Each test has its own back-end in memory, with the demo company. */
export const test = base.extend<{ app: App }>({
  app: async ({ browser }, use) => {
    const clientDir = resolve(process.env.CLIENT_DIR || 'dist/client')
    const settings = { port: 0, host: '127.0.0.1', clientDir, demoPassword: password, mailFrom: 'test@localhost' }
    const backend = new Backend(settings, rules)
    await foundDemoCompany(backend)
    const { host } = backend.live
    const { call } = host
    // As from a tab of an earlier version: whatever a form sends beside what its method knows is refused.
    host.call = (session, name, args) => call(session, name, args, true)
    let http = await startHttp(backend)
    const { port } = http.server.address() as AddressInfo
    backend.publicUrl = `http://127.0.0.1:${port}`
    const { database } = backend.store
    const refused: string[] = []
    const tableOf = <Doc extends Document>(kind: Kind<Doc>) => backend.store.table(kind, demoTenant)

    const app: App = {
      backend,
      find: (kind, selector) => tableOf(kind).find(selector),
      put: (kind, ...documents) =>
        database.transaction(() => {
          for (const document of documents) database.put(tableOf(kind), document)
        }),
      remove: (kind, documents) =>
        database.transaction(() => {
          for (const { _id } of documents) database.remove(tableOf(kind), _id)
        }),
      refuse: (groupId, module, ...names) => refuse(backend, groupId, module, ...names),
      async signIn(username, { width = 1440, height = 900, language = 'en', isMobile = false } = {}) {
        // As the profile page does it.
        for (const user of app.find(Users, { username }))
          app.put(Users, { ...user, profile: { ...user.profile, language } })
        const localStorage = [{ name: 'loginToken', value: newLogin(backend, username) }]
        const storageState = { cookies: [], origins: [{ origin: backend.publicUrl, localStorage }] }
        const viewport = { width, height }
        const context = await browser.newContext({ viewport, isMobile, hasTouch: isMobile, storageState })
        context.on('console', message => {
          if (message.text().includes('Content Security Policy')) refused.push(message.text())
        })
        const page = await context.newPage()
        await page.goto('/')
        // The working frame, or the screen that says why there is none.
        await page.locator('.body, #logout').first().waitFor()
        return page
      },
      stopBackend: () => http.close(),
      async startBackend(page) {
        const found = page && hasReconnected(page)
        http = await startHttp(backend, port)
        await found
      },
    }
    await use(app)
    expect(refused, 'The page does something that its own headers forbid.').toEqual([])
    // Left open, they would go on looking for their back-end.
    await Promise.all(browser.contexts().map(context => context.close()))
    await http.close()
    backend.store.close()
  },

  baseURL: ({ app }, use) => use(app.backend.publicUrl),
})

/** A token as browsers keep it. The login page has tests of its own. */
function newLogin({ store }: Backend, username: string): string {
  const token = newToken()
  const [user] = store.table(Users, '').lookUp('username', username)
  const logins = store.table(Logins, '')
  const login = logins.get(user!._id)!
  const sessions = [...login.sessions, { token: hashToken(token), since: new Date() }]
  store.database.transaction(() => store.database.put(logins, { ...login, sessions }))
  return token
}

// What every list has

export const total = (page: Page) => page.getByRole('heading', { level: 1 })
export const rows = (page: Page) => page.locator('tbody tr')
export const pager = (page: Page) => page.locator('.table-pagination')

/** Goes there by keyboard. */
export async function tabTo(wanted: Locator) {
  while (!(await wanted.evaluate(element => element === document.activeElement)))
    await wanted.page().keyboard.press('Tab')
}

/** Gives back a switch: while it is on, the page loses all that the back-end says. It counts from the next reload on. */
export async function losingAnswers(page: Page) {
  let isDeaf = false
  await page.routeWebSocket(/\/live/, socket => {
    const backend = socket.connectToServer()
    backend.onMessage(message => {
      if (!isDeaf) socket.send(message)
    })
  })
  return (on: boolean) => {
    isDeaf = on
  }
}

/** Gives back a switch: while it is on, the page waits for all that the back-end says. It counts from the next reload on. */
export async function delayingAnswers(page: Page) {
  let late: (() => void)[] | undefined
  await page.routeWebSocket(/\/live/, socket => {
    const backend = socket.connectToServer()
    backend.onMessage(message => {
      if (late) late.push(() => socket.send(message))
      else socket.send(message)
    })
  })
  return (on: boolean) => {
    for (const send of late ?? []) send()
    late = on ? [] : undefined
  }
}

/** A page asks for its subscriptions again as soon as it is connected and signed in. */
const hasReconnected = (page: Page) =>
  new Promise<void>(resolve => {
    page.on('websocket', socket =>
      socket.on('framesent', ({ payload }) => {
        if (String(payload).includes('"subscribe"')) resolve()
      }),
    )
  })
