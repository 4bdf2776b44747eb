import { emailTypes, phoneTypes, socialTypes } from 'model/platform/codes'
import { isWithinMemory } from 'model/platform/dates'
import {
  anyText,
  ChosenId,
  CreatedAt,
  GroupId,
  Ids,
  list,
  longest,
  OptionalId,
  OwnId,
  record,
  text,
} from 'model/platform/schema'
import { CustomFields } from 'model/record/customFields'
import { z } from 'zod'

export const PhoneEntry = record({
  type: z.enum(phoneTypes),
  /** It stays as it was typed. */
  number: text(),
})
export type PhoneEntry = z.infer<typeof PhoneEntry>

export const EmailEntry = record({ type: z.enum(emailTypes), value: text() })
export type EmailEntry = z.infer<typeof EmailEntry>

export const SocialEntry = record({
  type: z.enum(socialTypes),
  link: text(),
})
export type SocialEntry = z.infer<typeof SocialEntry>

/** Each row of a list brings them all. */
const mostWays = { max: 100 }

/** How to reach somebody: the first entry of each list is the main one. */
export const reachable = {
  phones: list(PhoneEntry, mostWays).default(() => []),
  emails: list(EmailEntry, mostWays).default(() => []),
  social: list(SocialEntry, mostWays).default(() => []),
  web_site: text({ min: 0, max: longest.link }).default(''),
  /** The numbers without their spelling; the back-end writes them beside `phones` to find who calls. */
  phoneKeys: list(anyText()).optional(),
}

export const ContactRecord = record({
  _id: OwnId,
  contactname: text(),
  ...reachable,
  /** "none" for nobody. */
  responsibleUser: OptionalId,
  /** One of the service's categories or of the company's own. */
  contactCategory: anyText().default(''),
  contactSource: anyText().default('none'),
  /** The client company that he works for. */
  company: anyText().nullable().default(null),
  gender: z.enum(['none', 'male', 'female']).optional(),
  birthday: z.date().refine(isWithinMemory).nullable().default(null),
  /** "DD.MM", written by the back-end so that birthdays are found in any year. */
  birthdayString: anyText().nullable().default(null),
  post: text({ min: 0 }).default(''),
  tagIds: Ids.default(() => []),
  customFields: CustomFields,
  groupId: GroupId,
  /** Whether `groupId` is "none". */
  publicData: z.boolean().default(true),
  followers: Ids.default(() => []),
  author: OptionalId,
  createdAt: CreatedAt,
  importedAt: z.date().optional(),
})
export type ContactRecord = z.infer<typeof ContactRecord>

/** Fields of contacts and companies that the back-end writes itself. */
export const notForForms = {
  phoneKeys: true,
  publicData: true,
  followers: true,
  author: true,
  createdAt: true,
  importedAt: true,
} as const

/** What the form for a new one has to fill in. */
export const NewContactRecord = ContactRecord.omit({ ...notForForms, birthdayString: true }).extend({
  contactCategory: ChosenId,
  contactSource: ChosenId,
})
export type NewContactRecord = z.infer<typeof NewContactRecord>
