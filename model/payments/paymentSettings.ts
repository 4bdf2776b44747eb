/*
 * Defines the shape of the Pulpal settings, which a save may send in part, and ties three field
 * paths to that of merchantId.
 */
import { optionalText, record, text } from 'model/platform/schema'
import type { z } from 'zod'

export const PulpalSettings = record({
  key: text(),
  salt: text(),
  merchantName: optionalText(),
  merchantId: text(),
  deliveryToken: text(),
})
export type PulpalSettings = z.infer<typeof PulpalSettings>

export const pulpalSecrets = {
  'pulpalSettings.key': ['pulpalSettings.merchantId'],
  'pulpalSettings.salt': ['pulpalSettings.merchantId'],
  'pulpalSettings.deliveryToken': ['pulpalSettings.merchantId'],
}
