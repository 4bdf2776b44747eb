import { SentSms } from 'backend/platform/correspondence'
import type { EntryQuery } from 'backend/platform/entries'
import type { Me } from 'backend/platform/me'
import { callerOf, keysByPhone, reachOf } from 'backend/staged/reach'
import { isHidden } from 'model/accounts/rights'
import type { SmsRecord } from 'model/messaging/messages'
import { Sms_History_Limit, SmsHistoryRow, SmsRow, type SmsSearch } from 'model/messaging/smsMethods'
import { askedPage } from 'model/platform/pages'
import { dialledNumbers } from 'model/platform/phones'
import { partOf } from 'model/platform/schema'
import { withNumbersWhole, wordTest } from 'model/platform/words'
import type { CustomerKind, OwnerKind } from 'model/record/recordKinds'

/** What was sent from a record, and what went to its numbers from elsewhere; nothing of one that the person does not see. */
function keysOf(me: Me, kind: OwnerKind, id: string): string[] {
  const [reach] = reachOf(me, kind, [id])
  return reach ? [id, ...keysByPhone([reach])] : []
}

export const countSms = (me: Me, kind: OwnerKind, id: string): number =>
  me.entries(SentSms).count({ key: keysOf(me, kind, id) })

/** The newest of them. */
export function smsOf(me: Me, kind: OwnerKind, id: string, count: number): SmsRow[] {
  const knowsNumber = numberTest(me, kind)
  return me
    .entries(SentSms)
    .newest({ key: keysOf(me, kind, id) }, 0, count)
    .map(sms => partOf(SmsRow, { ...sms, number: knowsNumber(sms) ? sms.number : undefined }))
}

/** What the company has sent, a page of the newest; one more stands for the next page. */
export function smsFound(me: Me, search: SmsSearch, page: number): SmsHistoryRow[] {
  const query = queryOf(me, search)
  const found = query ? me.entries(SentSms).newest(query, ...askedPage(page, Sms_History_Limit)) : []
  const knowsNumber = numberTest(me, 'contact')
  return found.map(sms => {
    const { leads: _, ...caller } = callerOf(me, sms.number, sms.customers)
    return { ...partOf(SmsHistoryRow, sms), number: knowsNumber(sms) ? sms.number : '', ...caller }
  })
}

/** A text may name its receiver. Whoever may not see the numbers of such knows those that he wrote to himself. */
function numberTest(me: Me, kind: OwnerKind) {
  const hides = (module: 'contacts' | 'companies') => isHidden(me.rights, module, 'phones')
  const hidesNumbers = (kind !== 'company' && hides('contacts')) || (kind !== 'contact' && hides('companies'))
  return ({ userId }: SmsRecord) => !hidesNumbers || userId === me.id
}

/** Nothing for a customer without a number, who has got none. */
function queryOf(me: Me, search: SmsSearch): EntryQuery<SmsRecord, SmsRecord> | undefined {
  const { text = '', createdAt, smsStatus, contact, company, userId } = search
  const number = withNumbersWhole(search.number ?? '')
  const behind = (kind: CustomerKind, id: string) => new Set(keysByPhone(reachOf(me, kind, [id])))
  const customers = [contact && behind('contact', contact), company && behind('company', company)].filter(
    keys => !!keys,
  )
  if (customers.some(({ size }) => size === 0)) return undefined

  const hasNumber = wordTest(number)
  const knowsNumber = numberTest(me, 'contact')
  const hasText = wordTest(text)
  const tests = [
    ...customers.map(keys => (sms: SmsRecord) => SentSms.keysOf(sms).some(key => !!key && keys.has(key))),
    number.trim() && ((sms: SmsRecord) => knowsNumber(sms) && hasNumber(dialledNumbers(sms.number).join(' '))),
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
