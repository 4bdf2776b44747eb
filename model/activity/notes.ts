import { type Answer, can, type Rights } from 'model/accounts/rights'
import { CreatedAt, Ids, longest, OptionalId, OwnId, optionalText, record, text } from 'model/platform/schema'
import { type OwnerKind, recordKinds } from 'model/record/recordKinds'
import type { z } from 'zod'

/** The record that a note or a task hangs on: one of these at most. */
export const owner = { contact_id: OptionalId, company_id: OptionalId, lead_id: OptionalId, project_id: OptionalId }

export const NoteRecord = record({
  _id: OwnId,
  ...owner,
  text: text({ max: longest.note }),
  /** Who wrote it. */
  user_id: OptionalId,
  /** What wrote it without a person, such as a form on a web site. */
  user_name: optionalText(),
  images: Ids.default(() => []),
  files: Ids.default(() => []),
  tagIds: Ids.default(() => []),
  createdAt: CreatedAt,
})
export type NoteRecord = z.infer<typeof NoteRecord>

export const ownerKinds: OwnerKind[] = ['contact', 'company', 'deal', 'project']

export type Owned = Partial<Record<keyof typeof owner, string>>

/** The records that a note or a task names as its owner. */
export const ownersOf = (named: Owned) =>
  ownerKinds.flatMap(kind => {
    const id = named[recordKinds[kind].ownerField]
    return id ? [{ kind, id }] : []
  })

/** People change what they wrote themselves, and all notes of records that they may edit. */
export const mayChangeNote = (rights: Rights, userId: string, note: NoteRecord): Answer =>
  note.user_id === userId || ownersOf(note).some(({ kind }) => can(rights, recordKinds[kind].module, 'edit'))
