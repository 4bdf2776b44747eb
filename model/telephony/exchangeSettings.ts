import { done, method, publication } from 'model/platform/contract'
import { Id, list, longest, OptionalId, OwnId, optionalText, record, text } from 'model/platform/schema'
import { z } from 'zod'
import { SipSettings } from './sipSettings'

/** An extension of the exchange, and whose it is. */
export const ExtensionRow = record({
  _id: OwnId,
  extension: text({ max: 30 }),
  userId: OptionalId,
  /** The softphone signs in with it. */
  password: optionalText({ max: 200 }),
  mobile: optionalText({ max: 50 }),
  autoTransfer: z.boolean().default(false),
})
export type ExtensionRow = z.infer<typeof ExtensionRow>

/** What somebody else has in another row already. */
export const isTaken = (rows: readonly ExtensionRow[], row: ExtensionRow, field: 'extension' | 'userId') =>
  !!row[field]?.trim() && rows.some(other => other !== row && other[field]?.trim() === row[field]?.trim())

const mapping = list(ExtensionRow).refine(
  rows => !rows.some(row => isTaken(rows, row, 'extension') || isTaken(rows, row, 'userId')),
)

export const AzerizoneSettings = record({
  /** Empty keeps what is stored, as with every secret here. */
  privateKey: optionalText(),
  publicKey: text(),
  mapping,
})

const isSocket = (address: string) => /^wss?:\/\/\S+$/i.test(address)

export const FreeswitchSettings = record({
  webRtcServer: text({ max: longest.link }).refine(isSocket),
  host: text(),
  port: optionalText({ max: 5 }),
  apiSecret: optionalText(),
  mapping,
})

export const YeastarSettings = record({
  yeastarHost: text(),
  asteriskPort: text({ pattern: /^\d{1,5}$/ }),
  asteriskUsername: text(),
  asteriskPassword: optionalText(),
  mapping,
  databaseDetails: record({
    user: text(),
    password: optionalText(),
    name: text(),
    port: z.coerce.number().int().min(1).max(65_535).optional(),
  }).optional(),
  additionalParams: record({ realTime: z.boolean(), timeToWait: z.coerce.number().int().min(3).max(10) }),
  ftpDetails: record({
    username: text(),
    password: optionalText(),
    dir: text(),
    port: optionalText({ max: 5 }),
  }).optional(),
})

/** The settings for whoever may change them: of each secret only that there is one. */
export const ExchangeSettings = SipSettings.extend({
  _id: Id,
  /** Nobody is really called. */
  isSimulated: z.boolean(),
})
export type ExchangeSettings = z.infer<typeof ExchangeSettings>

export const exchangeSettingsMethods = {
  'get.sip.Extensions': method([text(), text()], z.array(record({ number: text() }))),
  'configure.azerizone.settings': method([AzerizoneSettings], done),
  'configure.sip.settings': method([FreeswitchSettings], done),
  'configure.yeastar.settings': method([YeastarSettings], done),
  'delete.sip.settings': method([], done),
}

export const exchangeSettingsPublications = {
  thisUserCompanySipSettings: publication([], { sipSettings: ExchangeSettings }),
}
