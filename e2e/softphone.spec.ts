import type { Page } from '@playwright/test'
import { demoTenant } from 'backend/demo/people'
import { Calls } from 'backend/platform/correspondence'
import { Tenants } from 'backend/platform/kinds'
import { findChromium } from '../scripts/chromium'
import { type App, expect, test } from './app'

test.use({
  launchOptions: {
    executablePath: findChromium(),
    // A microphone that beeps, and nobody who has to allow it.
    args: [
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      '--autoplay-policy=no-user-gesture-required',
    ],
  },
})

/** The company has a telephony server for softphones. */
function connect(app: App) {
  const [tenant] = app.find(Tenants, { _id: demoTenant })
  const { identities } = tenant!.sipSettings!
  const server = { server: 'wss://phone.example/verto', sipRegistrar: { host: 'phone.example' } }
  app.put(Tenants, { ...tenant!, sipSettings: { provider: 'sip2', ...server, identities } })
}

const phoneOf = (page: Page) => page.frameLocator('[name=callFrame]')

/** How loud the other side is just now. */
const loudness = (page: Page) =>
  page.frame({ name: 'callFrame' })!.evaluate(async () => {
    const { srcObject } = document.querySelector<HTMLAudioElement>('#webcam')!
    const context = new AudioContext()
    const analyser = context.createAnalyser()
    context.createMediaStreamSource(srcObject as MediaStream).connect(analyser)
    const samples = new Float32Array(analyser.fftSize)
    let loudest = 0
    for (let round = 0; round < 20; round++) {
      await new Promise(resolve => setTimeout(resolve, 60))
      analyser.getFloatTimeDomainData(samples)
      loudest = Math.max(loudest, ...samples)
    }
    await context.close()
    return loudest
  })

test('two colleagues hear each other, hold the call and hang up', async ({ app }) => {
  connect(app)
  const [caller, called] = [await app.signIn('demo'), await app.signIn('manager')]
  await expect(phoneOf(called).locator('#online')).toBeAttached()
  await caller.locator('.chat-launcher').click()
  const phone = phoneOf(caller)
  await phone.locator('#ext').fill('102')
  await phone.locator('#ext').press('Enter')

  await phoneOf(called).locator('#ansbtn').click()
  await expect(phone.locator('#calltitle')).toHaveText('Talking to: 102')
  for (const page of [caller, called]) await expect.poll(() => loudness(page)).toBeGreaterThan(0.01)

  await phone.locator('#hold').click()
  await expect(phone.locator('#callOnHold')).toBeVisible()
  await expect.poll(() => loudness(called)).toBeLessThan(0.001)
  await phone.locator('#resumeCall').click()
  await expect.poll(() => loudness(called)).toBeGreaterThan(0.01)

  await phoneOf(called).locator('#hupbtn').click()
  await expect(phone.locator('#main_info')).toHaveText('Call ended')
  const [stored] = app.backend.store.entries(Calls, demoTenant).newest({}, 0, 1)
  expect(stored).toMatchObject({ callStatus: 'internal', disposition: 'answered', userNumber: '101', number: '102' })
})
