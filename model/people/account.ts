import { isTooShort } from 'model/platform/passwords'
import { isPhoneNumber, plainNumber } from 'model/platform/phones'
import { languageCodes } from 'model/platform/reference'
import { ChosenId, changesOf, email, Id, PlainId, record, text } from 'model/platform/schema'
import { z } from 'zod'

/** Addresses lead to people by this name, and browsers take "." and ".." there for a way back. */
export const isUsername = (typed: string) => /[\p{L}\p{N}]/u.test(typed)

/** What somebody types of an account, checked on both sides. */
const accountFields = {
  firstname: text(),
  lastname: text(),
  /** Any spelling will do; it is kept without one. */
  mobile: text().refine(isPhoneNumber).overwrite(plainNumber),
  email: email(),
  username: text({ max: 100 }).refine(isUsername),
  password: z
    .string()
    .max(1000)
    .refine(password => !isTooShort(password)),
}

/** What no two people share, with what somebody is told who wants another one's. */
export const takenTexts = {
  username: 'accounts.usernameExist',
  email: 'accounts.emailExists',
  mobile: 'accounts.phoneExist',
} as const
export type UniqueField = keyof typeof takenTexts

const { firstname, lastname, mobile, email: address, username, password } = accountFields
const personal = { language: z.enum(languageCodes), gender: z.enum(['male', 'female']) }

/** A new colleague, as an administrator describes him. */
export const NewEmployee = record({
  _id: PlainId,
  ...accountFields,
  ...personal,
  user_photo: Id.optional(),
  groupId: ChosenId,
  isActive: z.boolean(),
  smsActive: z.boolean(),
  emailActive: z.boolean(),
  callActive: z.boolean(),
})
export type NewEmployee = z.infer<typeof NewEmployee>

// What is edited of an account: each form sends what somebody has touched

export const PersonName = changesOf(record({ firstname, lastname }))
export const PersonReach = changesOf(record({ mobile, email: address }))

const ownSettings = {
  username,
  password,
  ...personal,
  email_notification: z.boolean(),
  push_notification: z.boolean(),
}
export const OwnSettings = changesOf(record(ownSettings))

/** What an administrator decides besides. */
export const rootSettings = {
  /** "none" for no group. */
  groupId: Id,
  isActive: z.boolean(),
  smsActive: z.boolean(),
  emailStatus: z.boolean(),
  callStatus: z.boolean(),
}
export const EmployeeSettings = changesOf(record({ ...ownSettings, ...rootSettings }))
export type EmployeeSettings = z.infer<typeof EmployeeSettings>
