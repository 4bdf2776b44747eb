import type { Channel } from 'backend/outgoing/outgoing'
import { SentSms } from 'backend/platform/correspondence'
import type { SmsRecord } from 'model/messaging/messages'
import { type SmsGateway, smsStandIn } from './standIn'

export const smsGateway: SmsGateway = smsStandIn

/** `sendOut(me, smsChannel, ids)` in the transaction that stores the SMS and takes them off the balance. */
export const smsChannel: Channel<NonNullable<SmsRecord['result']>> = {
  name: 'sms',
  atOnce: 5,
  async send(me, id) {
    const sms = me.entries(SentSms).get(id)
    const settings = me.tenant.smsSettings
    if (!sms || !settings?.login) throw new Error('No SMS account is connected')
    return smsGateway.send(sms, settings, me)
  },
  settle(me, id, outcome) {
    const sms = me.entries(SentSms).get(id)
    if (!sms) return
    const results = { answered: undefined, refused: { success: false, content: 'failed' }, unknown: {} }
    const result = outcome.state === 'answered' ? outcome.answer : results[outcome.state]
    me.backend.store.database.put(me.entries(SentSms), { ...sms, result })
  },
}
