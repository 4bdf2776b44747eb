/*
 * While a crowd in another process keeps its subscriptions open, one person removes the newest
 * contact 40 times, and the clock runs until the list of a second person shows it.
 */
import { when } from 'mobx'
import { median, report } from './figures'
import { backendFile, end, start } from './processes'
import { signIn } from './signIn'

const browserCount = 50
/**
 * Serves only the label: 10 for each of 50 browsers make 500. It has to agree with what the crowd
 * opens, which is told just the number of browsers.
 */
const subscriptionCount = 10 * browserCount

/** How long a change takes to reach another browser, with the records that are on disk already. */
export async function benchChanges() {
  const { child: server, line: url } = await start(backendFile, [], /http\S+/)
  const { child: crowd } = await start('scripts/bench/crowd.ts', [url, `${browserCount}`], /open/)
  const actor = await signIn(url, 'demo')
  const watcher = await signIn(url, 'manager')
  const list = watcher.subscribe('getContacts', [50, 0, { createdAt: -1 }])
  await when(() => list.ready)
  const times: number[] = []
  for (let round = 0; round < 40; round++) {
    const { _id } = list.documents()[0]!
    const started = performance.now()
    void actor.call('removeContact', [_id])
    // The removed contact stood first, so the change has arrived once another one does.
    await when(() => list.documents()[0]!._id !== _id)
    times.push(performance.now() - started)
    await new Promise(resolve => setTimeout(resolve, 100))
  }
  const what = `One change with ${subscriptionCount} subscriptions open, until another browser has it`
  report(what, median(times), 'ms', 50)
  for (const connection of [actor, watcher]) connection.close()
  for (const child of [crowd, server]) await end(child)
}
