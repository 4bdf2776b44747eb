/*
 * Answers what people do with their phone and publishes what they see of it. A person is first
 * matched to an extension through the company's SIP settings; the methods then check the running
 * calls or stored queues and hand the wish to the exchange that exchangeOf gives. The feeds show
 * what exchanges have told since: running calls, queues and the state of the connection.
 */
import { answers, feeds, slow } from 'backend/platform/answers'
import type { Me } from 'backend/platform/me'
import { callerOf } from 'backend/staged/reach'
import { CallError } from 'live/CallError'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { numberSaid } from 'model/platform/phones'
import { numberToDial } from 'model/telephony/numberToDial'
import { phoneMethods, phonePublications } from 'model/telephony/phoneMethods'
import { queueAction } from 'model/telephony/telephony'
import { exchangeOf } from './exchanges'
import { AmiConnections, CallQueues } from './kinds'
import { callsOf } from './runningCalls'

const extensionOf = (me: Me, person = me.id) =>
  me.tenant.sipSettings?.identities.find(({ userId }) => userId === person)?.username

function ownExtension(me: Me): string {
  const extension = extensionOf(me)
  if (!extension) throw new CallError('telephony.noExtension')
  return extension
}

/** Customers who wait for anybody are not put through to somebody who has left. */
export function leaveQueues(me: Me, person: string) {
  // The extension is read from the settings as they are now, so this has to run while the person
  // still has an identity there; without one, no queue is left.
  const extension = extensionOf(me, person)
  if (!extension) return
  for (const { _id, members } of me.find(CallQueues))
    if (queueAction(members, extension) === 'leave')
      me.afterwards(() => exchangeOf(me).queue(me, extension, _id, false))
}

export const phoneAnswers = answers(phoneMethods, {
  'phone.dial': slow(async (me, typed) => {
    const number = numberToDial(typed)
    if (!number) throw new CallError('sms.wrong_number')
    const extension = ownExtension(me)
    // A phone has one call at a time. The managed exchange tells of a new call before its first
    // await, so a second click already meets it here.
    if (callsOf(me, extension).length > 0) throw new CallError('telephony.inCall')
    await exchangeOf(me).dial(me, extension, number, typed)
    return true
  }),

  'phone.hangUp': slow(async (me, id) => {
    const extension = ownExtension(me)
    // Only calls of one's own extension are searched: the id of somebody else's call ends nothing
    // and still gives true.
    const call = callsOf(me, extension).find(({ _id }) => _id === id)
    // Its other end may have been faster.
    if (call) await exchangeOf(me).hangUp(me, extension, call)
    return true
  }),

  'get.CallingUserInfo'(me, number) {
    const { isKnown, ...caller } = callerOf(me, number)
    // Without a phone one could only try all numbers that there are.
    return extensionOf(me) ? { ...caller, isKnown } : caller
  },

  'phone.queue': slow(async (me, queue, joins) => {
    // The new membership is not stored here. The managed connection asks for the queues again when
    // the exchange reports the change, and stores them then.
    if (!me.get(CallQueues, queue)) throw new CallError(TolvanErrorReasons.noObjectFound)
    await exchangeOf(me).queue(me, ownExtension(me), queue, joins)
    return true
  }),
})

export const phoneFeeds = feeds(phonePublications, {
  ownCalls: me => {
    const extension = extensionOf(me)
    // Callers are looked up with the reader's own rights, and a call with an empty number gets no
    // caller.
    return {
      ownCalls: (extension ? callsOf(me, extension) : []).map(({ _id, state, number, isIncoming, answeredAt }) => ({
        _id,
        state,
        number: numberSaid(number) || undefined,
        isIncoming,
        answeredAt,
        caller: number ? callerOf(me, number) : undefined,
      })),
    }
  },
  callQueues: me => {
    if (!extensionOf(me)) return { callQueues: [] }
    return {
      callQueues: me.find(CallQueues, {}, { sort: { _id: 1 } }).map(({ _id, members, callers }) => ({
        _id,
        members: members.map(({ extension, membership }) => ({ extension, membership })),
        callers: callers.map(({ uniqueId, number }) => ({ uniqueId, number })),
      })),
    }
  },
  companyAmiConnection: me => ({ amiConnections: me.find(AmiConnections) }),
})
