import { ColleagueRow, UserProfile, UserRecord } from 'model/accounts/users'
import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord } from 'model/contacts/contacts'
import { DealRecord } from 'model/deals/deals'
import { method, publication } from 'model/platform/contract'
import { anyText, Id, record } from 'model/platform/schema'
import { z } from 'zod'

/** An employee as the list shows him. */
export const EmployeeRow = ColleagueRow.extend({
  emails: UserRecord.shape.emails,
  profile: ColleagueRow.shape.profile.extend(UserProfile.pick({ isRoot: true }).shape),
})
export type EmployeeRow = z.infer<typeof EmployeeRow>

/** The same on his own page. */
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
  ...{ openLeads: Count, completedLeads: Count, failedLeads: Count, uncompletedTasks: Count },
  ...{ contacts: Count, companies: Count, leads: Count },
})
export type ProfileCounts = z.infer<typeof ProfileCounts>

const reach = { phones: true } as const
export const FollowedContact = ContactRecord.pick(reach).partial().extend({ _id: Id, contactname: z.string() })
export const FollowedCompany = CompanyRecord.pick(reach).partial().extend({ _id: Id, companyname: z.string() })
export const FollowedDeal = DealRecord.pick({ pipe: true, line: true, budget: true, currency: true })
  .partial()
  .extend({ _id: Id, leadname: z.string() })

/** What is typed, and whose account it is for; left out: a new one. */
const isTaken = method([anyText(), Id.optional()], z.boolean())
/** So many of the newest. */
const Limit = z.int().min(1).max(10_000)

export const peopleMethods = {
  // Hints while somebody types: saving decides again
  checkExistUsername: isTaken,
  checkExistEmail: isTaken,
  checkExistMobileNumber: isTaken,
}

export const peoplePublications = {
  allCompaniesUser: publication([], { users: EmployeeRow }),
  /** By his user name, with so many of the contacts, companies and deals that he follows. */
  thisUserSubscribe: publication([anyText(), Limit, Limit, Limit], {
    users: ProfileRow,
    profile_counts: ProfileCounts,
    contact_profile_data: FollowedContact,
    company_profile_data: FollowedCompany,
    lead_profile_data: FollowedDeal,
  }),
}
