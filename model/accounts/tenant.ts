import { newTenantId } from 'model/platform/ids'
import {
  CreatedAt,
  clean,
  dictionary,
  email,
  Id,
  Ids,
  list,
  longest,
  missing,
  OptionalId,
  openObject,
  optionalText,
  record,
  text,
  translations,
} from 'model/platform/schema'
import { z } from 'zod'

/** A mailbox, of the company or of one person: it signs in with a password, or with both tokens. */
export const EmailSettings = record({
  host: text({ max: 300 }),
  port: z.number().min(0),
  secure: z.boolean(),
  imapHost: text({ max: 300 }),
  imapPort: z.number().min(0),
  imapSecure: z.boolean(),
  auth: record({
    user: email({ max: 100 }),
    pass: optionalText({ max: 500 }),
    accessToken: optionalText({ max: longest.token }),
    refreshToken: optionalText({ max: longest.token }),
    expiryDate: z.date().optional(),
  }).superRefine(
    ({ pass, accessToken, refreshToken }, { addIssue }) => {
      if (pass || (accessToken && refreshToken)) return
      const absent = Object.entries({ pass: pass || accessToken || refreshToken, accessToken, refreshToken }).filter(
        ([, value]) => !value,
      )
      for (const [name] of absent) addIssue(missing(name))
    },
    { when: ({ value }) => typeof value === 'object' && value !== null },
  ),
})
export type EmailSettings = z.infer<typeof EmailSettings>

/** A mailbox as its owner's browser gets it: without what it signs in with. */
export const MailboxRow = EmailSettings.extend({ auth: record({ user: z.string() }) })

const SipIdentity = record({
  _id: Id,
  /** The extension number. */
  username: text(),
  mobile: optionalText(),
  secret: optionalText(),
  userId: OptionalId,
  autoTransfer: z.boolean().optional(),
})

export const SipSettings = record({
  provider: z.enum(['sip1', 'sip2', 'sip3']),
  /** For sip2 where the softphone registers, for sip3 the manager interface of the exchange. */
  sipRegistrar: record({
    host: text(),
    port: optionalText(),
    apisecret: optionalText(),
    apiusername: optionalText(),
  }).optional(),
  identities: list(SipIdentity),
  /** For sip2 the softphone's socket, for sip3 the host of the exchange. */
  server: optionalText(),
  apisecret: optionalText(),
  apiusername: optionalText(),
  apiError: record({ status: text(), details: z.unknown() }).optional(),
  apiWebhookToken: optionalText(),
  ftpDetails: record({ username: text(), password: optionalText(), dir: text(), port: optionalText() }).optional(),
  ftpExists: z.boolean().optional(),
  additionalParams: record({
    /** Seconds until a call is transferred. */
    timeToWait: z.int().min(3).max(10).optional(),
    realTime: z.boolean().optional(),
  }).optional(),
  databaseDetails: record({
    user: text(),
    name: text(),
    password: optionalText(),
    port: z.number().optional(),
    status: openObject().optional(),
  }).optional(),
})
export type SipSettings = z.infer<typeof SipSettings>

export const SmsSettings = record({
  provider: optionalText(),
  login: optionalText(),
  pass: optionalText(),
  sendername: optionalText(),
  balance: z.number().optional(),
})
export type SmsSettings = z.infer<typeof SmsSettings>

export const widgetPositions = [
  'call_bottom_left',
  'call_bottom_center',
  'call_bottom_right',
  'call_left_top',
  'call_left_center',
  'call_right_top',
  'call_right_center',
] as const

/** When visitors of the company's site can be called. */
export const workHours = [9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20].map(hour => `${hour}:00`.padStart(5, '0'))

