/*
 * Measures two things about deals: how long the back-end takes to publish one page of a very long
 * list, or the board, and how long a browser takes to draw a full board and drag a card across it.
 * The first part fills a Backend in this process and calls its host directly, so neither network
 * nor drawing counts. The second starts a back-end with a URL, swaps its deals for evenly spread
 * cards, and drives Chromium through sign-in, table and board. Both end in `report`, which prints
 * a figure beside its bound.
 */
import { chromium, type Page } from '@playwright/test'
import { Deals } from 'backend/deals/kinds'
import { foundDemoCompany } from 'backend/demo/company'
import { demoTenant } from 'backend/demo/people'
import { Incomes } from 'backend/finance/kinds'
import { Backend } from 'backend/platform/backend'
import { rules } from 'backend/rules'
import { startBackend } from 'backend/start'
import { Session } from 'live/server/LiveServer'
import { defaultCurrencyId } from 'model/platform/codes'
import type { WebSocket } from 'ws'
import { findChromium } from '../chromium'
import { openLogin } from './browser'
import { median, report } from './figures'
import { settings } from './surroundings'

const dealCount = 100_000
const cardCount = 1_000

const newestFirst = { createdAt: -1 }
/**
 * Label, sort, search and offset; an entry without an offset starts at 0. The text `(.*[` is no
 * valid regular expression, so that search works only if what is typed is taken as plain
 * characters.
 */
const searches: [what: string, sort: object, search?: object, offset?: number][] = [
  ['newest first', newestFirst],
  ['by budget, a page from the middle', { budget: 1 }, undefined, 50_000],
  ['part of a name', { leadname: 1 }, { leadname: 'ÇAY' }],
  ['a name that nobody has', newestFirst, { leadname: '(.*[' }],
  ['with something paid', newestFirst, { paymentStatus: true }],
  ['with a debt from 1,000 to 1,100', newestFirst, { debt: { start: 1000, end: 1100 } }],
  ['open ones with a late task', newestFirst, { status: 'null', task_overdue: true }],
]

/** The demo company's deals many times over, a fifth of them with a payment. */
export function addDeals({ store }: Backend, count: number, changes: object = {}) {
  const [deals, incomes] = [store.table(Deals, demoTenant), store.table(Incomes, demoTenant)]
  // Read before the loop adds anything, so copies are made from the deals that were there and not
  // from other copies. With no deals at all, the first round would fail on `deal.createdAt`.
  const known = deals.find()
  const [income] = incomes.find()
  store.database.transaction(() => {
    for (let index = 0; index < count; index++) {
      const deal = known[index % known.length]!
      // A second older per copy, which spreads 100,000 of them over almost 28 hours and gives the
      // sort by date something to do.
      const createdAt = new Date(deal.createdAt.getTime() - index * 1000)
      const _id = `benchDeal${index}`
      // Indexes 0, 5, 10 and so on get a project of their own, which the income below names too;
      // that is what ties a payment to its deal. The rest share the project of the deal they were
      // copied from.
      const project_id = index % 5 ? deal.project_id : `benchProject${index}`
      // `changes` comes last, so a caller can override any field, even the new `_id` or date.
      store.database.put(deals, { ...deal, _id, createdAt, project_id, index: index, ...changes })
      if (index % 5 === 0)
        store.database.put(incomes, { ...income!, _id: `benchIncome${index}`, project: `benchProject${index}` })
    }
  })
}

/** The time that the back-end needs for one page of a long list of deals, and for a board. */
export async function benchDeals() {
  const backend = new Backend(settings, rules)
  await foundDemoCompany(backend)
  addDeals(backend, dealCount)
  // `readyState` differs from `OPEN`, so code that compares the two takes this socket for one that
  // is not open.
  const session = new Session(backend.live.host, { readyState: 0, OPEN: 1 } as WebSocket, 'bench')
  session.person = { userId: 'demoUserdemo', token: '' }
  function time(what: string, name: string, args: unknown[]) {
    // With 15 runs the median is the eighth smallest. The first run is also printed by itself,
    // since it may have to build what later runs find ready.
    const times = Array.from({ length: 15 }, () => {
      const started = performance.now()
      backend.live.host.publish(session, name, args)
      return performance.now() - started
    })
    report(`  ${what} (first time ${times[0]!.toFixed(0)} ms)`, median(times), 'ms', 50)
  }
  console.log(`A page of 50 out of ${dealCount} deals`)
  for (const [what, sort, search, offset = 0] of searches) time(what, 'getLeads', [50, offset, sort, search])
  time('the board', 'kanbanLead', ['sales', 'none', {}, defaultCurrencyId])
  backend.store.close()
}

