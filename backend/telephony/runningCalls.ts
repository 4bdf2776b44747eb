import { Notifications } from 'backend/activity/kinds'
import type { Backend } from 'backend/platform/backend'
import { caretaker } from 'backend/platform/caretakers'
import { Calls } from 'backend/platform/correspondence'
import { putSaid } from 'backend/platform/customers'
import { CompanyMe, Me } from 'backend/platform/me'
import { onItsOwn } from 'backend/platform/onItsOwn'
import { ring } from 'backend/record/bell'
import { callerOf } from 'backend/staged/reach'
import { fullName } from 'model/accounts/userHelpers'
import { numberSaid, plainNumber, shownNumber } from 'model/platform/phones'
import { clean } from 'model/platform/schema'
import { CallRecord } from 'model/telephony/calls'
import { type CallNews, followCalls, type RunningCall } from 'model/telephony/followCalls'
import { isLostCall, saysMore } from 'model/telephony/telephony'
import { RunningCalls } from './kinds'

export const callsOf = (me: Me, extension: string) => me.get(RunningCalls, extension)?.calls ?? []

/** An exchange that tells of more on one extension is out of order. */
const mostRunning = 100

/** Takes what an exchange says about a call of an extension. Once it is over it is kept, however often its end is told. */
export const tellCall = (me: Me, extension: string, news: CallNews) =>
  me.transaction(() => {
    const { name, state, about } = news
    const before = callsOf(me, extension)
    const known = before.find(({ names }) => names.includes(name))
    const kept = known ? undefined : me.entries(Calls).get(name)
    // It may have ended for us alone, such as one that hung or that somebody was through with.
    const wasLonger = !!kept && news.outcome === 'answered' && (news.seconds ?? 0) > kept.callDuration
    if (!known && (about?.isIncoming === undefined || (kept && !wasLonger))) return
    if (!known && state && before.length >= mostRunning) return
    const calls = followCalls(before, news)
    const { database } = me.backend.store
    if (calls.length === 0) database.remove(me.table(RunningCalls), extension)
    else if (calls !== before) database.put(me.table(RunningCalls), { _id: extension, calls })
    if (state) return
    // Of a call that we have not heard of before, its end may say enough.
    const startedAt = kept?.createdAt ?? new Date()
    const call = { ...kept, _id: name, startedAt, isIncoming: false, ...known, ...about }
    // The phone is free, whatever becomes of the entry.
    onItsOwn(() => keepCall(me, extension, call, news))
  })

/** Nobody rings or talks for longer. */
const longest = { ring: 10 * 60_000, talk: 12 * 60 * 60_000 }

/** The end of such a call was never told. */
const hangs = ({ startedAt, answeredAt }: Pick<RunningCall, 'startedAt' | 'answeredAt'>) =>
  answeredAt ? Date.now() - answeredAt.getTime() > longest.talk : Date.now() - startedAt.getTime() > longest.ring

/** Each phone comes free, also when an exchange is silent. */
export function endHangingCalls(backend: Backend) {
  for (const tenant of backend.tenants) endCalls(new CompanyMe(backend, tenant), (_extension, call) => hangs(call))
}

const secondsOfTalk = ({ answeredAt }: Pick<RunningCall, 'answeredAt'>, until = new Date()) =>
  answeredAt ? Math.max(0, Math.round((until.getTime() - answeredAt.getTime()) / 1000)) : 0

/** Where they have ended unheard, `heardUntil` is when we last knew of them. */
export function endCalls(me: Me, isOver: (extension: string, call: RunningCall) => boolean, heardUntil?: Date) {
  for (const { _id: extension, calls } of me.find(RunningCalls))
    for (const call of calls)
      if (isOver(extension, call))
        tellCall(me, extension, { name: call._id, seconds: heardUntil && secondsOfTalk(call, heardUntil) })
}

/** Whoever hangs up is through with the call, whatever the exchange makes of it. */
export const leaveCall = ({ backend, tenantId }: Me, extension: string, { _id, isIncoming, answeredAt }: RunningCall) =>
  tellCall(new CompanyMe(backend, tenantId), extension, {
    name: _id,
    outcome: isIncoming && !answeredAt ? 'busy' : undefined,
  })

/** The call becomes part of the company's history. */
export function keepCall(
  me: Me,
  extension: string,
  call: Omit<RunningCall, 'names' | 'state'>,
  { outcome, seconds }: Pick<CallNews, 'outcome' | 'seconds'> = {},
) {
  const { _id, callId = _id, number = '', isIncoming, startedAt, answeredAt, recordingUrl } = call
  const identities = me.tenant.sipSettings?.identities ?? []
  const colleague = identities.find(({ username }) => username === number)
  const isAnswered = !!answeredAt || outcome === 'answered'
  const unanswered = me
    .entries(Calls)
    .lookUp(`call ${callId}`)
    .filter(other => other._id !== _id && other.disposition !== 'answered')
  // Phones that rang before somebody served the customer have missed nothing.
  if (isAnswered || outcome === 'elsewhere') for (const other of unanswered) forget(me, other._id)
  else if (unanswered.some(({ userNumber }) => userNumber === extension)) return
  // Whoever takes a call over has it in his history.
  if (outcome === 'elsewhere') return
  const userId = identities.find(({ username }) => username === extension)?.userId
  const disposition = isAnswered ? 'answered' : (outcome ?? (isIncoming ? 'noAnswer' : 'canceled'))
  const isMissed = isIncoming && disposition === 'noAnswer'
  // So has whoever calls a colleague, who has it only where he has missed it.
  if (colleague && isIncoming && !isMissed) return
  // Of a call that hung, nobody knows how long it was.
  const talked = hangs(call) ? 0 : secondsOfTalk(call)
  const entry = clean(CallRecord, {
    _id,
    callId,
    userId,
    userNumber: extension,
    number: plainNumber(number),
    createdAt: startedAt,
    callStatus: colleague ? 'internal' : isIncoming ? 'incoming' : 'outgoing',
    disposition,
    callDuration: isAnswered ? (seconds ?? talked) : 0,
    recordingUrl: isAnswered ? recordingUrl : undefined,
    readMissed: isMissed ? false : undefined,
  })
  // The company has lost him once, however many phones rang.
  const counted = isLostCall(entry) && unanswered.find(other => isLostCall(other) && !other.rangToo)
  const isCounted = !counted || saysMore(entry, counted)
  if (counted && isCounted) me.backend.store.database.put(me.entries(Calls), { ...counted, rangToo: true })
  putSaid(me)(Calls, isCounted ? entry : { ...entry, rangToo: true })
  if (isMissed && userId) tellMissed(me, userId, _id, { number, colleagueId: colleague?.userId })
}

interface MissedCaller {
  number: string
  colleagueId?: string
}

function tellMissed(me: Me, userId: string, callId: string, { number, colleagueId }: MissedCaller) {
  const told = caretaker(me, userId)
  if (!told) return
  const colleague = me.colleagues().find(({ _id }) => _id === colleagueId)
  const { contacts, companies } = callerOf(new Me(me.backend, told), number)
  const customer = contacts[0]?.contactname ?? companies[0]?.companyname
  const object = (colleague && fullName(colleague)) ?? customer ?? shownNumber(numberSaid(number))
  const lng_key = object ? 'actions.call.missed_call' : 'actions.call.missed_call_withheld'
  ring(me, told, { lng_key, main_link: callId, object })
}

function forget(me: Me, id: string) {
  const { database } = me.backend.store
  database.remove(me.entries(Calls), id)
  for (const { _id } of me.lookUp(Notifications, 'main_link', id)) database.remove(me.table(Notifications), _id)
}
