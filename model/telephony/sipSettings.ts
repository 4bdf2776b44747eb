import { clean, Id, list, OptionalId, openObject, optionalText, record, text } from 'model/platform/schema'
import { z } from 'zod'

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
  /** With sip2 the place where the softphone registers, with sip3 the manager interface of the exchange. */
  sipRegistrar: record({
    host: text(),
    port: optionalText(),
    apisecret: optionalText(),
    apiusername: optionalText(),
  }).optional(),
  identities: list(SipIdentity),
  /** With sip2 it is the softphone's socket, with sip3 the host of the exchange. */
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

export const sipSecrets = {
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
}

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
export function userSipSettings(
  tenant: { _id: string; sipSettings?: SipSettings },
  userId: string,
): UserSipSettings | undefined {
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
