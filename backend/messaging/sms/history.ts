import { SentSms } from 'backend/platform/correspondence'
import type { Me } from 'backend/platform/me'
import { reachOf } from 'backend/staged/reach'
import { isHidden } from 'model/accounts/rights'
import { SmsRow } from 'model/messaging/smsMethods'
import { phoneKey } from 'model/platform/phones'
import { partOf } from 'model/platform/schema'
import { type OwnerKind, recordKinds } from 'model/record/recordKinds'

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
