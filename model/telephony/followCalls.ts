import { Id, optionalText, record, text } from 'model/platform/schema'
import { z } from 'zod'
import type { CallDisposition } from './telephony'

/** How a call stands; each is also a text key. */
const callStates = [
  'callStatusConnecting',
  'callStatusRinging',
  /** Somebody calls us. */
  'callStatusRingRing',
  'callStatusInCall',
  'callStatusOnHold',
] as const
export type CallState = (typeof callStates)[number]

const isAnswered = (state: CallState) => state === 'callStatusInCall' || state === 'callStatusOnHold'

/** A call of one extension that has not ended yet. */
export const RunningCall = record({
  _id: Id,
  /** What the exchange calls it and its two ends. */
  names: z.array(Id),
  /** What the exchange calls it as a whole, where it rings many phones, or one several times. */
  callId: optionalText(),
  /** Our end, for an exchange that hangs up by it. */
  channel: optionalText(),
  state: z.enum(callStates),
  /** The other side; nobody yet while only our own phone rings. */
  number: text().optional(),
  isIncoming: z.boolean(),
  startedAt: z.date(),
  answeredAt: z.date().optional(),
  recordingUrl: optionalText(),
})
export type RunningCall = z.infer<typeof RunningCall>

/** What an exchange tells about a call of an extension. */
export interface CallNews {
  /** One of the names that the call has. */
  name: string
  /** Missing when the call is over. */
  state?: CallState
  /** How it ended, as far as the exchange says it. */
  outcome?: CallDisposition | 'elsewhere'
  /** How long people talked, where the exchange knows it better than we do. */
  seconds?: number
  /** What is known from now on. Without `isIncoming` it is about a call that has begun before. */
  about?: Partial<Pick<RunningCall, 'names' | 'callId' | 'channel' | 'number' | 'isIncoming' | 'recordingUrl'>>
}

/**
 * The calls of an extension after the news. The first is the one that its owner is busy with: whoever he talks to, or has
 * called himself. All others wait behind it, and none leaves the list but by its own end.
 */
export function followCalls(calls: readonly RunningCall[], news: CallNews, now = new Date()): readonly RunningCall[] {
  const { name, state, about } = news
  const known = calls.find(({ names }) => names.includes(name))
  if (!state) return known ? calls.filter(call => call !== known) : calls
  if (!known && about?.isIncoming === undefined) return calls
  // News may come late: what was answered does not ring again.
  if (known?.answeredAt && !isAnswered(state)) return calls
  const call: RunningCall = {
    ...(known ?? { _id: name, names: [name], isIncoming: false, startedAt: now }),
    ...about,
    state,
    answeredAt: known?.answeredAt ?? (isAnswered(state) ? now : undefined),
  }
  const [current, ...waiting] = calls.filter(other => other !== known)
  if (!current) return [call]
  const takesOver = state === 'callStatusInCall' || (!known && !call.isIncoming)
  if (known === calls[0] || takesOver)
    return [call, ...(known === calls[0] ? [current, ...waiting] : [...waiting, current])]
  return known ? calls.map(other => (other === known ? call : other)) : [...calls, call]
}
