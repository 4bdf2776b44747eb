import { sendOut } from 'backend/outgoing/outgoing'
import { SentSms, smsId } from 'backend/platform/correspondence'
import { putSaid } from 'backend/platform/customers'
import { Tenants } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { recordTables, seenRecord } from 'backend/platform/recordTables'
import { happened } from 'backend/record/happened'
import { readSearch, searchTest } from 'backend/record/search'
import { whoHas } from 'backend/record/similar'
import { reachOf } from 'backend/staged/reach'
import { CallError } from 'live/CallError'
import type { Document } from 'live/selector'
import { SmsRecord } from 'model/messaging/messages'
import { maySendTo, smsParts, smsRange } from 'model/messaging/sms'
import type { FoundReceivers, SmsCost, SmsReceivers, SmsText } from 'model/messaging/smsMethods'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { fillSms, type Receiver } from 'model/platform/mergeCodes'
import { isLocalMobileNumber, phoneKey, samePhone } from 'model/platform/phones'
import { clean } from 'model/platform/schema'
import { type OwnerKind, recordKinds } from 'model/record/recordKinds'
import { smsAccountOf } from './gateway'
import { smsChannel } from './sending'

/** What one number gets. */
interface Written {
  number: string
  text: string
  /** The record that it is written from. */
  obj_id?: string
}

/**
 * A text as each number gets it. A number gets it once, however many records share it; whoever would get an empty one,
 * since his record has none of the names, gets none.
 */
export function written(me: Me, text: string, receivers: SmsReceivers | FoundReceivers): Written[] {
  const { kind, ids, removed, typed, card } = 'ids' in receivers ? receivers : found(me, receivers)
  const served = new Set(removed.map(phoneKey))
  const messages: Written[] = []
  function write(number: string, receiver: Receiver, obj_id: string | undefined) {
    const key = phoneKey(number)
    if (served.has(key)) return
    served.add(key)
    const filled = fillSms(text, receiver).trim()
    if (filled) messages.push({ number, text: filled, obj_id })
  }
  for (const { _id, phones, receiver } of reachOf(me, kind, ids))
    for (const number of phones.filter(isLocalMobileNumber)) write(number, receiver, _id)
  // Nobody writes into the history of a record that he does not see.
  const seenCard = card && seenRecord(me, kind, card)?._id
  for (const number of typed.filter(maySendTo)) write(number, {}, seenCard)
  return messages
}

export const costOf = (messages: readonly Written[]): SmsCost => ({
  people: messages.length,
  count: messages.reduce((count, { text }) => count + smsParts(text), 0),
})

/**
 * The oldest come first, so that a new record moves nobody into another range. Whoever stands in an earlier one too, such
 * as a customer with several deals, gets his there.
 */
function found(me: Me, { kind, search, range }: FoundReceivers): SmsReceivers {
  const only = searchTest(me.needs(recordKinds[kind].module, 'show'), kind, readSearch(kind, search))
  const records = me.page<Document>(recordTables[kind], { sort: { createdAt: 1 }, only }, 0, range * smsRange)
  const ids = records.map(({ _id }) => _id)
  const earlier = new Set(ids.splice(0, (range - 1) * smsRange))
  const numbers = earlier.size > 0 ? reachOf(me, kind, ids).flatMap(({ phones }) => phones) : []
  const removed = [...new Set(numbers)].filter(number => {
    const others = recordsAt(me, kind, number).filter(id => earlier.has(id))
    return reachOf(me, kind, others).some(({ phones }) => phones.some(other => samePhone(other, number)))
  })
  return { kind, ids, removed, typed: [] }
}

/** Records that may have the number, or whose customer has it. */
function recordsAt(me: Me, kind: OwnerKind, number: string): string[] {
  if (kind === 'contact' || kind === 'company') return whoHas(me, kind, number).map(({ _id }) => _id)
  const customers = [
    ...whoHas(me, 'contact', number).map(({ _id }) => ['contacts', _id] as const),
    ...whoHas(me, 'company', number).map(({ _id }) => ['company', _id] as const),
  ]
  return customers.flatMap(([field, id]) => me.lookUp<Document>(recordTables[kind], field, id).map(({ _id }) => _id))
}

/**
 * Stores a text for these and takes it off the balance. Sent again with the same id, it leaves only to numbers that have
 * not got it.
 */
export function sendSms(
  me: Me,
  { _id, text }: SmsText,
  receivers: SmsReceivers | FoundReceivers,
  most = Number.POSITIVE_INFINITY,
): true {
  if (!smsAccountOf(me)) throw new CallError('sms.is_not_configured')
  const wanted = written(me, text, receivers)
  if (wanted.length === 0) throw new CallError('sms.noReceivers')
  const sent = me.entries(SentSms)
  const messages = wanted
    .map(message => ({ ...message, _id: smsId(me.backend.vault, _id, phoneKey(message.number)) }))
    .filter(message => !sent.get(message._id))
  const { count } = costOf(messages)
  const { smsSettings } = me.tenant
  const { balance = 0 } = smsSettings ?? {}
  if (count > most) throw new CallError('sms.costsMore')
  if (count > balance) throw new CallError(TolvanErrorReasons.smsBalanceNotEnough)
  if (count === 0) return true

  me.change(Tenants, me.tenantId, { smsSettings: { ...smsSettings, balance: balance - count } })
  const receiverKind = recordKinds[receivers.kind].filterType
  const put = putSaid(me)
  for (const message of messages) put(SentSms, clean(SmsRecord, { ...message, userId: me.id, receiverKind }))
  sendOut(
    me,
    smsChannel,
    messages.map(({ _id }) => _id),
  )
  const numbers = messages.map(({ number }) => number)
  happened(me, {
    type: 'sms',
    action: numbers.length > 1 ? 'bulk_send' : 'send',
    action_data_phones: numbers,
  })
  return true
}
