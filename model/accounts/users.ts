import { EmailSettings, MailboxRow, mailboxSecrets } from 'model/messaging/emailSettings'
import { languageCodes } from 'model/platform/reference'
import {
  anyText,
  CreatedAt,
  email,
  Id,
  Ids,
  list,
  longest,
  OptionalId,
  optionalText,
  record,
  text,
} from 'model/platform/schema'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import { z } from 'zod'

/** `name`, `headerFn` and `data` are saved back as they came and never run: a cell is drawn by its `field`. */
export const TableColumn = record({
  field: anyText(),
  _id: anyText(),
  type: anyText(),
  /** A column without it cannot be sorted. */
  sortBy: anyText(),
  name: anyText(),
  hide: z.boolean(),
  width: z.number(),
  headerFn: anyText({ max: 1000 }),
  data: anyText({ max: 1000 }),
  order: z.number(),
  disable_drag: z.boolean(),
}).partial()
export type TableColumn = z.infer<typeof TableColumn>

export const TableSettings = record({
  rowsPerPage: z.number().int().min(1),
  /** The sort key of the sorted column, and 1 for ascending or -1. */
  sortBy: anyText().optional(),
  sortDirection: z.literal([1, -1]).optional(),
  fields: list(TableColumn),
  /** Deals, projects and tasks: the list is shown, in place of a board or calendar. */
  listView: z.boolean().optional(),
  pipeView: z.boolean().optional(),
  selectedPipeId: anyText().optional(),
  calendarView: z.boolean().optional(),
})
export type TableSettings = z.infer<typeof TableSettings>

export const DashboardItem = record({ _id: Id, rank: z.number() })
export type DashboardItem = z.infer<typeof DashboardItem>

/** Who somebody is, and what his account may do. */
export const UserProfile = record({
  firstname: text(),
  lastname: text(),
  mobile: text(),
  /** The company he works for. */
  company: OptionalId,
  gender: z.enum(['male', 'female']).optional(),
  language: z.enum(languageCodes).optional(),
  isActive: z.boolean().default(false),
  completedProfile: z.boolean().default(false),
  companyActive: z.boolean().default(true),
  user_photo: Id.nullable().default(null),
  /** Who added him. */
  parent_id: OptionalId,
  /** The group whose rights he has; "none" for no group. */
  groupId: OptionalId,
  smsActive: z.boolean().default(true),
  emailActive: z.boolean().default(true),
  callActive: z.boolean().default(true),
  isRoot: z.boolean().default(false),
  emailSign: optionalText({ max: longest.note }),
  /** Opens the company's files: only for its owner. */
  refreshToken: optionalText(),
})
export type UserProfile = z.infer<typeof UserProfile>

const ChangedTable = TableSettings.partial().optional()
type TableName = (typeof recordKinds)[RecordKind]['settings']

/** `contactsTable` and its like: what the person has changed of each list. */
const changedTables = Object.fromEntries(
  Object.values(recordKinds).map(({ settings }) => [settings, ChangedTable]),
) as Record<TableName, typeof ChangedTable>

export const UserSettings = record({
  notifications: record({ email: z.boolean().default(true), push: z.boolean().default(true) }),
  /** The personal dashboard; empty means the fixed widgets in their own order. */
  dashboardSettings: list(DashboardItem).default(() => []),
  ...changedTables,
})
export type UserSettings = z.infer<typeof UserSettings>

/** The contacts that come from somebody's Google account. */
export const ContactSync = record({
  account: optionalText(),
  syncToken: optionalText({ max: longest.token }),
  requestDate: z.date().optional(),
  accessToken: optionalText({ max: longest.token }),
  refreshToken: optionalText({ max: longest.token }),
  expiryDate: z.date().optional(),
  defaultFields: record({ responsibleUser: OptionalId, groupId: OptionalId }).optional(),
  syncResults: z
    .array(
      record({
        date: z.date(),
        totalCount: z.number().optional(),
        createdCount: z.number().optional(),
        updatedCount: z.number().optional(),
      }),
    )
    .optional(),
})

export const UserRecord = record({
  _id: Id,
  username: text(),
  emails: list(record({ address: email(), verified: z.boolean() })).default(() => []),
  profile: UserProfile,
  settings: UserSettings,
  following: Ids.default(() => []),
  email_settings: EmailSettings.optional(),
  googleapis: record({ peopleAPI: ContactSync.optional() }).optional(),
  createdAt: CreatedAt,
})
export type UserRecord = z.infer<typeof UserRecord>

/** What a browser gets of the person who is signed in there: only what is named here, no password and no token but one. */
export const OwnUser = UserRecord.pick({
  _id: true,
  username: true,
  emails: true,
  profile: true,
  settings: true,
  following: true,
  createdAt: true,
}).extend({ email_settings: MailboxRow.optional() })
export type OwnUser = z.infer<typeof OwnUser>

/** What colleagues may know of somebody. */
export const ColleagueRow = UserRecord.pick({ _id: true, username: true }).extend({
  profile: UserProfile.pick({
    firstname: true,
    lastname: true,
    gender: true,
    mobile: true,
    user_photo: true,
    groupId: true,
    isActive: true,
  }),
})
export type ColleagueRow = z.infer<typeof ColleagueRow>

/** What is never stored readable. */
export const userSecrets = [
  ...Object.keys(mailboxSecrets),
  'profile.refreshToken',
  'googleapis.peopleAPI.accessToken',
  'googleapis.peopleAPI.refreshToken',
]
