import type { Gateway } from 'backend/outgoing/gateway'
import type { SmsRecord } from 'model/messaging/messages'
import type { SmsSettings } from 'model/messaging/smsSettings'
import { isLocalMobileNumber } from 'model/platform/phones'

export interface SmsGateway
  extends Gateway<Pick<SmsRecord, 'number' | 'text'>, SmsSettings, NonNullable<SmsRecord['result']>> {
  /** Gives how many SMS are paid for. It throws when user name or password is wrong. */
  signIn(account: SmsSettings): Promise<number>
}

const longestText = 1_600

/** In place of an SMS service: mobile numbers get what is short enough, and nothing leaves this machine. */
export const smsStandIn: SmsGateway = {
  async signIn() {
    return 500
  },
  async send({ number, text }) {
    if (!isLocalMobileNumber(number)) return { success: false, content: 'wrong number' }
    if (text.length > longestText) return { success: false, content: 'wrong text length' }
    return { success: true }
  },
}
