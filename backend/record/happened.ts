import { Journal, Notes } from 'backend/activity/kinds'
import { type Guarded, type Kind, Users } from 'backend/platform/kinds'
import { CompanyMe, Me } from 'backend/platform/me'
import { recordTables } from 'backend/platform/recordTables'
import { lastGroupOf } from 'backend/platform/visibility'
import type { Document } from 'live/selector'
import { can, isHidden, type Rights } from 'model/accounts/rights'
import { fullName } from 'model/accounts/userHelpers'
import { JournalEntry, type JournalType, journalText } from 'model/activity/journal'
import { type Owned, ownersOf } from 'model/activity/notes'
import type { JournalAction } from 'model/platform/codes'
import { newId } from 'model/platform/ids'
import { clean } from 'model/platform/schema'
import { kindOfType, nameOf, type RecordKind, recordKinds } from 'model/record/recordKinds'
import { ring } from './bell'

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
  /** Whose history tells of it too, where it was done because of a record. */
  because?: { kind: RecordKind; record: Subject }
  /** The ids of people who are told besides those whom the record concerns. */
  tell?: string[]
}

/**
 * Tells colleagues what somebody has just done: the journal gets an entry, and those whom the record concerns get a
 * notification. Call it in the rule that makes the change, once for each thing that a person did, and not where nothing
 * changed: all of it is stored together or not at all.
 */
export function happened(me: Me, happening: Happening): void {
  const { type, action, record, name, records, tell, because, ...details } = happening
  const kind = kindOfType[type]
  me.backend.store.database.put(
    me.entries(Journal),
    clean(JournalEntry, {
      _id: newId(),
      action_user: me.id,
      action_user_name: actorName(me),
      object_type: type,
      action,
      ...details,
      ...namesIn(me, happening),
      action_data_emails: firstOf(details.action_data_emails),
      action_data_phones: firstOf(details.action_data_phones),
      action_object: record?._id,
      action_object_names:
        kind && records?.map(one => ({ [recordKinds[kind].nameField]: nameOf(kind, one), groupId: one.groupId })),
    }),
  )
  notify(me, happening)
}

/** The same for a form that was stored: it comes a second time when its answer got lost, perhaps with corrections. */
export function tellStored(
  me: Me,
  type: JournalType,
  record: Subject,
  taken: ReadonlySet<string>,
  tell?: string[],
): true {
  if (taken.size > 0) happened(me, { type, action: taken.has('_id') ? 'add' : 'edit', record, tell })
  return true
}

type Names = Pick<JournalEntry, 'place' | 'main_object' | 'groupId' | 'action_object_name' | 'action_object_author'>

/** What an entry keeps of the record, and of the one that a task or a note hangs on. */
function namesIn(me: Me, { type, record, name, because }: Happening): Names {
  if (because) {
    const { kind, record: cause } = because
    return { place: recordKinds[kind].filterType, main_object: cause._id, groupId: lastGroupOf(me, cause) }
  }
  const kind = kindOfType[type]
  const ownName = name ?? (kind && record && nameOf(kind, record))
  const [owner] = record && isOwned(type) ? ownersOf(record) : []
  if (!owner) return { action_object_name: ownName, groupId: record && lastGroupOf(me, record) }
  const belongsTo = me.table<Subject>(recordTables[owner.kind]).get(owner.id)
  const ownerName = belongsTo && nameOf(owner.kind, belongsTo)
  return {
    place: recordKinds[owner.kind].filterType,
    main_object: owner.id,
    groupId: belongsTo?.groupId,
    ...(type === 'note'
      ? { action_object_name: ownerName }
      : { action_object_name: ownName, action_object_author: ownerName }),
  }
}

const isOwned = (type: JournalType) => type === 'task' || type === 'note'

/** What an action tells of a deal or a project. */
const toldFields: Partial<Record<JournalAction, string>> = {
  change_stage: 'line',
  change_pipeline: 'line',
  lead_comp: 'status',
  lead_fail: 'status',
  lead_status_back: 'status',
  project_comp: 'status',
  project_fail: 'status',
  project_status_back: 'status',
}

