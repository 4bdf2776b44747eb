import { Notes } from 'backend/activity/kinds'
import { ClientCompanies } from 'backend/companies/kinds'
import { Files } from 'backend/files/kinds'
import { feeds } from 'backend/platform/answers'
import type { Guarded, Kind } from 'backend/platform/kinds'
import { checkLinks } from 'backend/platform/links'
import { forbidden, type Me } from 'backend/platform/me'
import { ownedBy, seesOwner } from 'backend/platform/owners'
import { prepareReachable } from 'backend/platform/reachable'
import { type RecordOf, recordTables } from 'backend/platform/recordTables'
import { Tasks } from 'backend/tasks/kinds'
import { isSame } from 'live/merge'
import type { Document } from 'live/selector'
import { canEdit, editablePart, isHidden, type ModuleName, visiblePart } from 'model/accounts/rights'
import type { FileRecord } from 'model/files/fileRecords'
import { partOf } from 'model/platform/schema'
import { cardPublications, RecordFile } from 'model/record/cardMethods'
import type { CustomFieldValues } from 'model/record/customFields'
import { mergeCustomFields } from 'model/record/customFieldValues'
import {
  type CustomerKind,
  type OwnerKind,
  type RecordKind,
  recordKinds,
  type StagedKind,
  typeOf,
} from 'model/record/recordKinds'
import { happened } from './happened'
import { mergedChanges } from './mergedChanges'
import { withTags } from './tags'

export const cardFeeds = feeds(cardPublications, {
  recordFiles(me, record, id) {
    const notes = ownedBy(me, record, id, Notes)
    const tasks = me.can('tasks', 'show') ? ownedBy(me, record, id, Tasks) : []
    const files = [tasks, notes].flatMap(owners => [
      ...owners.flatMap(({ files }) => files),
      ...owners.flatMap(({ images }) => images),
    ])
    return { record_files: files.flatMap(file => me.get(Files, file) ?? []).map(fileLine) }
  },
})

export const fileLine = (file: FileRecord) => ({ ...partOf(RecordFile, file), type: file.versions.original?.type })

/** A record for its card, without the fields that the person may not see. Whether he follows it himself he always knows. */
export function openRecord<Name extends RecordKind>(me: Me, kind: Name, id: string): RecordOf[Name] | undefined {
  const { module } = recordKinds[kind]
  const record = me.needs(module, 'show').get(recordTables[kind], id)
  if (!record) return undefined
  const seen = visiblePart(me.rights, module, record)
  const { followers }: Partial<Guarded> = record
  if (!followers || !isHidden(me.rights, module, 'followers')) return seen
  return { ...seen, followers: followers.filter(follower => follower === me.id) }
}

// Changes

interface Editable extends Document, Guarded {
  createdAt?: Date
  customFields: CustomFieldValues
  publicData: boolean
}
const editable = (record: RecordKind) => recordTables[record] as Kind<Document> as Kind<Editable>

/**
 * Saves what the person may change of what was sent; what he does not see stays as it is. So does what others have done
 * meanwhile to lists that he tells as he has `seen` them.
 */
export function edit(me: Me, record: RecordKind, id: string, changes: object, seen: object = {}): true {
  const { module } = recordKinds[record]
  const { rights } = me.needs(module, 'edit')
  const stored = me.wants(editable(record), id)
  const merged = mergedChanges({ ...stored }, { ...seen }, withTags(me, { ...changes }))
  const allowed: Partial<Editable> = editablePart(rights, module, prepareReachable(merged))
  // Nobody else moves a record into another month.
  if (!me.isRoot) delete allowed.createdAt
  const { customFields, groupId } = allowed
  checkLinks(me, editable(record), allowed, stored)
  me.change(editable(record), id, {
    ...allowed,
    ...(customFields && { customFields: mergeCustomFields(stored.customFields, customFields) }),
    ...(groupId && { publicData: groupId === 'none' }),
  })
  return tellEdit(me, record, stored)
}

