import type { Gateway } from 'backend/outgoing/gateway'
import type { Me } from 'backend/platform/me'
import type { SmsRecord } from 'model/messaging/messages'
import type { SmsProvider, SmsResult } from 'model/messaging/sms'
import { SmsAccount } from 'model/messaging/smsMethods'
import { smsStandIn } from './standIn'

export interface SmsGateway extends Gateway<Pick<SmsRecord, 'number' | 'text'>, SmsAccount, SmsResult> {
  /** How many SMS are left of those that were paid for. It throws when user name or password is wrong. */
  balanceOf(account: SmsAccount, me: Me): Promise<number>
}

const gateways: Record<SmsProvider, SmsGateway> = { SMS1: smsStandIn }

export const smsGatewayOf = ({ provider }: SmsAccount): SmsGateway => gateways[provider]

/** The company's account, if one is connected. */
export const smsAccountOf = (me: Me): SmsAccount | undefined => SmsAccount.safeParse(me.tenant.smsSettings).data
