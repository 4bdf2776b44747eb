/*
 * Starts a back-end as a process of its own, signs in to it and then plays the exchange: it posts
 * a ringing call, waits until the subscription to one's own calls shows it, and hangs up.
 */
import { when } from 'mobx'
import type { ExchangeSettings } from 'model/telephony/exchangeSettings'
import { median, report } from './figures'
import { backendFile, end, start } from './processes'
import { signIn } from './signIn'

const rounds = 40

/** How long it takes from what an exchange tells until it stands on somebody's screen. */
export async function benchCalls() {
  const { child: server, line: url } = await start(backendFile, [], /http\S+/)
  const browser = await signIn(url, 'neighbour')
  const settings = browser.subscribe('thisUserCompanySipSettings', [])
  const calls = browser.subscribe('ownCalls', [])
  await when(() => settings.ready && calls.ready)
  // The token and the extension come from the settings that this person is sent, so the calls ring
  // for the one who watches.
  const [{ apiWebhookToken, identities }] = settings.documents() as unknown as [ExchangeSettings]
  const message = { source: '0501112233', direction: 'INBOUND', internalNumber: identities[0]!.username }
  const tell = (callId: string, state: string, disposition: string) =>
    fetch(`${url}/azerizone/call/event?token=${apiWebhookToken}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ ...message, callId, state, disposition }),
    })

  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    const started = performance.now()
    // Not awaited, since the news may arrive before the reply to the request.
    void tell(`call ${round}`, 'UPDATE', 'RING')
    await when(() => calls.documents().length === 1)
    times.push(performance.now() - started)
    await tell(`call ${round}`, 'HANGUP', 'ANSWERED')
    // The list has to be empty again, or the next round would find one call there at once and
    // measure nothing.
    await when(() => calls.documents().length === 0)
  }
  report('The news of a call, until the browser of whom it rings for has it', median(times), 'ms', 50)
  browser.close()
  await end(server)
}
