import { setImmediate as nextTurn, setTimeout as wait } from 'node:timers/promises'
import type { Backend } from 'backend/platform/backend'
import { NoAnswer, TryLater } from 'backend/platform/mayReach'
import { CompanyMe, type Me } from 'backend/platform/me'
import { onItsOwn } from 'backend/platform/onItsOwn'
import { isDiskFull } from 'backend/platform/storage'
import { CallError } from 'live/CallError'
import { Outgoing } from './kinds'

/** What became of a message that was handed over. */
export type Outcome<Answer> =
  | { state: 'answered'; answer: Answer }
  | { state: 'refused'; error: CallError }
  /** No answer has come, and none will: it may have arrived. */
  | { state: 'unknown' }

/** A way for messages to leave the house, such as SMS. */
export interface Channel<Answer = unknown> {
  name: string
  /** How many of a company are on their way at one time, or of each mailbox; those of a chat keep their order with 1. */
  atOnce: number
  /** Hands a stored message to its gateway: once for each, whatever happens, unless that wants it later. */
  send(me: Me, id: string): Promise<Answer>
  /** Writes the outcome into the message. A message that is still known has one in the end. */
  settle(me: Me, id: string, outcome: Outcome<Answer>): void
  /** Writes down why the message stays on its way. */
  putOff?(me: Me, id: string, reason: CallError): void
}

/** An answer that takes longer does not come. */
const longestWait = 10 * 60_000
/** With up to ten minutes between them, these take half a day. */
const mostDelays = 75

/** How many of each company, channel and mailbox are being sent. */
const busy = new WeakMap<Backend, Map<string, number>>()

/**
 * Sends these messages, which are stored as "sending" in the same transaction: all of it happens, or nothing. A message
 * that is sent again gets on its way again. Where they leave from different mailboxes, a slow one holds up its own alone.
 */
export function sendOut(me: Me, channel: Channel, ids: readonly string[], from?: string) {
  for (const _id of ids) me.insert(Outgoing, { _id, channel: channel.name, from, isHandedOver: false })
  me.afterwards(() => workOff(me.backend, me.tenantId, channel, from))
}

/** Whether the message never leaves, as it is not being handed over just now. */
export const takeBack = (me: Me, id: string): boolean =>
  me.get(Outgoing, id)?.isHandedOver === false && me.remove(Outgoing, id)

/**
 * What a stopped process left goes on, but for what had been handed over: whether it has arrived nobody knows, so only a
 * person may send it again.
 */
export function resumeOutgoing(backend: Backend, channels: readonly Channel[]) {
  for (const tenant of backend.tenants)
    for (const channel of channels) {
      const me = new CompanyMe(backend, tenant)
      for (const { _id, isHandedOver } of me.lookUp(Outgoing, 'channel', channel.name))
        if (isHandedOver) void settle(me, channel, _id, { state: 'unknown' })
    }
  onItsOwn(() => goOnSending(backend, channels))
}

/** Whatever kept messages from leaving, such as a full disk, they leave when it is over. */
export function goOnSending(backend: Backend, channels: readonly Channel[]) {
  for (const tenant of backend.tenants) {
    const waiting = new CompanyMe(backend, tenant).find(Outgoing, { isHandedOver: false })
    for (const channel of channels)
      for (const from of new Set(waiting.flatMap(one => (one.channel === channel.name ? [one.from] : []))))
        workOff(backend, tenant, channel, from)
  }
}

/** Before a stop that somebody asked for: what is on its way gets a moment to arrive. */
export async function finishOutgoing(backend: Backend, longest = 5_000) {
  const sent = busy.get(backend)
  stopping.add(backend)
  for (let waited = 0; waited < longest && [...(sent?.values() ?? [])].some(Boolean); waited += 50) await wait(50)
}
const stopping = new WeakSet<Backend>()

function workOff(backend: Backend, tenant: string, channel: Channel, from = '') {
  const sent = busy.get(backend) ?? new Map<string, number>()
  busy.set(backend, sent)
  const line = `${channel.name} ${from}`
  const place = `${tenant} ${line}`
  const me = new CompanyMe(backend, tenant)
  while ((sent.get(place) ?? 0) < channel.atOnce) {
    const id = takeNext(me, line)
    if (id === undefined) return
    sent.set(place, (sent.get(place) ?? 0) + 1)
    handOver(me, channel, id)
      // A thousand answers may come at once: others have their turn between them.
      .then(() => nextTurn())
      .then(() => {
        sent.set(place, sent.get(place)! - 1)
        workOff(backend, tenant, channel, from)
      })
      .catch(console.error)
  }
}

/** From here on it counts as sent, whatever happens to this process. */
function takeNext(me: Me, line: string): string | undefined {
  if (me.backend.store.isClosed || stopping.has(me.backend)) return undefined
  return me.transaction(() => {
    const next = me.lookUp(Outgoing, 'waiting', line).find(({ until }) => !until || until.getTime() <= Date.now())
    if (next) me.change(Outgoing, next._id, { isHandedOver: true })
    return next?._id
  })
}

async function handOver<Answer>(me: Me, channel: Channel<Answer>, id: string) {
  const late = new AbortController()
  const outcome = await Promise.race<Outcome<Answer>>([
    (async () => channel.send(me, id))().then(answer => ({ state: 'answered', answer }), failureOf),
    wait(longestWait, { state: 'unknown' } as const, { signal: late.signal, ref: false }),
  ])
  late.abort()
  await settle(me, channel, id, outcome)
}

/**
 * Only a refusal says that the message has not arrived: one may also fail over the answer, such as one that it cannot
 * read.
 */
function failureOf(error: unknown): Outcome<never> {
  if (error instanceof NoAnswer) return { state: 'unknown' }
  if (error instanceof CallError) return { state: 'refused', error }
  console.error(error)
  return { state: 'unknown' }
}

/** Whether the message stays on its way, as its gateway will take it another time. */
function isPutOff<Answer>(me: Me, channel: Channel<Answer>, id: string, outcome: Outcome<Answer>): boolean {
  const delays = (me.get(Outgoing, id)?.delays ?? 0) + 1
  if (outcome.state !== 'refused' || !(outcome.error instanceof TryLater) || delays > mostDelays) return false
  const until = new Date(Date.now() + Math.min(delays, 10) * 60_000)
  channel.putOff?.(me, id, outcome.error)
  return me.change(Outgoing, id, { isHandedOver: false, delays, until })
}

/**
 * On a full disk it waits for space. An answer that cannot be written down is none, so that nothing is on its way for
 * ever.
 */
async function settle<Answer>(me: Me, channel: Channel<Answer>, id: string, outcome: Outcome<Answer>): Promise<void> {
  if (me.backend.store.isClosed) return
  try {
    me.transaction(() => {
      if (isPutOff(me, channel, id, outcome)) return
      channel.settle(me, id, outcome)
      me.remove(Outgoing, id)
    })
  } catch (error) {
    console.error(error)
    const isFull = isDiskFull(error)
    if (isFull) await wait(60_000, undefined, { ref: false })
    if (isFull || outcome.state !== 'unknown') await settle(me, channel, id, isFull ? outcome : { state: 'unknown' })
  }
}
