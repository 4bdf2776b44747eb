/*
 * Counts the journal entries that match a choice of person, days and record, and feeds the newest
 * of them. Both go through one search, which checks the right to the journal, picks a key to look
 * under and hands entries to a reader made once for the person asking. That reader withholds what
 * he may not see and clears links to records that are gone.
 */
import { answers, feeds } from 'backend/platform/answers'
import { isOfGroup, UserGroups, Users } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { recordTables } from 'backend/platform/recordTables'
import { toldTo } from 'backend/record/happened'
import type { Document } from 'live/selector'
import type { Test } from 'live/server/tests'
import { isHidden } from 'model/accounts/rights'
import {
  isOtherType,
  type JournalEntry,
  JournalRow,
  journalMethods,
  journalPublications,
  mostInJournal,
} from 'model/activity/journal'
import { getDateIntervalQuery, splitDateRange } from 'model/platform/dates'
import { partOf } from 'model/platform/schema'
import { kindOfType, type RecordKind, recordKinds } from 'model/record/recordKinds'
import { Journal } from './kinds'

export const journalAnswers = answers(journalMethods, {
  // The count is the length of a search that stops at mostInJournal, so a longer journal still
  // gives that number.
  journalPaginatCount: (me, ...wanted) => newest(me, mostInJournal, ...wanted).length,
})

export const journalFeeds = feeds(journalPublications, {
  // The key spells out the limit and all the choices, so different searches never get the same
  // key.
  journal: (me, limit, ...wanted) => ({
    journal: me.shared(Users, JSON.stringify(['journal', limit, wanted]), () => newest(me, limit, ...wanted)),
  }),
})

/**
 * An empty string, undefined and the word 'none' all mean that no choice was made.
 */
const isGiven = (wanted: string | undefined) => !!wanted && wanted !== 'none'

function newest(me: Me, count: number, user: string, days: string, record: string, username?: string): JournalRow[] {
  me.needs('journal', 'show')
  // A user and a username may both be given. If they lead to 'a' and 'b', no entry matches both;
  // if neither is given, every() on the empty list lets all entries through.
  const actors = [user, isGiven(username) ? idOf(me, username) : undefined].filter(isGiven)
  // Without a range the search runs from 1970 to 8.64e15, the last moment that a Date can hold.
  const { $gte: start = new Date(0), $lte: end = new Date(8.64e15) } =
    getDateIntervalQuery(...splitDateRange(days)) ?? {}
  const read = readerOf(me)
  // The record goes before the person as the key. When both are chosen, the entries found under
  // the record are still held against the person in read.
  const query = {
    key: isGiven(record) ? record : actors[0],
    period: { start, end },
    // An entry on a person is found by his id as well as those on what he did.
    read: (entry: JournalEntry) => (actors.every(id => id === entry.action_user) ? read(entry) : undefined),
  }
  return me.entries(Journal).newest(query, 0, count)
}

/** With an unknown name nobody is found, and nothing that he did. */
const idOf = (me: Me, username = '') => me.lookUp(Users, 'username', username)[0]?._id ?? 'nobody'

/**
 * What the person reads of an entry: nothing, when it speaks of records that he may not see. His rights are asked for once:
 * he may read next to nothing of ten thousand entries.
 */
function readerOf(me: Me) {
  const { rights, isRoot } = me
  const look = lookOf(me)
  const showsTasks = me.can('tasks', 'show')
  // A field hidden in contacts or in companies is hidden for both, whatever the entry speaks of.
  const hides = (field: string) => isHidden(rights, 'contacts', field) || isHidden(rights, 'companies', field)
  // The keys are present with the value undefined, and are spread last in the row, so they
  // overwrite what the entry holds.
  const hidden = {
    ...(hides('emails') && { action_data_emails: undefined }),
    ...(hides('phones') && { action_data_phones: undefined }),
  }
  return ({ groupId, action_object_names: names, ...entry }: JournalEntry): JournalRow | undefined => {
    const { object_type, action_object, place, main_object } = entry
    const isOwn = isRoot || entry.action_user === me.id
    if (names) {
      // No id is passed here, so a name of a record kind is judged by its own group and not by
      // looking the record up.
      const seen = names.filter(name => look(object_type, undefined, name.groupId, isOwn))
      return seen.length > 0 ? partOf(JournalRow, { ...entry, action_object_names: seen.map(nameOnly) }) : undefined
    }
    if (object_type === 'task' && !showsTasks) return undefined
    // An entry with a place is judged by the record that it happened in, main_object, and not by
    // its own object.
    const state = place ? look(place, main_object, groupId, isOwn) : look(object_type, action_object, groupId, isOwn)
    if (!state) return undefined
    return {
      ...toldTo(rights, object_type, entry),
      ...(state === 'gone' && (place ? { main_object: undefined } : { action_object: undefined })),
      ...hidden,
    }
  }
}

const nameOnly = ({ contactname, companyname }: { contactname?: string; companyname?: string }) => ({
  contactname,
  companyname,
})

/** Whether the person sees a record; one that is gone is judged by the group that its entry keeps. */
function lookOf(me: Me) {
  const groups = new Set([me.groupId, ...(me.get(UserGroups, me.groupId ?? '')?.standsFor ?? [])])
  // Keeps the answer undefined as well, which is why has() is asked and not get(): a refused kind
  // is worked out once too.
  const seen = new Map<RecordKind, Test<Document> | undefined>()
  const testOf = (kind: RecordKind) => {
    if (!seen.has(kind))
      seen.set(kind, me.can(recordKinds[kind].module, 'show') ? me.sees<Document>(recordTables[kind]) : undefined)
    return seen.get(kind)
  }
  return (type: string, id: string | undefined, groupId: string | undefined, isOwn: boolean) => {
    const kind = kindOfType[type]
    if (!kind) return isOtherType(type) ? 'there' : undefined
    const isSeen = testOf(kind)
    if (!isSeen) return undefined
    const record = id ? me.table<Document>(recordTables[kind]).get(id) : undefined
    if (record) return isSeen(record) ? 'there' : undefined
    // Having written the entry oneself helps only here. A record that still exists must pass its
    // own test, and a kind whose module is refused has already been turned away.
    return isOwn || !isOfGroup({ groupId }) || groups.has(groupId) ? 'gone' : undefined
  }
}