/** What somebody waits for who works on a full board. */
export async function benchBoard() {
  const { backend, url, stop } = await startBackend({ ...settings, dataDir: undefined })
  const stages = ['newRequest', 'meeting', 'offerSent', 'negotiation', 'contract']
  const table = backend.store.table(Deals, demoTenant)
  backend.store.database.transaction(() => {
    // Taken before the removal, as these deals serve as patterns for the cards after they are gone
    // from the table.
    const known = table.find()
    for (const { _id } of known) backend.store.database.remove(table, _id)
    for (let index = 0; index < cardCount; index++) {
      // Cards go to the stages in turn: 1,000 over five makes 200 in each column.
      const line = stages[index % stages.length]!
      const deal = { ...known[index % known.length]!, _id: `benchDeal${index}`, pipe: 'sales', line, index: index }
      backend.store.database.put(table, { ...deal, status: null, currency: defaultCurrencyId })
    }
  })
  const browser = await chromium.launch({ executablePath: findChromium() })
  const page = await openLogin(browser, url)
  await page.locator('#submit_form').click()
  // Going to another page before the sign-in has led away from `/login` could cut it off.
  await page.waitForURL(address => address.pathname !== '/login')
  await page.goto('/leads')
  const drawn: number[] = []
  for (let round = 0; round < 7; round++) {
    // Back to the table first, so that every round draws the board from nothing instead of finding
    // its cards in place.
    await page.locator('#table').click()
    await page.locator('tbody tr').first().waitFor()
    drawn.push(await page.evaluate(timeUntilDrawn, cardCount))
  }
  report(`A board of ${cardCount} deals, from the click until it is drawn`, median(drawn), 'ms', 500)
  // A screen shows 60 a second, so none is shorter than 16.7.
  report('  A frame while a card is dragged over it', await timeOfFrame(page), 'ms', 17)
  await browser.close()
  await stop()
}

/**
 * Runs inside the page: Playwright sends the function over as text, so it can use its argument and
 * the page's globals, but nothing else from this module.
 */
async function timeUntilDrawn(count: number) {
  const started = performance.now()
  document.querySelector<HTMLElement>('#pipeline')!.click()
  await new Promise<void>(resolve => {
    new MutationObserver((_, observer) => {
      if (document.querySelectorAll('.kanban-item').length < count) return
      observer.disconnect()
      // A frame callback runs before the browser paints, and the timer set in it comes after that,
      // so the painting is part of the time.
      requestAnimationFrame(() => setTimeout(resolve))
    }).observe(document.body, { childList: true, subtree: true })
  })
  return performance.now() - started
}

/** How long a frame stands until the next one comes, the longest but for one in twenty. */
async function timeOfFrame(page: Page) {
  // The button goes down and the card moves a little before frames are recorded, which keeps the
  // start of the drag out of the figures.
  const card = (await page.locator('.kanban-item').first().boundingBox())!
  await page.mouse.move(card.x + 60, card.y + 40)
  await page.mouse.down()
  await page.mouse.move(card.x + 70, card.y + 50, { steps: 3 })
  // As text, since the names that the compiler gives to functions mean nothing in the page.
  await page.evaluate(`
    window.frames_ = []
    let last = performance.now()
    requestAnimationFrame(function next(now) {
      window.frames_.push(now - last)
      last = now
      requestAnimationFrame(next)
    })`)
  for (let turn = 0; turn < 4; turn++) {
    await page.mouse.move(card.x + 900, card.y + 500, { steps: 40 })
    await page.mouse.move(card.x + 70, card.y + 50, { steps: 40 })
  }
  // Fetched while the card is still held, so the work of dropping it does not count.
  const frames = await page.evaluate(() => (window as unknown as { frames_: number[] }).frames_)
  await page.mouse.up()
  // Of 200 frames this takes index 190 in ascending order, which leaves nine longer ones out.
  return frames.sort((a, b) => a - b)[Math.floor(frames.length * 0.95)]!
}