/** The same for somebody who may not see all fields: of a hidden one he reads that the record was edited. */
export function toldTo<Told extends Pick<Happening, 'action' | 'last_pipe' | 'new_pipe' | 'last_line' | 'new_line'>>(
  rights: Rights,
  type: JournalType,
  told: Told,
): Told {
  const kind = kindOfType[type]
  const hides = (field = '') => !!kind && isHidden(rights, recordKinds[kind].module, field)
  const withoutPipes = hides('pipe') ? { ...told, last_pipe: undefined, new_pipe: undefined } : told
  const hidesOffer = told.action === 'edit_offer' && !can(rights, 'offers', 'show')
  if (!hidesOffer && !hides(toldFields[told.action])) return withoutPipes
  return { ...withoutPipes, action: 'edit', last_line: undefined, new_line: undefined }
}

/** Tells who looks after a record, who follows it, and who follows the person that acted; never that person himself. */
function notify(me: Me, happening: Happening) {
  const { type, record, records = record ? [record] : [], tell = [] } = happening
  const told = new Map<string, Subject[]>(tell.map(id => [id, records]))
  for (const one of records)
    for (const id of concerned(me, one)) if (!tell.includes(id)) told.set(id, [...(told.get(id) ?? []), one])
  told.delete(me.id)

  for (const [userId, ofHim] of told) {
    if (me.table(Users).get(userId)?.profile.company !== me.tenantId) continue
    const colleague = new Me(me.backend, userId)
    const seen = ofHim.filter(one => maySee(colleague, type, one))
    if (seen.length > 0 || records.length === 0)
      ring(me, userId, notificationOf(me, toldTo(colleague.rights, type, happening), seen))
  }
}

/** What it tells somebody who sees these of the records. */
function notificationOf(me: Me, happening: Happening, seen: Subject[]): Parameters<typeof ring>[2] {
  const { type, action, last_pipe: oldPipe, new_pipe: newPipe, last_line: oldLine, new_line: newLine } = happening
  const several = seen.length > 1
  const record = several ? undefined : seen[0]
  const names = namesIn(me, { ...happening, record })
  const { place, main_object = record?._id, action_object_name: name, action_object_author: owner } = names
  const actor = me.id ? me.user : undefined
  const told = { ...happening, object_type: type, place, action: action === 'bulk_del' && !several ? 'del' : action }
  return {
    lng_key: journalText(told),
    type,
    action: told.action,
    kind: kindOfType[place ?? type],
    main_link: main_object,
    user: actor ? fullName(actor) : actorName(me),
    context: actor?.profile.gender,
    ...(type === 'task' ? { object: owner, task: name } : { object: several ? listed(type, seen) : name }),
    oldPipe,
    newPipe,
    oldLine,
    newLine,
  }
}

/** So many records that went at once, or receivers of a message, are named: there is one line for all. */
const mostNamed = 20

const firstOf = (receivers?: string[]) =>
  receivers && receivers.length > mostNamed
    ? [...receivers.slice(0, mostNamed), `… (+${receivers.length - mostNamed})`]
    : receivers

function listed(type: JournalType, records: Subject[]) {
  const kind = kindOfType[type]
  const names = records.slice(0, mostNamed).map(one => (kind ? nameOf(kind, one) : ''))
  return names.join(', ') + (records.length > mostNamed ? ` + ${records.length - mostNamed}` : '')
}

/** What acts without a person has a name of its own. */
const actorName = (me: Me) => (me instanceof CompanyMe ? me.name : undefined)

function concerned(me: Me, record: Subject): Set<string> {
  const owners = ownersOf(record).map(({ kind, id }) => me.table<Subject>(recordTables[kind]).get(id))
  const people = [record, ...owners].flatMap(one => [one?.responsibleUser, ...(one?.followers ?? [])])
  const followers = me.id ? me.table(Users).lookUp('following', me.id) : []
  return new Set([...people.filter(id => id !== undefined), ...followers.map(({ _id }) => _id)])
}

function maySee(colleague: Me, type: JournalType, record: Subject): boolean {
  const kind = kindOfType[type]
  if (kind && !colleague.can(recordKinds[kind].module, 'show')) return false
  const table: Kind<Subject> | undefined = type === 'note' ? Notes : kind && recordTables[kind]
  return !table || colleague.maySee(table, record)
}
