import { EmailSettings, mailboxSecrets } from 'model/messaging/emailSettings'
import { SmsSettings, smsSecrets } from 'model/messaging/smsSettings'
import { WazzupChannel, WazzupSettings, wazzupSecrets } from 'model/messaging/whatsappSettings'
import { PulpalSettings, pulpalSecrets } from 'model/payments/paymentSettings'
import { newTenantId } from 'model/platform/ids'
import { CreatedAt, clean, Id, list, OptionalId, optionalText, record, text } from 'model/platform/schema'
import { CallbackSettings } from 'model/telephony/callbackSettings'
import { SipSettings, sipSecrets } from 'model/telephony/sipSettings'
import { z } from 'zod'

const Counter = z.number().default(0)
const Counts = record({
  contact: Counter,
  company: Counter,
  lead: Counter,
  product: Counter,
  offer: Counter,
  task: Counter,
  note: Counter,
  sms: Counter,
  email: Counter,
  filesSize: Counter,
  imageSize: Counter,
  totalFileSize: Counter,
  userCount: z.number().default(1),
})

/** The company that works with this system; the companies it sells to are in `companies.ts`. */
export const TenantRecord = record({
  _id: Id.default(newTenantId),
  name: text(),
  createdAt: CreatedAt,
  /** The default for new records. */
  currency: Id,
  /** Who registered it. */
  parent_id: Id,
  bankRequisite: record({
    bankname: optionalText(),
    bankvoen: optionalText(),
    hhAcount: optionalText(),
    mAccount: optionalText(),
    bankcode: optionalText(),
    swift: optionalText(),
  }).optional(),
  profile: record({
    /** The industry. */
    type: Id,
    email: optionalText(),
    mainMobile: optionalText(),
    logo: OptionalId,
  }),
  counts: Counts.default(() => Counts.parse({})),
  email_settings: EmailSettings.optional(),
  sipSettings: SipSettings.optional(),
  smsSettings: SmsSettings.optional(),
  callbackSettings: CallbackSettings.optional(),
  wazzupSettings: WazzupSettings.optional(),
  /** WhatsApp numbers that were disconnected, with the people who go on reading their chats. */
  closedWhatsapp: list(WazzupChannel).optional(),
  pulpalSettings: PulpalSettings.optional(),
})
export type TenantRecord = z.infer<typeof TenantRecord>

/** What everybody in the company may know of it: no key, password or token, and of the call-backs only who answers. */
export const TenantRow = TenantRecord.omit({
  email_settings: true,
  sipSettings: true,
  wazzupSettings: true,
  closedWhatsapp: true,
}).extend({
  smsSettings: SmsSettings.omit({ pass: true }).optional(),
  callbackSettings: CallbackSettings.pick({ assigned: true }).optional(),
  pulpalSettings: PulpalSettings.pick({ merchantName: true, merchantId: true }).optional(),
  /** Where everybody reaches us, if a setting says so. */
  publicUrl: z.string().optional(),
})
export type TenantRow = z.infer<typeof TenantRow>

export const tenantRow = (tenant: TenantRecord): TenantRow => clean(TenantRow, tenant)

/**
 * What is never stored readable and never sent to a form, with the fields that say where it is used. It is not kept for
 * another host or user name: nobody gets at a password by sending it to himself.
 */
export const secretUses: Record<string, readonly string[]> = {
  ...mailboxSecrets,
  ...pulpalSecrets,
  ...sipSecrets,
  ...smsSecrets,
  ...wazzupSecrets,
}
export const tenantSecrets = Object.keys(secretUses)
