import { type Guarded, Journal, type Kind, Notes, Notifications, Users } from 'backend/platform/kinds'
import { Me } from 'backend/platform/me'
import { recordTables } from 'backend/platform/recordTables'
import type { Document } from 'live/selector'
import { fullName } from 'model/accounts/userHelpers'
import { JournalEntry, type JournalType } from 'model/activity/journal'
import { type Owned, ownersOf } from 'model/activity/notes'
import type { JournalAction } from 'model/platform/codes'
import { newId } from 'model/platform/ids'
import { clean } from 'model/platform/schema'
import { nameOf, type RecordKind, recordKinds } from 'model/record/recordKinds'

/** Any stored record; what it is called and whom it concerns is read from it. */
type Subject = Document & Guarded & Owned

type Details = Pick<
  JournalEntry,
  | 'object_type_content'
  | 'last_pipe'
  | 'new_pipe'
  | 'last_line'
  | 'new_line'
  | 'count'
  | 'subscribe'
  | 'action_data_emails'
  | 'action_data_phones'
>

export interface Happening extends Partial<Details> {
  type: JournalType
  action: JournalAction
  /** As it is now, or as it was before it went. */
  record?: Subject
  /** What people call it, where the record has no name of its own. */
  name?: string
  /** Several contacts or companies that went at once. */
  records?: Subject[]
  /** The ids of people who are told besides those whom the record concerns. */
  tell?: string[]
}

const kindOf: Partial<Record<JournalType, RecordKind>> = {
  company: 'company',
  contact: 'contact',
  expense: 'expense',
  income: 'income',
  lead: 'deal',
  product: 'product',
  project: 'project',
  report: 'report',
  task: 'task',
}

/**
 * Tells colleagues what somebody has just done: the journal gets an entry, and those whom the record concerns get a
 * notification. Call it in the rule that makes the change, once for each thing that a person did, and not where nothing
 * changed: all of it is stored together or not at all.
 */
export function happened(me: Me, happening: Happening): void {
  const { type, action, record, name, records, tell, ...details } = happening
  const kind = kindOf[type]
  me.backend.store.database.put(
    me.entries(Journal),
    clean(JournalEntry, {
      ...{ _id: newId(), action_user: me.id, object_type: type, action, ...details },
      ...namesIn(me, happening),
      action_object: record?._id,
      action_object_names: kind && records?.map(one => ({ [recordKinds[kind].nameField]: nameOf(kind, one) })),
    }),
  )
  if (records) for (const one of records) notify(me, { type, action: 'del', record: one })
  else notify(me, happening)
}

/** What an entry keeps of the record, and of the one that a task or a note hangs on. */
function namesIn(me: Me, { type, record, name }: Happening) {
  const kind = kindOf[type]
  const ownName = name ?? (kind && record && nameOf(kind, record))
  const [owner] = record && isOwned(type) ? ownersOf(record) : []
  if (!owner) return { action_object_name: ownName, groupId: record?.groupId }
  const belongsTo = me.table<Subject>(recordTables[owner.kind]).get(owner.id)
  const ownerName = belongsTo && nameOf(owner.kind, belongsTo)
  return {
    ...{ place: recordKinds[owner.kind].filterType, main_object: owner.id, groupId: belongsTo?.groupId },
    ...(type === 'note'
      ? { action_object_name: ownerName }
      : { action_object_name: ownName, action_object_author: ownerName }),
  }
}

const isOwned = (type: JournalType) => type === 'task' || type === 'note'

/** Tells who looks after the record, who follows it, and who follows the person that acted; never that person himself. */
function notify(me: Me, happening: Happening) {
  const { type, action, record, tell = [] } = happening
  if (!record && tell.length === 0) return
  const { place, main_object, action_object_name, action_object_author } = { ...emptyNames, ...namesIn(me, happening) }
  const actor = me.id ? me.user : undefined
  const notification = {
    lng_key: ['actions', type, place, action].filter(Boolean).join('.'),
    main_link: main_object ?? record?._id,
    ...{ read: false, createdAt: new Date() },
    ...{ user: actor && fullName(actor), context: actor?.profile.gender },
    ...(type === 'task' ? { object: action_object_author, task: action_object_name } : { object: action_object_name }),
    ...{ oldPipe: happening.last_pipe, newPipe: happening.new_pipe },
    ...{ oldLine: happening.last_line, newLine: happening.new_line },
  }
  for (const userId of new Set([...concerned(me, record), ...tell])) {
    if (userId === me.id || me.table(Users).get(userId)?.profile.company !== me.tenantId) continue
    if (maySee(new Me(me.backend, userId), type, record))
      me.insert(Notifications, { _id: newId(), userId, ...notification })
  }
}

const emptyNames = { place: undefined, main_object: undefined, action_object_author: undefined }

function concerned(me: Me, record: Subject | undefined): string[] {
  const owners = record ? ownersOf(record).map(({ kind, id }) => me.table<Subject>(recordTables[kind]).get(id)) : []
  const people = [record, ...owners].flatMap(one => [one?.responsibleUser, ...(one?.followers ?? [])])
  const followers = me.id ? me.table(Users).lookUp('following', me.id) : []
  return [...people.filter(id => id !== undefined), ...followers.map(({ _id }) => _id)]
}

function maySee(colleague: Me, type: JournalType, record: Subject | undefined): boolean {
  const kind = kindOf[type]
  if (kind && !colleague.can(recordKinds[kind].module, 'show')) return false
  const table: Kind<Subject> | undefined = type === 'note' ? Notes : kind && recordTables[kind]
  return !record || !table || colleague.maySee(table, record)
}
