import type { z } from 'zod'
import { CreatedAt, Ids, OptionalId, OwnId, record, text } from './schema'

/** The record that a note or a task hangs on: one of these at most. */
export const owner = { contact_id: OptionalId, company_id: OptionalId, lead_id: OptionalId, project_id: OptionalId }

export const NoteRecord = record({
  _id: OwnId,
  ...owner,
  text: text(),
  /** Who wrote it. */
  user_id: OptionalId,
  images: Ids.default(() => []),
  files: Ids.default(() => []),
  tagIds: Ids.default(() => []),
  createdAt: CreatedAt,
})
export type NoteRecord = z.infer<typeof NoteRecord>
