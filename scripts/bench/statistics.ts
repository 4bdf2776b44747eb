/*
 * Measures a dashboard of deal figures over a large number of deals, all within this process.
 * First the figures are asked for directly, one by one, which gives the whole wait of one visitor
 * and the longest single block for the others. Then many connected pages subscribe to the same
 * figures, and the clock runs from a changed deal until the last page has heard of it. Both parts
 * work on one back-end, whose lists are prepared before the first question.
 */
import { Deals } from 'backend/deals/kinds'
import { foundDemoCompany } from 'backend/demo/company'
import { demoTenant } from 'backend/demo/people'
import { Backend } from 'backend/platform/backend'
import { prepareLists } from 'backend/record/preparedLists'
import { rules } from 'backend/rules'
import { Session } from 'live/server/LiveServer'
import { encode } from 'live/wire'
import { defaultCurrencyId } from 'model/platform/codes'
import type { WebSocket } from 'ws'
import { addDeals } from './deals'
import { median, report } from './figures'
import { settings } from './surroundings'

const dealCount = 100_000
const pageCount = 50

/** A page with a dozen figures, as a dashboard has them. */
const questions = [
  ...['all', 'open', 'successful', 'failed'].flatMap(status =>
    [undefined, 'by_users', 'by_source'].map(groupOption => ({ status, groupOption, currency: defaultCurrencyId })),
  ),
]

const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000)

/** What somebody waits for who opens such a page, and everybody else meanwhile. */
export async function benchStatistics() {
  const backend = new Backend(settings, rules)
  await foundDemoCompany(backend)
  addDeals(backend, dealCount)
  await prepareLists(backend)
  // The state is not OPEN and there is nothing to send with: the questions below go straight to
  // the host.
  const session = new Session(backend.live.host, { readyState: 0, OPEN: 1 } as WebSocket, 'bench')
  session.person = { userId: 'demoUserdemo', token: '' }

  /** Asks for each figure alone: others are served between them. */
  const open = (days: number) =>
    questions.map(question => {
      const started = performance.now()
      const dateInterval = { start: daysAgo(days), end: daysAgo(0) }
      backend.live.host.publish(session, 'lead_statistics', [{ ...question, dateInterval }])
      return performance.now() - started
    })
  const sum = (times: number[]) => times.reduce((sum, time) => sum + time, 0)

  // This has to stay the first call of open, or it would no longer show the first time after a
  // start.
  const first = open(30)
  console.log(`${questions.length} figures over ${dealCount} deals`)
  report('  The first time after a start', sum(first), 'ms')
  report('  The longest that others wait meanwhile', Math.max(...first), 'ms', 100)
  // The periods are 7, 67, 127 and so on up to 847 days long, so none repeats another or the 30
  // days above.
  const periods = Array.from({ length: 15 }, (_, index) => sum(open(60 * index + 7)))
  report('  Any other period', median(periods), 'ms', 100)
  report(`  One change, until ${pageCount} open pages have it`, await timeOfChange(backend), 'ms', 50)
  backend.store.close()
}

/** The time from a deal that somebody changes to the last page that is told its new figures. */
async function timeOfChange({ live, store }: Backend) {
  // Made once, so that all pages ask for the very same interval.
  const query = { dateInterval: { start: daysAgo(30), end: daysAgo(0) } }
  const subscriptions = questions.map((question, subscribe) => ({
    subscribe,
    name: 'lead_statistics',
    args: [{ ...question, ...query }],
  }))
  // The pages that have not heard anything since the last change, by their index.
  const waiting = new Set<number>()
  let told = () => {}
  const pages = Array.from({ length: pageCount }, (_, index) => {
    function send(_news: string, sent: () => void) {
      queueMicrotask(sent)
      // Only the first news of a page counts, as delete is false for any later one. The page that
      // empties the set stops the clock.
      if (waiting.delete(index) && waiting.size === 0) told()
    }
    const session = live.connect({ readyState: 1, OPEN: 1, bufferedAmount: 0, on() {}, send } as never, 'bench')
    session.person = { userId: index % 2 ? 'demoUsermanager' : 'demoUserdemo', token: '' }
    return session
  })
  async function untilAllHaveNews(change: () => void) {
    const started = performance.now()
    // The promise and the set of waiting pages stand before the change is made, because news may
    // be sent while it still runs.
    const all = new Promise<void>(resolve => {
      told = resolve
    })
    for (const index of pages.keys()) waiting.add(index)
    change()
    await all
    const time = performance.now() - started
    // News that trails behind arrives in this pause, which is not in the time taken. Otherwise it
    // would count as an answer to the next change.
    await new Promise(resolve => setTimeout(resolve, 50))
    return time
  }
  await untilAllHaveNews(() => {
    for (const page of pages) page.receive(Buffer.from(encode(subscriptions)))
  })
  const deals = store.table(Deals, demoTenant)
  // A deal of the last 20 days lies well inside the 30 that the pages ask for.
  const { _id } = deals.find().find(({ groupId, createdAt }) => groupId === 'none' && createdAt > daysAgo(20))!
  const times: number[] = []
  // The round becomes the budget, from 1 to 15, so each write differs from the one before.
  for (let round = 1; round <= 15; round++)
    times.push(
      await untilAllHaveNews(() =>
        store.database.transaction(() => store.database.put(deals, { ...deals.get(_id)!, budget: round })),
      ),
    )
  return median(times)
}
