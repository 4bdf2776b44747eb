import { SentSms } from 'backend/platform/correspondence'
import type { EntryQuery } from 'backend/platform/entries'
import type { Me } from 'backend/platform/me'
import { callerOf, reachOf } from 'backend/staged/reach'
import { isHidden } from 'model/accounts/rights'
import type { SmsRecord } from 'model/messaging/messages'
import { Sms_History_Limit, SmsHistoryRow, SmsRow, type SmsSearch } from 'model/messaging/smsMethods'
import { dialledNumbers, phoneKey } from 'model/platform/phones'
import { partOf } from 'model/platform/schema'
import { wordTest } from 'model/platform/words'
import { type CustomerKind, type OwnerKind, recordKinds } from 'model/record/recordKinds'

/** What was sent from a record, and what went to its numbers from elsewhere; nothing of one that the person does not see. */
function keysOf(me: Me, kind: OwnerKind, id: string): string[] {
  const [reach] = reachOf(me, kind, [id])
  return reach ? [id, ...reach.phones.map(phoneKey).filter(Boolean)] : []
}

export const countSms = (me: Me, kind: OwnerKind, id: string): number =>
  me.entries(SentSms).count({ key: keysOf(me, kind, id) })

/** The newest of them. */
export function smsOf(me: Me, kind: OwnerKind, id: string, count: number): SmsRow[] {
  const modules =
    kind === 'contact' || kind === 'company' ? [recordKinds[kind].module] : (['contacts', 'companies'] as const)
  const hidesNumber = modules.some(module => isHidden(me.rights, module, 'phones'))
  return me
    .entries(SentSms)
    .newest({ key: keysOf(me, kind, id) }, 0, count)
    .map(sms => partOf(SmsRow, hidesNumber ? { ...sms, number: undefined } : sms))
}

/** What the company has sent, a page of the newest; one more stands for the next page. */
export function smsFound(me: Me, search: SmsSearch, page: number): SmsHistoryRow[] {
  const query = queryOf(me, search)
  const found = query ? me.entries(SentSms).newest(query, (page - 1) * Sms_History_Limit, Sms_History_Limit + 1) : []
  return found.map(sms => {
    const { contacts, companies } = callerOf(me, sms.number)
    return { ...partOf(SmsHistoryRow, sms), contacts, companies }
  })
}

/** Nothing for a customer without a number, who has got none. */
function queryOf(me: Me, search: SmsSearch): EntryQuery<SmsRecord, SmsRecord> | undefined {
  const { number = '', text = '', createdAt, smsStatus, contact, company, userId } = search
  const numbersOf = (kind: CustomerKind, id: string) =>
    new Set(reachOf(me, kind, [id]).flatMap(({ phones }) => phones.map(phoneKey).filter(Boolean)))
  const customers = [contact && numbersOf('contact', contact), company && numbersOf('company', company)].filter(
    numbers => !!numbers,
  )
  if (customers.some(({ size }) => size === 0)) return undefined

  const hasNumber = wordTest(number)
  const hasText = wordTest(text)
  const tests = [
    ...customers.map(numbers => (sms: SmsRecord) => numbers.has(phoneKey(sms.number))),
    number.trim() && ((sms: SmsRecord) => hasNumber(dialledNumbers(sms.number).join(' '))),
    text.trim() && ((sms: SmsRecord) => hasText(sms.text)),
    userId && ((sms: SmsRecord) => sms.userId === userId),
    smsStatus && ((sms: SmsRecord) => sms.result?.success === (smsStatus === '1')),
  ].filter(test => !!test)
  return {
    key: customers[0] ? [...customers[0]] : userId || '',
    period: createdAt && { start: createdAt.$gte ?? new Date(0), end: createdAt.$lte ?? new Date() },
    text: `${number} ${text}`,
    read: tests.length > 0 ? sms => (tests.every(test => test(sms)) ? sms : undefined) : undefined,
  }
}
