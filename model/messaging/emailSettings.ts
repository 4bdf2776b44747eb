import { email, longest, missing, optionalText, record, text } from 'model/platform/schema'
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

const usedAt = ['email_settings.host', 'email_settings.imapHost', 'email_settings.auth.user']

/** They stand in the company's document and in a person's. */
export const mailboxSecrets = {
  'email_settings.auth.pass': usedAt,
  'email_settings.auth.accessToken': usedAt,
  'email_settings.auth.refreshToken': usedAt,
}
