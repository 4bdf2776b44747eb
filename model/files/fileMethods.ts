import { method, publication } from 'model/platform/contract'
import { Id, Ids, openObject, PlainId, record } from 'model/platform/schema'
import { z } from 'zod'
import { FileRecord } from './fileRecords'
import { readableName, uploadCollections } from './files'

/** A file that is about to be sent. */
export const AnnouncedFile = record({
  /** Made by the form, so that a record can name the file before it has arrived. */
  _id: PlainId,
  collection: z.enum(uploadCollections),
  name: z.string().max(255).overwrite(readableName),
  size: z.number().int().min(0),
  meta: openObject({ max: 2000 }).optional(),
})
export type AnnouncedFile = z.infer<typeof AnnouncedFile>

export const fileMethods = {
  /** The back-end takes the bytes from whoever shows the ticket that this gives. */
  uploadTicket: method([AnnouncedFile], z.string()),
  /** File, user, and the id that all files of the note or task carry while it is written. */
  setTempNotesFiles: method([Id, Id, Id], z.void()),
  setTempTaskFiles: method([Id, Id, Id], z.void()),
  // What a form gave up. Files that a record took meanwhile stay.
  removeTemporaryNotesData: method([Id], z.void()),
  removeTemporaryProfileImg: method([Id], z.void()),
  'remove.tempEmailFiles': method([Ids], z.void()),
}

export const filePublications = {
  temporaryProfileImages: publication([Id], { profile_images: FileRecord }),
}
