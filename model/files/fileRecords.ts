import { anyText, CreatedAt, Id, OptionalId, OwnId, openObject, record } from 'model/platform/schema'
import { z } from 'zod'
import { uploadCollections } from './files'

/** An uploaded file. Its rules stand in `files.ts`, so that an upload needs no schema. */
export const FileRecord = record({
  _id: OwnId,
  collection: z.enum(uploadCollections),
  /** What it was called on the device. */
  name: anyText(),
  size: z.number(),
  /** "original" and, of a picture, its smaller copies as soon as they are made. */
  versions: z.record(z.string(), record({ size: z.number(), type: z.string() })),
  /** What the uploading form says about it. */
  meta: openObject().optional(),
  /** No saved record has taken it yet. */
  temp: z.boolean().default(true),
  /** Whose people may fetch it: a file without it is for nobody. */
  company_id: Id,
  /** Ties the files of one note or task together while it is written. */
  notes_file_id: OptionalId,
  user_id: OptionalId,
  income_id: OptionalId,
  createdAt: CreatedAt,
})
export type FileRecord = z.infer<typeof FileRecord>

/** What is told of a file with the record that it is attached to. */
export const AttachedFile = FileRecord.pick({ _id: true, collection: true, name: true, size: true })
export type AttachedFile = z.infer<typeof AttachedFile>
