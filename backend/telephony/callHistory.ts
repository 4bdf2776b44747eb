/*
 * Answers what people ask about past calls and changes the little they may change: the mark that a
 * missed call was looked at, and the phone numbers of a customer. Every search takes one path: a
 * customer is turned into the keys by which calls are stored, the search into a query with one
 * index key or several and tests for the rest, and the page that is read into rows with the
 * callers' names. Whoever may see only his own calls is narrowed down in the query, so lists,
 * counters of cards and marking share that limit.
 */
import { answers, atMostOne, feeds, slow } from 'backend/platform/answers'
import { aloneKey, Calls, seldomKeys, staffKey } from 'backend/platform/correspondence'
import type { EntryQuery } from 'backend/platform/entries'
import type { Me } from 'backend/platform/me'
import { inPortions } from 'backend/platform/portions'
import { seenRecord } from 'backend/platform/recordTables'
import { edit, mustEdit } from 'backend/record/cards'
import { seenUntilDeleted } from 'backend/record/formerCustomers'
import { mayKnowOwners, seenCustomers } from 'backend/record/similar'
import { callerOf, formerSides, keysByPhone, reachOf } from 'backend/staged/reach'
import { hasPassed } from 'live/server/reads'
import { isHidden } from 'model/accounts/rights'
import { canSeeCallHistory } from 'model/accounts/userHelpers'
import type { PhoneEntry } from 'model/contacts/contacts'
import { endOfDay, type Period, startOfDay } from 'model/platform/dates'
import { askedPage } from 'model/platform/pages'
import { dialledNumbers, phoneKey, samePhone } from 'model/platform/phones'
import { withNumbersWhole, wordTest } from 'model/platform/words'
import type { CustomerKind, OwnerKind } from 'model/record/recordKinds'
import type { Caller } from 'model/staged/callers'
import { type CallRow, type CallSearch, callHistoryMethods, callHistoryPublications } from 'model/telephony/callHistory'
import type { CallRecord } from 'model/telephony/calls'
import { isMissedColleague, isUnreadCall } from 'model/telephony/telephony'
import { CallQueues } from './kinds'
import { canBeHeard, openRecording } from './recordings'
import { ownerOfCalls, seenCall, wantedCall } from './seenCalls'

/** More are not looked for at once either. */
const mostMarked = 10_000

export const callHistoryAnswers = answers(callHistoryMethods, {
  'read.missedCall': (me, ids) => markRead(me, ids),
  'read.allMissedCall': slow(async (me, search) => {
    // `nonRead` comes after the search, so the search cannot switch it off. The list is complete
    // before the first call is marked, since marking takes calls out of what this query finds.
    // Only ids are handed on, and `markRead` looks each call up again.
    const unread = callsFound(me, { ...search, nonRead: true }, 0, mostMarked)
    await inPortions(me, unread, ({ _id }) => markRead(me, [_id]))
    return true
  }),
  'get.recordHttpLink': slow(openRecording),
  'contact.addNewPhoneNumber': (me, ...added) => addNumber(me, 'contact', ...added),
  'company.addNewPhoneNumber': (me, ...added) => addNumber(me, 'company', ...added),
})

export const callHistoryFeeds = feeds(callHistoryPublications, {
  callHistory(me, { searchQuery, pageNum, limit, callId }) {
    // A link to one call wins over search and page. If the person may not see it, the list is
    // empty.
    const calls = callId ? atMostOne(seenCall(me, callId)) : callsFound(me, searchQuery, ...askedPage(pageNum, limit))
    return { callHistory: rowsOf(me, calls) }
  },
  callHistoryByNumber(me, { kind, id, pageNum, limit }) {
    const calls = callsFound(me, { keys: keysOf(me, kind, id) }, ...askedPage(pageNum, limit))
    return { callHistory: rowsOf(me, calls) }
  },
  callStatusCounts(me, personId) {
    const now = Date.now()
    const today = { start: startOfDay(now), end: endOfDay(now) }
    // Tomorrow begins with nothing.
    hasPassed(today.end)
    // Whoever sees only his own calls gets his own figures, whatever personId he sends. Others get
    // those of the person asked for, or of the whole company without one.
    const person = ownerOfCalls(me) ?? personId
    // The counters have names such as 'noAnswer' for the company and 'noAnswer demoUserseller' for
    // one person, and are kept by day.
    const count = (name: string) =>
      me
        .entries(Calls)
        .days(person ? `${name} ${person}` : name, today)
        .reduce((sum, { count }) => sum + count, 0)
    return {
      callStatusCounts: [
        { _id: me.id, outgoing: count('outgoing'), incoming: count('incoming'), noAnswer: count('noAnswer') },
      ],
    }
  },
  totalQueueCallersCount(me, personId) {
    const person = ownerOfCalls(me) ?? personId
    // Members of a queue are known by extension and not by user, so the person's extensions are
    // looked up first. Without sipSettings he has none, and his count is 0; with no person asked
    // for, all queues count.
    const extensions = me.tenant.sipSettings?.identities.filter(({ userId }) => userId === person) ?? []
    const isHis = ({ extension }: { extension: string }) => extensions.some(({ username }) => username === extension)
    const queues = me.find(CallQueues).filter(({ members }) => !person || members.some(isHis))
    const count = queues.reduce((sum, { callers }) => sum + callers.length, 0)
    return { totalQueueCallersCount: [{ _id: me.id, count }] }
  },
})

