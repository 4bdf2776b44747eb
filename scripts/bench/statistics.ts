import { foundDemoCompany } from 'backend/demo/company'
import { Backend } from 'backend/platform/backend'
import { prepareLists } from 'backend/record/preparedLists'
import { rules } from 'backend/rules'
import { Session } from 'live/server/LiveServer'
import { defaultCurrencyId } from 'model/platform/codes'
import type { WebSocket } from 'ws'
import { addDeals } from './deals'
import { median, report } from './figures'
import { settings } from './surroundings'

const dealCount = 100_000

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
  const session = new Session(backend.live.host, { readyState: 0, OPEN: 1 } as WebSocket, 'bench')
  session.person = { userId: 'demoUserdemo', token: '' }

  /** For each figure alone: others are served between them. */
  const open = (days: number) =>
    questions.map(question => {
      const started = performance.now()
      const dateInterval = { start: daysAgo(days), end: daysAgo(0) }
      backend.live.host.publish(session, 'lead_statistics', [{ ...question, dateInterval }])
      return performance.now() - started
    })
  const sum = (times: number[]) => times.reduce((sum, time) => sum + time, 0)

  const first = open(30)
  console.log(`${questions.length} figures over ${dealCount} deals`)
  report('  The first time after a start', sum(first), 'ms')
  report('  The longest that others wait meanwhile', Math.max(...first), 'ms', 100)
  const periods = Array.from({ length: 15 }, (_, place) => sum(open(60 * place + 7)))
  report('  Any other period', median(periods), 'ms', 100)
  backend.store.close()
}
