/*
 * Gathers the page of one colleague: his row, the counts of his deals, open tasks and followed
 * records, and three lists of those records. Two gates work one after the other: mayKnow decides
 * whether a figure is given at all, then visiblePart cuts each listed record down to what the
 * asker may see. In the counts, undefined stands for what the asker may not know and 0 for none.
 */
import { lastLoginOf } from 'backend/accounts/accounts'
import { forbidden, type Me } from 'backend/platform/me'
import { type RecordOf, recordTables } from 'backend/platform/recordTables'
import { figuresOf } from 'backend/record/figures'
import { Tasks } from 'backend/tasks/kinds'
import { isHidden, type ModuleName, visiblePart } from 'model/accounts/rights'
import { canSeeProfile } from 'model/accounts/userHelpers'
import {
  FollowedCompany,
  FollowedContact,
  FollowedDeal,
  type ProfileCounts,
  ProfileRow,
} from 'model/people/peopleMethods'
import { clean, partOf } from 'model/platform/schema'
import { canCount, type Question } from 'model/record/figures'
import { recordKinds } from 'model/record/recordKinds'

/** The page of a colleague: each figure and list only for those who may see such records, and of these what they see. */
export function profileOf(me: Me, username: string, contactLimit: number, companyLimit: number, dealLimit: number) {
  // Refused before the colleague is looked up, so the refusal does not depend on whether he
  // exists.
  if (!canSeeProfile(me.user, me.rights, username)) throw forbidden()
  const user = me.colleague(username)
  // An unknown colleague is no error: the subscriber gets the same five lists, all empty.
  if (!user)
    return {
      users: [],
      profile_counts: [],
      contact_profile_data: [],
      company_profile_data: [],
      lead_profile_data: [],
    }
  const date = lastLoginOf(me.backend, user._id)
  // Fetched whole, because the counts need the full length; the limits apply only to the lists.
  // With 30 contacts and a limit of 10, the count says 30 and the list holds 10.
  const contacts = followedBy(me, user._id, 'contact')
  const companies = followedBy(me, user._id, 'company')
  const leads = followedBy(me, user._id, 'deal')
  return {
    users: [clean(ProfileRow, { ...user, status: date ? { lastLogin: { date } } : {} })],
    profile_counts: [
      {
        _id: user._id,
        ...dealsOf(me, user._id),
        uncompletedTasks: openTasksOf(me, user._id),
        contacts: contacts?.length,
        companies: companies?.length,
        leads: leads?.length,
      },
    ],
    contact_profile_data: shown(me, 'contacts', contacts, contactLimit).map(one => partOf(FollowedContact, one)),
    company_profile_data: shown(me, 'companies', companies, companyLimit).map(one => partOf(FollowedCompany, one)),
    lead_profile_data: shown(me, 'deals', leads, dealLimit).map(one => partOf(FollowedDeal, one)),
  }
}

const tabs = { openLeads: 'open', completedLeads: 'successful', failedLeads: 'failed' } as const

/** Counted for everybody at once, so that it costs nothing to go from one colleague to the next. */
function dealsOf(me: Me, userId: string): Pick<ProfileCounts, keyof typeof tabs> {
  const counted = Object.entries(tabs).map(([name, tab]) => {
    const question: Question = { of: 'deals', tab, group: 'by_users' }
    if (!canCount(me.rights, question)) return [name, undefined]
    // A colleague without a group of his own in the figures has no such deals, hence 0 and not
    // undefined.
    return [name, figuresOf(me, question).find(({ group }) => group === userId)?.count ?? 0]
  })
  return Object.fromEntries(counted)
}

function openTasksOf(me: Me, userId: string): number | undefined {
  if (!mayKnow(me, userId, 'tasks', 'responsibleUser')) return undefined
  return me.lookUp(Tasks, 'responsibleUser', userId).filter(({ done }) => !done).length
}

/** The newest first. Nothing where the person who asks may not know who follows what. */
function followedBy<Name extends 'contact' | 'company' | 'deal'>(
  me: Me,
  userId: string,
  kind: Name,
): RecordOf[Name][] | undefined {
  if (!mayKnow(me, userId, recordKinds[kind].module, 'followers')) return undefined
  const found = me.lookUp(recordTables[kind], 'followers', userId)
  // The order has to stand before shown cuts the list, so that a limit of 5 keeps the five newest.
  return found.sort((one, other) => other.createdAt.getTime() - one.createdAt.getTime())
}

/** Everybody knows what he works on and follows himself. */
const mayKnow = (me: Me, userId: string, module: ModuleName, field: string) =>
  me.can(module, 'show') && (userId === me.id || !isHidden(me.rights, module, field))

/**
 * The default turns the undefined of followedBy into an empty list. Cutting comes before
 * visiblePart, so rights are applied only to records that are sent.
 */
const shown = <Doc extends object>(me: Me, module: ModuleName, records: readonly Doc[] = [], limit: number) =>
  records.slice(0, limit).map(document => visiblePart(me.rights, module, document))
