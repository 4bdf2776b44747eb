import type { Document } from 'live/selector'
import type { Test } from 'live/server/Order'
import { can } from 'model/accounts/rights'
import { type Owned, ownersOf } from 'model/activity/notes'
import { type OwnerKind, recordKinds } from 'model/record/recordKinds'
import type { Guarded } from './kinds'
import type { Me } from './me'
import { recordTables } from './recordTables'

/** Records of another group are hidden, except from those who look after them, follow them or made them. */
export function inGroup({ id, groupId: ownGroup }: Me): Test<Document> {
  return document => {
    const { groupId, responsibleUser, followers, author, userId } = document as Document & Guarded
    if (!groupId || groupId === 'none' || groupId === ownGroup || responsibleUser === id) return true
    // Whoever makes a record that can be followed does so, until he has enough of it.
    return (followers ?? [author, userId]).includes(id)
  }
}

type OwnerTest = (kind: OwnerKind, id: string) => boolean

/** Looks the owner up: for a few records that are tested at once. */
export const ownerIsSeen =
  (me: Me): OwnerTest =>
  (kind, id) =>
    me.get<Document>(recordTables[kind], id) !== undefined

/** Knows all hidden owners before the first test, for lists that test single records later too. */
export function ownerWasSeen(me: Me): OwnerTest {
  const hidden = {
    contact: me.hidden(recordTables.contact),
    company: me.hidden(recordTables.company),
    deal: me.hidden(recordTables.deal),
    project: me.hidden(recordTables.project),
  }
  return (kind, id) => !hidden[kind].has(id)
}

/**
 * A task or a note tells of the record that it hangs on, so it is hidden together with that; one's own tasks are not.
 * Nobody sees it without the right to records of that kind.
 */
export function seenWithOwner(me: Me, isSeen: OwnerTest): Test<Document> {
  const { id, rights } = me
  const ofGroup = inGroup(me)
  return document => {
    const { responsibleUser, author } = document as Document & Guarded
    const owners = ownersOf(document as Document & Owned)
    if (owners.some(({ kind }) => !can(rights, recordKinds[kind].module, 'show'))) return false
    if (responsibleUser === id || author === id) return true
    return owners.length > 0 ? owners.every(owner => isSeen(owner.kind, owner.id)) : ofGroup(document)
  }
}
