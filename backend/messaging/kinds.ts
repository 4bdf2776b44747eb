import { kind } from 'backend/platform/kinds'
import type { EmailTemplateRecord, SmsTemplateRecord, WazzupContactRecord } from 'model/messaging/messages'
import { phoneKey } from 'model/platform/phones'

/** Chats over WhatsApp, found by the customer's number in any spelling and by whom they were with. */
export const Chats = kind<WazzupContactRecord>('wpContacts', {
  keys: {
    phoneKey: ({ phone }) => [phoneKey(phone)],
    customer: ({ customers = [] }) => customers.map(({ _id }) => _id),
  },
})
export const EmailTemplates = kind<EmailTemplateRecord>('emailTemplates')
export const SmsTemplates = kind<SmsTemplateRecord>('smsTemplates')
/** How far the mails of a mailbox have been fetched, by its owner. Servers number them, and may begin anew. */
export const Inboxes = kind<Inbox>('inboxes')

export interface Inbox {
  _id: string
  address: string
  /** Another server numbers them in its own way. */
  host?: string
  uidValidity: string
  lastUid: number
  /** When the newest of them arrived. */
  latest: Date
  /** So many have arrived in that second. */
  atLatest?: number
  /** The server does not let us in any more. */
  isRefused: boolean
  /** Mails may have been taken for those of the mailbox that its owner had before. */
  mayLack?: boolean
}