/** The journal tells of an edit, unless the record is as it was before. */
export function tellEdit(me: Me, record: RecordKind, before: Document): true {
  const changed = me.table(recordTables[record] as Kind<Document>).get(before._id)!
  const isEdited = Object.entries(changed).some(([name, value]) => !isSame(before[name as '_id'], value))
  if (isEdited) happened(me, { type: typeOf(record), action: 'edit', record: changed })
  return true
}

export function mustEdit(me: Me, record: RecordKind, field: string) {
  if (!canEdit(me.rights, recordKinds[record].module, field)) throw forbidden()
}

/** Another customer or none. Where a colleague has chosen another one meanwhile, there is nothing to take away. */
export function relink(
  me: Me,
  kind: StagedKind,
  id: string,
  field: 'company' | 'contacts',
  next: string | null,
  seen?: string | null,
): true {
  mustEdit(me, kind, field)
  const table = recordTables[kind] as Kind<Document & Linked>
  const stored = me.wants(table, id)
  if (next === null && stored[field] !== (seen ?? undefined)) return true
  // Whether he may edit the number makes no difference: it goes with the company.
  if (field === 'company') me.change(table, id, numberWith(me, stored, next))
  return edit(me, kind, id, { [field]: next ?? undefined })
}

interface Linked {
  company?: string
  contacts?: string
  voen?: string
}

/** The tax number of a company, for a deal or a project. Nobody reads there what he may not read on its card. */
export function taxNumberOf(me: Me, company: string): string {
  const reads = (module: ModuleName) => me.can(module, 'show') && !isHidden(me.rights, module, 'voen')
  const isSecret = isHidden(me.rights, 'companies', 'voen') && (reads('deals') || reads('projects'))
  return isSecret ? '' : (me.get(ClientCompanies, company)?.voen ?? '')
}

/** Another company brings its tax number and takes that of the former one away. Where it has none, a typed one stays. */
function numberWith(me: Me, { company = '', voen = '' }: Linked, next: string | null): Linked {
  if (next === company) return {}
  const isTyped = voen !== me.table(ClientCompanies).get(company)?.voen
  return { voen: taxNumberOf(me, next ?? '') || (isTyped ? voen : '') }
}

export function follow(me: Me, record: OwnerKind, id: string, follows: boolean): true {
  const before = me.needs(recordKinds[record].module, 'show').wants(editable(record), id)
  const { followers = [] } = before
  if (followers.includes(me.id) === follows) return true
  const others = followers.filter(follower => follower !== me.id)
  me.change(editable(record), id, { followers: follows ? [...others, me.id] : others })
  happened(me, { type: typeOf(record), action: follows ? 'subscribe' : 'unsubscribe', record: before })
  return true
}

// What hangs on a record

export function countedOf(me: Me, record: OwnerKind, id: string) {
  const tasks = me.can('tasks', 'show') ? ownedBy(me, record, id, Tasks) : []
  const idOnly = ({ _id }: Document) => ({ _id })
  return {
    note_count_profile: ownedBy(me, record, id, Notes).map(idOnly),
    task_count_profile: tasks.filter(({ done }) => !done).map(idOnly),
  }
}

/** The field in which deals and projects name their customer. */
export const customerField = { contact: 'contacts', company: 'company' } as const

const states = [null, true, false]

interface Staged extends Document {
  status?: boolean | null
  createdAt: Date
}

/**
 * Open ones, then those that went well, then the others; the newest first. Nobody finds them by a customer whom he does
 * not see in them, nor their hidden status by their order.
 */
export function stagedOf<Doc extends Staged>(
  me: Me,
  record: CustomerKind,
  id: string,
  kind: Kind<Doc>,
  module: ModuleName,
) {
  const hides = (field: string) => isHidden(me.rights, module, field)
  if (!seesOwner(me, record, id) || !me.can(module, 'show') || hides(customerField[record])) return []
  const hidesStatus = hides('status')
  const place = ({ status = null }: Doc) => (hidesStatus ? 0 : states.indexOf(status))
  return me
    .lookUp(kind, customerField[record], id)
    .sort((a, b) => place(a) - place(b) || b.createdAt.getTime() - a.createdAt.getTime())
    .map(document => visiblePart(me.rights, module, document))
}
