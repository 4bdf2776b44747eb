import { withCountrySign } from 'model/platform/phones'
import { Id, record } from 'model/platform/schema'
import { z } from 'zod'
import type { CallNews, CallState } from './followCalls'
import type { CallDisposition } from './telephony'

// What the exchanges say, each in its own words, as news about the calls of an extension.

/** An event of a manager interface, its field names in lower case. */
export type ManagerEvent = Record<string, string | undefined>

/** Why a line was closed, by the codes that all exchanges share. */
const causes: Record<string, CallNews['outcome']> = {
  17: 'busy',
  18: 'noAnswer',
  19: 'noAnswer',
  21: 'busy',
  /** A colleague has picked up. */
  26: 'elsewhere',
  34: 'congestion',
  38: 'failed',
  42: 'congestion',
}

const statesOf: Record<string, CallState> = {
  BridgeEnter: 'callStatusInCall',
  Hold: 'callStatusOnHold',
  Unhold: 'callStatusInCall',
}

/** The exchange tells of all calls of the company: nothing, where this extension has no part in it. */
export function managerNews(event: ManagerEvent, extension: string): CallNews | undefined {
  const { uniqueid = '', destuniqueid = '', calleridnum: caller, destcalleridnum: called } = event
  if (event.event === 'DialBegin') {
    if (!destuniqueid) return undefined
    // Our own phone rings first when we dial from here, and nobody's channel has called it.
    if (!caller && (!uniqueid || called !== extension))
      return { name: destuniqueid, state: 'callStatusConnecting', about: { channel: event.destchannel } }
    if (caller === extension && uniqueid)
      return {
        name: uniqueid,
        state: 'callStatusRinging',
        about: {
          names: [uniqueid, destuniqueid],
          isIncoming: false,
          number: called || undefined,
          channel: event.channel,
        },
      }
    if (called === extension)
      return {
        name: destuniqueid,
        state: 'callStatusRingRing',
        about: {
          callId: uniqueid || undefined,
          isIncoming: true,
          number: withCountrySign(caller) || undefined,
          channel: event.destchannel,
        },
      }
    return undefined
  }
  if (!uniqueid) return undefined
  if (event.event === 'Hangup') return { name: uniqueid, outcome: causes[event.cause ?? ''] }
  const state = statesOf[event.event ?? '']
  return state && { name: uniqueid, state }
}

/** What cannot be read counts as not said, so that a call ends whatever else stands there. */
const Said = z.string().max(500).nullish().catch(null)

/** What Azerizone tells about a call each time when it changes. */
export const AzerizoneMessage = record({
  callId: Id,
  source: Said,
  destination: Said,
  /** The extension; missing until the call has reached one. */
  internalNumber: Said,
  /** So many seconds it has lasted, once it is over. */
  talkTime: z.number().min(0).max(86_400).nullish().catch(null),
  direction: Said,
  disposition: Said,
  /** Of a call that we have made, only this says that somebody has answered. */
  recordConversation: z.string().max(2_000).nullish().catch(null),
  state: Said,
})
export type AzerizoneMessage = z.infer<typeof AzerizoneMessage>

export function azerizoneNews(message: AzerizoneMessage): CallNews | undefined {
  const { callId: name, direction, disposition, recordConversation, state } = message
  const isIncoming = direction === 'INBOUND'
  const number = isIncoming ? withCountrySign(message.source ?? undefined) : message.destination
  // What a message leaves out is still as it was.
  const about = {
    isIncoming,
    ...(number && { number }),
    ...(recordConversation && { recordingUrl: recordConversation }),
  }
  const rings = isIncoming ? 'callStatusRingRing' : 'callStatusRinging'
  if (state === 'HANGUP')
    return { name, outcome: outcomeOf(disposition), seconds: message.talkTime ?? undefined, about }
  if (state === 'NEW') return { name, state: rings, about }
  if (state !== 'UPDATE') return undefined
  if (disposition === 'ANSWERED') return { name, state: 'callStatusInCall', about }
  if (disposition !== 'RING') return undefined
  return { name, state: !isIncoming && recordConversation ? 'callStatusInCall' : rings, about }
}

const outcomeOf = (disposition: AzerizoneMessage['disposition']): CallDisposition =>
  disposition === 'ANSWERED' ? 'answered' : 'noAnswer'
