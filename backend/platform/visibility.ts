import type { Document } from 'live/selector'
import type { Test } from 'live/server/tests'
import { can } from 'model/accounts/rights'
import { type Owned, ownerKinds } from 'model/activity/notes'
import { type OwnerKind, recordKinds } from 'model/record/recordKinds'
import { type Guarded, isOfGroup, seenByAnyway } from './kinds'
import type { Me } from './me'
import { recordTables } from './recordTables'

/** Records of another group are hidden, except from those who look after them, follow them or made them. */
export function inGroup({ id: ownId, groupId: ownGroup }: Me, id = ownId): Test<Document> {
  return document => {
    const record = document as Document & Guarded
    return !isOfGroup(record) || record.groupId === ownGroup || seenByAnyway(record).includes(id)
  }
}

type OwnerTest = (kind: OwnerKind, id: string) => boolean

/** Looks the owner up: for a few records that are tested at once. */
export const ownerIsSeen =
  (me: Me): OwnerTest =>
  (kind, id) =>
    me.get<Document>(recordTables[kind], id) !== undefined

/** Knows all hidden owners before the first test, for lists that test single records later too. */
export function ownerWasSeen(me: Me, kinds: readonly OwnerKind[]): OwnerTest {
  const hides = Object.fromEntries(kinds.map(kind => [kind, me.hides<Document>(recordTables[kind])]))
  return (kind, id) => !hides[kind]!(id)
}

/**
 * A task or a note tells of the record that it hangs on, so it is hidden together with that; one's own tasks are not.
 * Nobody sees it without the right to records of that kind.
 */
export function seenWithOwner(me: Me, isSeen: OwnerTest): Test<Document> {
  const { id, rights } = me
  const ofGroup = inGroup(me)
  // Asked once, and not for each of a hundred thousand tasks.
  const owners = ownerKinds.map(kind => {
    const { ownerField, module } = recordKinds[kind]
    return { kind, ownerField, isShown: can(rights, module, 'show') }
  })
  return document => {
    const record = document as Document & Guarded & Owned
    const isOwn = record.responsibleUser === id || record.author === id
    let hasOwner = false
    for (const { kind, ownerField, isShown } of owners) {
      const ownerId = record[ownerField]
      if (!ownerId) continue
      if (!isShown || !(isOwn || isSeen(kind, ownerId))) return false
      hasOwner = true
    }
    return isOwn || hasOwner || ofGroup(document)
  }
}

interface OfProject extends Document, Guarded {
  project?: string
}

/** Money tells of its project, so it is hidden together with that; one's own is not. */
export const seenWithProject =
  (id: string, isSeen: OwnerTest): Test<Document> =>
  document => {
    const { project, responsibleUser, author } = document as OfProject
    return !project || responsibleUser === id || author === id || isSeen('project', project)
  }

/** Who may read of a record once it is gone: money that was for everybody was so only within its project. */
export function lastGroupOf(me: Me, record: Document): string | undefined {
  const { groupId, project } = record as OfProject
  const owner = project && !isOfGroup({ groupId }) ? me.table(recordTables.project).get(project) : undefined
  return owner ? owner.groupId : groupId
}
