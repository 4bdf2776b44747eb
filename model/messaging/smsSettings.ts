/*
 * Holds the schema of the SMS account settings and lists the password's path with those of
 * provider and login.
 */
import { optionalText, record } from 'model/platform/schema'
import { z } from 'zod'

export const SmsSettings = record({
  provider: optionalText(),
  login: optionalText(),
  pass: optionalText(),
  sendername: optionalText(),
  balance: z.number().optional(),
})
export type SmsSettings = z.infer<typeof SmsSettings>

export const smsSecrets = { 'smsSettings.pass': ['smsSettings.provider', 'smsSettings.login'] }
