import { isTooShort } from 'model/platform/passwords'
import { cleanNumber, isPhoneNumber } from 'model/platform/phones'
import { email, text } from 'model/platform/schema'
import { z } from 'zod'

/** What somebody types of an account, checked on both sides. */
export const accountFields = {
  firstname: text(),
  lastname: text(),
  /** In any spelling; it is kept without one. */
  mobile: text().refine(isPhoneNumber).overwrite(cleanNumber),
  email: email(),
  username: text({ max: 100 }),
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
