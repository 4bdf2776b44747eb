import type { AddressInfo } from 'node:net'
import { resolve } from 'node:path'
import { test as base, type Page } from '@playwright/test'
import { Backend } from 'backend/backend'
import { foundDemoCompany } from 'backend/demo/company'
import { startHttp } from 'backend/http'
import { Users } from 'backend/kinds'
import type { LanguageCode } from 'model/reference'

export { expect } from '@playwright/test'

export const password = 'open sesame'

interface App {
  url: string
  backend: Backend
  /** A new browser of its own, signed in through the login page. */
  signIn(user: string, options?: { width?: number; height?: number; language?: LanguageCode }): Promise<Page>
  /** Ends all connections and takes no new ones, like a killed process. */
  stopBackend(): Promise<void>
  /** Is there again, at the same address, with the same records. */
  startBackend(): Promise<void>
}

/** Each test has its own back-end in memory, with the demo company. */
export const test = base.extend<{ app: App }>({
  app: async ({ browser }, use) => {
    const backend = new Backend({
      port: 0,
      host: '127.0.0.1',
      clientDir: resolve(process.env.CLIENT_DIR ?? 'dist'),
      demoPassword: password,
      mailFrom: 'test@localhost',
    })
    await foundDemoCompany(backend)
    let http = await startHttp(backend)
    const { port } = http.server.address() as AddressInfo
    const url = `http://127.0.0.1:${port}`
    backend.publicUrl = url

    await use({
      url,
      backend,
      async signIn(user, { width = 1440, height = 900, language = 'en' } = {}) {
        speak(backend, user, language)
        const context = await browser.newContext({ baseURL: url, viewport: { width, height } })
        const page = await context.newPage()
        await page.goto('/login')
        await page.locator('#user').fill(user)
        await page.locator('#password').fill(password)
        await page.locator('#submit_form').click()
        // The working frame, or the screen that says why there is none.
        await page.locator('.body, #logout').first().waitFor()
        return page
      },
      stopBackend: () => http.close(),
      async startBackend() {
        http = await startHttp(backend, port)
      },
    })
    await http.close()
    backend.store.close()
  },

  page: async ({ app, browser }, use) => {
    const context = await browser.newContext({ baseURL: app.url })
    await use(await context.newPage())
    await context.close()
  },
})

/** Sets the language in the person's profile, as the profile page does. */
function speak({ store }: Backend, username: string, language: LanguageCode) {
  const users = store.table(Users, '')
  const [user] = users.lookUp('username', username)
  if (user)
    store.database.transaction(() => store.database.put(users, { ...user, profile: { ...user.profile, language } }))
}
