import { AttachedFile } from 'model/files/fileRecords'
import { done, method, publication, sharedArgs } from 'model/platform/contract'
import { changesOf, Id } from 'model/platform/schema'
import { z } from 'zod'
import { NoteRecord, ownersOf } from './notes'

/** A note that was just written on the card of one record. The back-end knows by whom and when. */
const NewNote = NoteRecord.omit({ user_id: true, user_name: true, createdAt: true }).refine(
  note => ownersOf(note).length === 1,
)

const NoteChanges = changesOf(NoteRecord.pick({ text: true, images: true, files: true, tagIds: true }))

const count = method([Id], z.number())

export const noteMethods = {
  addNoteContact: method([NewNote], done),
  /** Takes the lists as the person saw them when he began, too: what others have done to them since stays so. */
  editNoteContact: method([NoteChanges, Id, NoteChanges.optional()], done),
  deleteNoteContact: method([Id], done),
  thisContactNotesCount: count,
  thisCompanyNotesCount: count,
  thisLeadNotesCount: count,
  thisProjectNotesCount: count,
  // An upload that a form gave up. One that a note took stays.
  removeThisImageNote: method([Id], z.void()),
  removeThisFile: method([Id], z.void()),
}

/** A record, and how many of its newest notes. */
const newest = sharedArgs(Id, z.number().int().min(1))
const attached = { notes_images: AttachedFile, notes_file: AttachedFile }

export const notePublications = {
  thisContactNotes: publication(newest, { this_contact_notes: NoteRecord, ...attached }),
  thisCompanyNotes: publication(newest, { this_company_notes: NoteRecord, ...attached }),
  thisLeadNotes: publication(newest, { this_lead_notes: NoteRecord, ...attached }),
  thisProjectNotes: publication(newest, { this_project_notes: NoteRecord, ...attached }),
}
