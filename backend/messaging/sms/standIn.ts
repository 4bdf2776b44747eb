import { isLocalMobileNumber } from 'model/platform/phones'
import type { SmsGateway } from './gateway'

const longestText = 1_600

/** In place of an SMS service: mobile numbers get what is short enough, and nothing leaves this machine. */
export const smsStandIn: SmsGateway = {
  async balanceOf(_account, me) {
    return me.tenant.smsSettings?.balance ?? 500
  },
  async send({ number, text }) {
    if (!isLocalMobileNumber(number)) return { success: false, content: 'wrong number' }
    if (text.length > longestText) return { success: false, content: 'wrong text length' }
    return { success: true }
  },
}