// How they are found

type Test = (call: CallRecord) => boolean

interface Wanted extends CallSearch {
  /** The keys of whoever called or was called: customers and numbers. */
  keys?: string[]
  /** One of each call, however many phones rang. */
  isOnce?: boolean
}

/**
 * `from` is how many of the newest calls to pass over and `count` how many to return at most. A
 * search that can find nothing ends here without reading any call.
 */
function callsFound(me: Me, search: Wanted, from: number, count: number): CallRecord[] {
  const query = queryOf(me, search)
  return query ? me.entries(Calls).newest(query, from, count) : []
}

/** Nothing where nothing can be found, such as the calls of somebody without a number. */
function queryOf(me: Me, search: Wanted): EntryQuery<CallRecord, CallRecord> | undefined {
  const { from = '', to = '', userId, createdAt, nonRead, isOnce } = search
  const owner = ownerOfCalls(me)
  // Somebody limited to his own calls who asks for a colleague's gets nothing, instead of his own
  // calls under another name.
  if (owner && userId && userId !== owner) return undefined
  const person = owner ?? userId
  const keys = askedKeys(me, search)
  // No keys at all means that no customer was asked for; an empty list means that the customer has
  // nothing to be found by. Only the second ends the search.
  if (keys?.length === 0) return undefined

  // A key that few calls have spares reading the many others, but the keys of a customer come
  // first.
  const [seldom] = keys ? [] : seldomKeys(search)
  const sides = keys ?? [person ?? '']
  const isOfPerson: Test = call => call.userId === person
  // These tests make up for what the chosen key does not say. For unread calls of the manager the
  // key is 'unread demoUsermanager' and nothing is left to test; with a seldom key both the person
  // and the unread mark must be tested. `isNextCall` has to be last: it remembers each call it is
  // asked about, so a record that fails another test must not reach it.
  const tests = [
    ...testsOf(search),
    (keys || seldom) && person && isOfPerson,
    keys && !me.isRoot && isWithSeen(me),
    seldom && nonRead && isUnreadCall,
    isOnce && isNextCall(),
  ].filter(test => !!test)
  // An empty side stands for all calls. Only typed numbers of five digits or more go into the text
  // of the query; '102' is left to the tests alone.
  return {
    key: seldom ?? (nonRead ? sides.map(side => (side ? `unread ${side}` : 'unread')) : sides),
    period: createdAt && periodOf(createdAt),
    text: [from, to].filter(isLongEnough).join(' '),
    read: tests.length > 0 ? call => (tests.every(test => test(call)) ? call : undefined) : undefined,
  }
}

/** Of the customer that a search asks for, if it does. */
export function askedKeys(me: Me, { keys, contact, company }: Pick<Wanted, 'keys' | 'contact' | 'company'>) {
  // The contact wins if a company is given too, and either wins over keys.
  if (contact) return keysOf(me, 'contact', contact)
  return company ? keysOf(me, 'company', company) : keys
}

/** Of a company's people, the person may not see each. */
const isWithSeen =
  (me: Me): Test =>
  ({ customers = [] }) =>
    customers.length === 0 ||
    (['contact', 'company'] as const).some(kind => seenCustomers(me, kind, customers).length > 0) ||
    seenUntilDeleted(me, customers).length > 0

function isNextCall(): Test {
  // The left size is read before the id is added, so the comparison holds only for a new id. For
  // 'at 102' and 'at 103' of the call 'queue' it is 0 < 1, then 1 < 1, and the second is dropped.
  // The set lasts for one query.
  const before = new Set<string>()
  return ({ _id, callId = _id }) => before.size < before.add(callId).size
}

/** Without a last day, also calls that are still to come. */
const periodOf = ({ $gte, $lte }: { $gte?: Date; $lte?: Date }): Period => ({
  start: $gte ?? new Date(0),
  end: $lte ?? new Date(8.64e15),
})

/** Fewer digits may be an extension, which half of all calls have. */
const isLongEnough = (typed: string) => typed.replace(/\D/g, '').length > 4

