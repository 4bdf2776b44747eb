/*
 * Turns day counts of calls, e-mails and SMS into figures over time. The exported functions pick
 * the kind of entry, the name it is counted under and who sees colleagues' numbers; counted then
 * checks the right, reads the days of the period and hands them to inSteps, which adds them up by
 * step and group.
 */
import { Calls, IncomingEmails, SentEmails, SentSms } from 'backend/platform/correspondence'
import type { Entry, EntryKind } from 'backend/platform/entries'
import type { DayCount } from 'backend/platform/entryFile'
import { forbidden, type Me } from 'backend/platform/me'
import { type Figure, stepsOf } from 'backend/record/figures'
import { canSeeFigures, type StatisticsType } from 'model/accounts/rights'
import { EmailSentStatus } from 'model/platform/codes'
import { axisOf } from 'model/platform/dates'
import type { CallQuery, EmailQuery, SmsQuery, StatisticsQuery, StatisticsResult } from 'model/statistics/statistics'
import type { z } from 'zod'

/**
 * What differs between calls, e-mails and SMS; the type decides both which right is checked and
 * how the answer's _id begins.
 */
interface Counting {
  type: StatisticsType
  /** What the entries are counted under. */
  name: string
  /** Sees what colleagues have said, too. */
  seesAll: boolean
  /** For other ways to tell them apart than by person: what they are counted under then, and what its groups stand for. */
  groups?: Record<string, { name: string; of: Record<string, string> }>
}

/** Days of what is said between the company and its customers. Whoever may not see that of colleagues counts his own. */
function counted<Doc extends Entry>(
  me: Me,
  kind: EntryKind<Doc>,
  query: StatisticsQuery,
  { type, name, seesAll, groups = {} }: Counting,
) {
  if (!canSeeFigures(me.rights, type)) throw forbidden()
  // Without the wider right, a user named in the query is overruled, not refused. With it, no user
  // means the whole company.
  const user = seesAll ? query.user : me.id
  const entries = me.entries(kind)
  const { dateInterval: period, groupOption = '' } = query
  // An option without an entry in groups, such as by_users, leaves this undefined and is told
  // apart by person below.
  const group = groups[groupOption]
  let days: DayCount[]
  // Here a colon joins the group's name and the user, below it is a space. Under receivers, an
  // e-mail day of group 3 comes out as deal; a code without a name still counts, under the
  // fallback.
  if (group)
    days = entries
      .days(user ? `${group.name}:${user}` : group.name, period, 'group')
      .map(day => ({ ...day, group: group.of[day.group] ?? '' }))
  else if (user) days = entries.days(`${name} ${user}`, period).map(day => ({ ...day, group: groupOption && user }))
  else days = entries.days(name, period, groupOption ? 'group' : 'name')
  const answer: StatisticsResult = {
    _id: `${type} ${JSON.stringify(query)}`,
    query,
    result: inSteps(days, axisOf(period).steps, !!kind.secondsOf),
  }
  return { statistics: [answer] }
}

function inSteps(days: DayCount[], steps: readonly Date[], hasLengths: boolean): Figure[] {
  const stepOf = stepsOf(steps)
  const figures = new Map<string, Figure>()
  for (const { group, day, count, seconds } of days) {
    const at = stepOf(day)
    // Two days of the same step and group with counts 2 and 3 end as one figure of 5; the first
    // starts from 0.
    const { count: others = 0, amount = 0 } = figures.get(`${at} ${group}`) ?? {}
    figures.set(`${at} ${group}`, {
      at,
      group,
      count: others + count,
      ...(hasLengths && { amount: amount + seconds }),
    })
  }
  // A step that no day falls into has no figure here.
  return [...figures.values()]
}

/** Only answered calls have a length. */
export const countedCalls = (me: Me, query: z.output<typeof CallQuery>) =>
  counted(me, Calls, query, {
    type: 'call',
    name: query.dataType === 'call_count' ? query.status : `${query.status}Answered`,
    seesAll: me.can('calls', 'showAll'),
  })

const seesAll = (me: Me) => me.can('dashboard', 'showCompanyDashboard')

/**
 * Grouping by_status also counts e-mails that failed, which the other counts of sent ones leave
 * out, so its sum can be higher.
 */
export const countedEmails = (me: Me, query: z.output<typeof EmailQuery>) =>
  query.status === 'received'
    ? counted(me, IncomingEmails, query, { type: 'email', name: 'received', seesAll: seesAll(me) })
    : counted(me, SentEmails, query, {
        type: 'email',
        name: 'sent',
        seesAll: seesAll(me),
        groups: {
          by_assignee: { name: 'receivers', of: { 0: 'contact', 1: 'company', 3: 'deal', 4: 'project' } },
          by_status: { name: 'states', of: { [EmailSentStatus.Sent]: 'sent', [EmailSentStatus.Failed]: 'failed' } },
        },
      })

export const countedSms = (me: Me, query: z.output<typeof SmsQuery>) =>
  counted(me, SentSms, query, {
    type: 'sms',
    name: 'sent',
    seesAll: seesAll(me),
    groups: {
      by_assignee: {
        name: 'receivers',
        of: { contact: 'contact', company: 'company', lead: 'deal', project: 'project' },
      },
    },
  })
