/*
 * Sends stored SMS through the company's gateway: `send` hands one over by its id, and `settle`
 * writes the outcome back into the same record.
 */
import type { Channel } from 'backend/outgoing/outgoing'
import { SentSms } from 'backend/platform/correspondence'
import { CallError } from 'live/CallError'
import type { SmsResult } from 'model/messaging/sms'
import { smsAccountOf, smsGatewayOf } from './gateway'

/**
 * `unknown` has no `success`, so the history's search by status finds it neither among the sent
 * nor among the failed.
 */
const results: Record<'refused' | 'unknown', SmsResult> = {
  refused: { success: false, content: 'failed' },
  unknown: {},
}

/** `sendOut(me, smsChannel, ids)` in the transaction that stores the SMS and takes them off the balance. */
export const smsChannel: Channel<SmsResult> = {
  name: 'sms',
  atOnce: 5,
  async send(me, id) {
    const sms = me.entries(SentSms).get(id)
    const account = smsAccountOf(me)
    if (!sms || !account) throw new CallError('sms.is_not_configured')
    return smsGatewayOf(account).send(sms, account, me)
  },
  settle(me, id, outcome) {
    // Read anew, so that the put below keeps what has changed meanwhile.
    const sms = me.entries(SentSms).get(id)
    if (!sms) return
    const result = outcome.state === 'answered' ? outcome.answer : results[outcome.state]
    me.backend.store.database.put(me.entries(SentSms), { ...sms, result })
  },
}
