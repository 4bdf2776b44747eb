import { FileRecord } from 'model/files/fileRecords'
import { done, method, publication } from 'model/platform/contract'
import { changesOf, Id, record, text } from 'model/platform/schema'
import { z } from 'zod'

// What the cards of several kinds of record are asked and changed with.

/** Those that are only counted. */
const Counted = record({ _id: Id })
export const hanging = { note_count_profile: Counted, task_count_profile: Counted }

export const rename = method([Id, text()], done)
export const ofRecord = method([Id], done)
export const count = method([Id], z.number())
/**
 * Takes the touched fields only, and of lists among them what the person saw when he began: what others have added or
 * removed since stays so.
 */
export function edit<Shape extends z.ZodRawShape>(fields: z.ZodObject<Shape>) {
  const changes = changesOf(fields)
  return method([Id, changes, changes.optional()], done)
}

export const reach = { phones: true, emails: true, social: true, web_site: true } as const
export const info = {
  responsibleUser: true,
  contactCategory: true,
  contactSource: true,
  groupId: true,
  tagIds: true,
  customFields: true,
} as const

export const RecordFile = FileRecord.pick({
  _id: true,
  collection: true,
  name: true,
  size: true,
  createdAt: true,
}).extend({ type: z.string().optional() })
export type RecordFile = z.infer<typeof RecordFile>

export const cardPublications = {
  /** What is attached to the notes and tasks of a record. */
  recordFiles: publication([z.enum(['contact', 'company', 'deal', 'project']), Id], { record_files: RecordFile }),
}
