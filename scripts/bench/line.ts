import { connect, createServer, type Socket } from 'node:net'
import { setTimeout } from 'node:timers/promises'
import { type BrowserContext, chromium } from '@playwright/test'
import { startBackend } from 'backend/start'
import { findChromium } from '../chromium'
import { openLogin } from './browser'
import { median, report } from './figures'
import { settings } from './surroundings'

/** Milliseconds to the back-end and back. */
const delay = 100
/** Bytes a millisecond: 5 Mbit/s. */
const speed = 625
const rounds = 5

/** What people wait for who are far from their back-end. */
export async function benchLine() {
  const { url, stop } = await startBackend({ ...settings, dataDir: undefined })
  const line = await openLine(Number(new URL(url).port))
  const browser = await chromium.launch({ executablePath: findChromium() })
  const page = await openLogin(browser, line.url)
  await page.locator('#submit_form').click()
  await page.locator('.contactMenu a').click()
  const path = (await page.locator('tbody [href^="/contact/"]').first().getAttribute('href'))!
  const storageState = await page.context().storageState()

  const times: Record<'first' | 'again', number[]> = { first: [], again: [] }
  for (let round = 0; round < rounds; round++) {
    const context = await browser.newContext({ baseURL: line.url, storageState })
    times.first.push(await timeUntilCard(context, path))
    times.again.push(await timeUntilCard(context, path))
    await context.close()
  }
  console.log(`The card of a contact by its address, with ${delay} ms to the back-end and back`)
  report('  for somebody who was here before', median(times.again), 'ms', 1000)
  report('  for the first time', median(times.first), 'ms', 2000)
  await browser.close()
  line.close()
  await stop()
}

async function timeUntilCard(context: BrowserContext, path: string): Promise<number> {
  const page = await context.newPage()
  await page.goto(path, { waitUntil: 'commit' })
  const stands = await page.waitForFunction(
    () => document.querySelector('main h1') && !document.querySelector('main [aria-busy=true]') && performance.now(),
  )
  const time = Number(await stands.jsonValue())
  await page.close()
  return time
}

/** Leads to a port of this machine, as slowly as a line from elsewhere. */
async function openLine(port: number) {
  /** When the last byte for any of the connections will be through. */
  let free = 0
  const wayDown = (size: number) => {
    free = Math.max(free, performance.now()) + size / speed
    return free
  }
  const server = createServer(browser => {
    const backend = connect(port, '127.0.0.1')
    // Nobody can send before the other side has answered that it is there.
    const opened = performance.now() + delay
    carry(browser, backend, () => Math.max(opened, performance.now()))
    carry(backend, browser, wayDown)
  })
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const { port: own } = server.address() as { port: number }
  return { url: `http://127.0.0.1:${own}`, close: () => server.close() }
}

/** `sent` says when so many bytes have left. */
function carry(from: Socket, to: Socket, sent: (size: number) => number) {
  let latest = Promise.resolve()
  /** Everything in its order, however the timers end. */
  function later(act: () => void, size = 0) {
    const due = sent(size) + delay / 2
    latest = latest.then(() => setTimeout(due - performance.now())).then(act)
  }
  to.setNoDelay(true)
  from.on('data', data => later(() => to.write(data), data.length))
  from.on('close', () => later(() => to.destroy()))
  from.on('error', () => {})
}
