import { ColleagueRow, UserProfile, UserRecord } from 'model/accounts/users'
import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord } from 'model/contacts/contacts'
import { DealRecord } from 'model/deals/deals'
import { done, method, publication } from 'model/platform/contract'
import { anyText, changesOf, Id, record } from 'model/platform/schema'
import { z } from 'zod'
import { EmployeeSettings, NewEmployee, OwnSettings, PersonName, PersonReach } from './account'
import { SalesGoalRecord } from './goals'

/** An employee as the list shows him. */
export const EmployeeRow = ColleagueRow.extend({
  emails: UserRecord.shape.emails,
  profile: ColleagueRow.shape.profile.extend(UserProfile.pick({ isRoot: true }).shape),
})
export type EmployeeRow = z.infer<typeof EmployeeRow>

/** What his own page shows of him. */
export const ProfileRow = EmployeeRow.extend({
  profile: EmployeeRow.shape.profile.extend(
    UserProfile.pick({ language: true, smsActive: true, emailActive: true, callActive: true }).shape,
  ),
  settings: UserRecord.shape.settings.pick({ notifications: true }),
  following: UserRecord.shape.following,
  status: record({ lastLogin: record({ date: z.date() }).optional() }),
})
export type ProfileRow = z.infer<typeof ProfileRow>

const Count = z.number().optional()
/** How many there are of what he works on and follows. What the person who asks may not see is not counted. */
export const ProfileCounts = record({
  _id: Id,
  openLeads: Count,
  completedLeads: Count,
  failedLeads: Count,
  uncompletedTasks: Count,
  contacts: Count,
  companies: Count,
  leads: Count,
})
export type ProfileCounts = z.infer<typeof ProfileCounts>

const reach = { phones: true } as const
export const FollowedContact = ContactRecord.pick(reach).partial().extend({ _id: Id, contactname: z.string() })
export type FollowedContact = z.infer<typeof FollowedContact>
export const FollowedCompany = CompanyRecord.pick(reach).partial().extend({ _id: Id, companyname: z.string() })
export type FollowedCompany = z.infer<typeof FollowedCompany>
export const FollowedDeal = DealRecord.pick({ pipe: true, line: true, budget: true, currency: true })
  .partial()
  .extend({ _id: Id, leadname: z.string() })
export type FollowedDeal = z.infer<typeof FollowedDeal>

/** What is typed, and whose account it is for; left out: a new one. */
const isTaken = method([anyText(), Id.optional()], z.boolean())
/** So many of the newest. */
const Limit = z.int().min(1).max(10_000)

/** The back-end adds the currency and the dates. */
export const GoalForm = SalesGoalRecord.omit({ currency: true, startOf: true, endOf: true })

export const peopleMethods = {
  // Hints while somebody types: saving decides again
  checkExistUsername: isTaken,
  checkExistEmail: isTaken,
  checkExistMobileNumber: isTaken,

  addNewUser: method([NewEmployee], done),
  /** Takes the id of a photo that was uploaded for it, and whose account it is. */
  userProfileEditGeneral: method([PersonName, Id.nullable(), Id], done),
  editProfileContact: method([PersonReach, Id], done),
  /** Administrators have the first, everybody else the second. */
  userSettingsEdit: method([OwnSettings, Id], done),
  userSettingsEditChild: method([EmployeeSettings, Id], done),
  /** The photo is named, so that nobody deletes a newer one. */
  deleteUserProfileImg: method([anyText(), Id], done),
  /** Takes his user name, and whether he is an administrator from now on. */
  changeUserRootStatus: method([anyText(), z.boolean()], done),
  removeUser: method([Id], done),
  followThisUser: method([Id], done),
  unFollowThisUser: method([Id], done),

  'add.salesGoal': method([GoalForm], done),
  'edit.salesGoal': method([Id, changesOf(GoalForm)], done),
  'delete.userGoal': method([Id], done),
}

export const peoplePublications = {
  allCompaniesUser: publication([], { users: EmployeeRow }),
  /** Takes his user name, and how many of the contacts, companies and deals that he follows are wanted. */
  thisUserSubscribe: publication([anyText(), Limit, Limit, Limit], {
    users: ProfileRow,
    profile_counts: ProfileCounts,
    contact_profile_data: FollowedContact,
    company_profile_data: FollowedCompany,
    lead_profile_data: FollowedDeal,
  }),
  /** The goals of one person, the latest month first; and who else has goals, though he has left. */
  'all.salesGoal': publication([Id], { salesGoal: SalesGoalRecord, former_sellers: record({ _id: Id }) }),
}