const Colour = text({ pattern: /^#[\da-f]{6}$/i }).optional()

/** It stands in the pages of others: whatever they would draw or open is checked. */
export const CallbackSettings = record({
  widgetId: Id,
  pageUrls: list(text({ max: longest.link, pattern: /^https?:\/\/./ })),
  /** Who answers the requests; `online` while he takes them. */
  assigned: list(record({ userId: Id, online: z.boolean().optional() })),
  widgetHeader: translations({ max: 90 }).optional(),
  mainColor: Colour,
  fontColor: Colour,
  widgetPosition: z.enum(widgetPositions).optional(),
  /** Day 1 (Monday) to 7: its whole hours, "09:00" to "20:00". A free day has no key. */
  schedule: dictionary(list(z.enum(workHours))),
  active: z.boolean().optional(),
  /** Minutes before the wanted time. */
  remindTime: z.number().optional(),
  /** Seconds. */
  callNowTimer: z.number().optional(),
})
export type CallbackSettings = z.infer<typeof CallbackSettings>
export type Schedule = CallbackSettings['schedule']

export const WazzupChannel = record({ _id: Id, from: text(), status: optionalText(), users: Ids })
export type WazzupChannel = z.infer<typeof WazzupChannel>

export const WazzupSettings = record({
  channels: list(WazzupChannel),
  apiKey: text(),
  endpoint: text(),
  webhookToken: text(),
})
export type WazzupSettings = z.infer<typeof WazzupSettings>

export const PulpalSettings = record({
  key: text(),
  salt: text(),
  merchantName: optionalText(),
  merchantId: text(),
  deliveryToken: text(),
})
export type PulpalSettings = z.infer<typeof PulpalSettings>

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

/** Telephony as one person gets it. */
export const UserSipSettings = SipSettings.pick({
  provider: true,
  server: true,
  identities: true,
  additionalParams: true,
  ftpExists: true,
}).extend({
  _id: Id,
  sipRegistrar: record({ host: text(), port: optionalText() }).optional(),
  /** Whether the provider's interface, or the database of calls, has failed. */
  apiError: z.boolean().optional(),
  databaseError: z.boolean().optional(),
})
export type UserSipSettings = z.infer<typeof UserSipSettings>

/** The person's own extension comes first, and only that one with its password: his softphone needs it. */
export function userSipSettings(tenant: TenantRecord, userId: string): UserSipSettings | undefined {
  if (!tenant.sipSettings) return undefined
  const isOwn = (identity: { userId?: string }) => identity.userId === userId
  const { provider, apiError, databaseDetails } = tenant.sipSettings
  const identities = tenant.sipSettings.identities.map(({ secret, ...identity }) =>
    provider === 'sip2' && isOwn(identity) ? { ...identity, secret } : identity,
  )
  return clean(UserSipSettings, {
    ...tenant.sipSettings,
    _id: tenant._id,
    identities: [...identities.filter(isOwn), ...identities.filter(identity => !isOwn(identity))],
    apiError: !!apiError,
    databaseError: !!databaseDetails?.status?.error,
  })
}

/** The WhatsApp channels that a person may send from, and those whose chats he can only read. */
export const UserWazzupSettings = record({
  _id: Id,
  channels: z.array(
    WazzupChannel.pick({ _id: true, from: true, status: true }).extend({ isClosed: z.boolean().optional() }),
  ),
})
export type UserWazzupSettings = z.infer<typeof UserWazzupSettings>

/**
 * What is never stored readable and never sent to a form, with the fields that say where it is used. It is not kept for
 * another host or user name: nobody gets at a password by sending it to himself.
 */
const ofMailbox = ['email_settings.host', 'email_settings.imapHost', 'email_settings.auth.user']
const mailboxSecrets = {
  'email_settings.auth.pass': ofMailbox,
  'email_settings.auth.accessToken': ofMailbox,
  'email_settings.auth.refreshToken': ofMailbox,
}

/** In the company's document and in a person's. */
export const secretUses: Record<string, readonly string[]> = {
  ...mailboxSecrets,
  'sipSettings.sipRegistrar.apisecret': ['sipSettings.sipRegistrar.host', 'sipSettings.sipRegistrar.apiusername'],
  'sipSettings.identities.secret': [
    'sipSettings.server',
    'sipSettings.sipRegistrar.host',
    'sipSettings.identities.username',
  ],
  'sipSettings.apisecret': ['sipSettings.server', 'sipSettings.apiusername'],
  'sipSettings.apiWebhookToken': [],
  'sipSettings.ftpDetails.password': ['sipSettings.server', 'sipSettings.ftpDetails.username'],
  'sipSettings.databaseDetails.password': ['sipSettings.server', 'sipSettings.databaseDetails.user'],
  'smsSettings.pass': ['smsSettings.provider', 'smsSettings.login'],
  'wazzupSettings.apiKey': ['wazzupSettings.endpoint'],
  'wazzupSettings.webhookToken': [],
  'pulpalSettings.key': ['pulpalSettings.merchantId'],
  'pulpalSettings.salt': ['pulpalSettings.merchantId'],
  'pulpalSettings.deliveryToken': ['pulpalSettings.merchantId'],
}
export const tenantSecrets = Object.keys(secretUses)
export const userSecrets = [
  ...Object.keys(mailboxSecrets),
  'profile.refreshToken',
  'googleapis.peopleAPI.accessToken',
  'googleapis.peopleAPI.refreshToken',
]
