/*
 * Follows one push subscription from sign-in to sign-out. A fake subscription is planted in the
 * browser, the backend stores its endpoint with the login, a push sent over the DevTools protocol
 * reaches the service worker, and signing out removes the endpoint again. The reload matters: init
 * scripts run on later navigations, not on the page that is already open.
 */
import { Logins } from 'backend/platform/kinds'
import { expect, test } from './app'

const endpoint = 'https://push.example/device'

test('who allows messages gets them in this browser, until he signs out', async ({ app }) => {
  const page = await app.signIn('demo')
  const context = page.context()
  // A browser without a window allows none, and its maker gives addresses on the internet.
  await context.addInitScript(endpoint => {
    Object.defineProperty(Notification, 'permission', { value: 'granted' })
    let subscription: PushSubscription | null = null
    const toJSON = () => ({ endpoint, keys: { p256dh: 'key', auth: 'secret' } })
    const unsubscribe = async () => {
      subscription = null
      return true
    }
    PushManager.prototype.getSubscription = async () => subscription
    PushManager.prototype.subscribe = async () => {
      subscription = { endpoint, unsubscribe, toJSON } as unknown as PushSubscription
      return subscription
    }
  }, endpoint)
  await page.reload()
  // Counts logins by endpoint in the backend's store, so one function serves both ends: 1 after
  // the reload, 0 after signing out.
  const known = () => app.backend.store.table(Logins, '').lookUp('sessions.playerIds.web.endpoint', endpoint).length
  await expect.poll(known).toBe(1)

  const [worker] = context.serviceWorkers()
  await worker!.evaluate(() => {
    const scope = globalThis as unknown as { registration: ServiceWorkerRegistration; shown: unknown }
    // What would be shown is kept on the worker's global scope, where shown() reads it from the
    // test.
    scope.registration.showNotification = async (_title, { body, data } = {}) => {
      scope.shown = [body, data]
    }
  })
  const browser = await context.newCDPSession(page)
  // Listens before ServiceWorker.enable is sent, since enabling is what starts the reports that
  // carry the registration id.
  const found = new Promise<string>(resolve =>
    browser.on('ServiceWorker.workerRegistrationUpdated', ({ registrations }) =>
      resolve(registrations[0]!.registrationId),
    ),
  )
  await browser.send('ServiceWorker.enable')
  await browser.send('ServiceWorker.deliverPushMessage', {
    origin: app.backend.publicUrl,
    registrationId: await found,
    data: JSON.stringify({ id: 'one', text: 'Aysel has called', link: '/contacts' }),
  })
  const shown = () => worker!.evaluate(() => (globalThis as unknown as { shown: unknown }).shown)
  await expect.poll(shown).toEqual(['Aysel has called', '/contacts'])

  await page.locator('.logout').click()
  await expect(page).toHaveURL(/\/login$/)
  expect(known()).toBe(0)
})