function testsOf({ from, to, callStatus, disposition, durationS, durationE }: CallSearch): (Test | undefined)[] {
  // Others may have the same groups of digits.
  const isFrom = from?.trim() ? wordTest(withNumbersWhole(from)) : undefined
  const isTo = to?.trim() ? wordTest(withNumbersWhole(to)) : undefined
  // What was not asked for gives undefined, which `queryOf` drops. Durations are compared with
  // undefined and not by truth, so 0 is a real bound; both bounds are included.
  return [
    isFrom && (call => isFrom(sidesOf(call)[0]!)),
    isTo && (call => isTo(sidesOf(call)[1]!)),
    callStatus ? call => call.callStatus === callStatus : undefined,
    disposition ? call => call.disposition === disposition : undefined,
    durationS === undefined ? undefined : call => call.callDuration >= durationS,
    durationE === undefined ? undefined : call => call.callDuration <= durationE,
  ]
}

/** Who called, and who was called. */
function sidesOf(call: CallRecord): string[] {
  // Each number is written in all the forms that `dialledNumbers` gives, as words of one text. An
  // outgoing call from 102 to 0770149911 has 102 first; an incoming one has the customer first.
  const { number, userNumber = '', callStatus } = call
  const [theirs, ours] = [number, userNumber].map(one => dialledNumbers(one).join(' '))
  const isOurs = callStatus === 'outgoing' || (callStatus === 'internal' && !isMissedColleague(call))
  return isOurs ? [ours!, theirs!] : [theirs!, ours!]
}

/** What a record's calls are found by; those of a company are its people's too. */
function keysOf(me: Me, kind: OwnerKind, id: string): string[] {
  const reached = reachOf(me, kind, [id])
  const own = keysByPhone(reached)
  const company = kind === 'company' ? seenRecord(me, 'company', id) : undefined
  // Where the person may not see the company, its contacts or who owns a number, only the
  // company's own keys are left, so no call gives its people away.
  if (!company || isHidden(me.rights, 'companies', 'contacts') || !mayKnowOwners(me, 'contact')) return own
  const people = [
    ...reachOf(me, 'contact', company.contacts ?? []).flatMap(({ byPhone }) => byPhone),
    ...formerSides(me, kind, id, 'contact', 'phones'),
  ]
  // The company's own phones may lead to further ids, and their staff is included. The set keeps
  // an id from being used twice.
  const employers = new Set([id, ...reached.flatMap(({ byPhone }) => byPhone).flatMap(({ ids }) => ids)])
  return [
    ...own,
    ...[...employers].map(staffKey),
    ...people.flatMap(({ ids, keys }) => [...ids.map(aloneKey), ...keys]),
  ]
}

/** More calls of a record than these are "100+". */
const mostCounted = 101

/** Those that nobody has looked at. */
export const missedCallsOf = (me: Me, kind: OwnerKind, id: string): number =>
  canSeeCallHistory(me.user, me.rights)
    ? callsFound(me, { nonRead: true, keys: keysOf(me, kind, id), isOnce: true }, 0, mostCounted).length
    : 0

// What people read of them

function rowsOf(me: Me, calls: CallRecord[]): CallRow[] {
  // Many calls on a page are from the same caller. The key joins number and recorded customers, so
  // `callerOf` runs once for each such pair, however the number is spelled.
  const callers = new Map<string, Caller>()
  return calls.map(found => {
    // The address of the recording and the recorded customers are left out of the row; it says
    // only whether there is something to hear. `canBeHeard` therefore gets the whole record.
    const { recordingUrl: _, customers = [], ...call } = found
    const key = [phoneKey(call.number), ...customers.flatMap(({ _id, company }) => [_id, company])].join(' ')
    const caller = callers.get(key) ?? callerOf(me, call.number, customers)
    callers.set(key, caller)
    return { ...call, ...caller, hasRecording: canBeHeard(me, found) }
  })
}

// What they change

/** They are read for everybody who sees them. */
function markRead(me: Me, ids: string[]): true {
  const { database } = me.backend.store
  // All calls are looked up before the first is written, so one that the person may not see throws
  // while none is marked yet. Those already read are not written again.
  for (const call of ids.map(id => wantedCall(me, id)))
    if (isUnreadCall(call)) database.put(me.entries(Calls), { ...call, readMissed: true })
  return true
}

/** Somebody has found out whose number it is. Sent again, it is there already. */
function addNumber(me: Me, kind: CustomerKind, id: string, number: string, type: PhoneEntry['type']): true {
  // The right is asked first, so somebody without it is refused even when the number is there
  // already. `edit` gets the whole list, hence the old phones in front of the new one.
  mustEdit(me, kind, 'phones')
  const phones = seenRecord(me, kind, id)?.phones ?? []
  if (phones.some(phone => samePhone(phone.number, number))) return true
  return edit(me, kind, id, { phones: [...phones, { number, type }] })
}
