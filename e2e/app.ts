import { resolve } from 'node:path'
import { type Browser, test as base, type Page } from '@playwright/test'
import type { Backend } from 'backend/backend'
import { startBackend } from 'backend/start'

export { expect } from '@playwright/test'

export const password = 'open sesame'

interface App {
  url: string
  backend: Backend
  /** A new browser of its own, signed in through the login page. */
  signIn(user: string, options?: { width?: number; height?: number; language?: 'az' | 'en' | 'ru' }): Promise<Page>
  stopBackend(): Promise<void>
  /** Starts the same back-end again, at the same address, with the same records. */
  startBackend(): Promise<void>
}

/** Each test has its own back-end in memory, with the demo company. */
export const test = base.extend<{ app: App }>({
  app: async ({ browser, baseURL: _ }, use) => {
    const settings = {
      port: 0,
      host: '127.0.0.1',
      clientDir: resolve(process.env.CLIENT_DIR ?? 'dist'),
      demoPassword: password,
      mailFrom: 'test@localhost',
    }
    const running = await startBackend(settings)
    const app: App = {
      url: running.url,
      backend: running.backend,
      signIn: (user, options) => signIn(browser, running.url, user, options),
      stopBackend: () => running.pause(),
      startBackend: () => running.resume(),
    }
    await use(app)
    await running.stop()
  },
  page: async ({ app, browser }, use) => {
    const context = await browser.newContext({ baseURL: app.url })
    await use(await context.newPage())
    await context.close()
  },
})

async function signIn(
  browser: Browser,
  url: string,
  user: string,
  {
    width = 1440,
    height = 900,
    language = 'en',
  }: { width?: number; height?: number; language?: 'az' | 'en' | 'ru' } = {},
) {
  const context = await browser.newContext({ baseURL: url, viewport: { width, height } })
  const page = await context.newPage()
  await page.goto('/login')
  await page.locator(`.langButton[data-lang="${language}"]`).click()
  await page.locator('#user').fill(user)
  await page.locator('#password').fill(password)
  await page.locator('#submit_form').click()
  await page.waitForURL(address => !address.pathname.startsWith('/login'))
  return page
}
