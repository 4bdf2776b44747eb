import { isLocalMobileNumber, isPhoneNumber } from 'model/platform/phones'
import { record } from 'model/platform/schema'
import { z } from 'zod'

/** Who sends SMS for a company. Where only a stand-in answers for one, the settings say so. */
export const SMS_ProviderNames = [{ key: 'SMS1', name: 'Poçt göyərçini', isSimulated: true }] as const
export type SmsProvider = (typeof SMS_ProviderNames)[number]['key']

/** What a service says of an SMS; neither good nor bad where nobody knows. */
export const SmsResult = record({
  success: z.boolean().optional(),
  content: z.enum(['wrong number', 'wrong text length', 'failed']).optional(),
})
export type SmsResult = z.infer<typeof SmsResult>

/** One SMS has so many letters, whatever the alphabet. */
const lettersOfOne = 160

/** What somebody types; a code at its end may make it longer. */
export const longestSms = 320

/** A long text leaves as several SMS, and each of them is paid. */
export const smsParts = (text: string) => Math.ceil(text.trim().length / lettersOfOne)

/** Whether a typed number may get one: "103" and half a number never do, but would be paid. */
export const maySendTo = (number: string) => isLocalMobileNumber(number) || isPhoneNumber(number)

/** Texts to all that a search finds leave for so many records at a time. */
export const smsRange = 1_000

/** What each of those times reaches: "1-1000", "1001-2000". */
export const smsRanges = (count: number) =>
  Array.from({ length: Math.max(1, Math.ceil(count / smsRange)) }, (_, index) =>
    [index * smsRange + 1, (index + 1) * smsRange].join('-'),
  )
