import { collectionNamed } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import type { NoteRecord } from 'model/activity/notes'
import { profilePagination } from 'model/platform/codes'
import type { OwnerKind } from 'model/record/recordKinds'

/** Who asks for the notes of a record, who counts them, and where they lie then. */
export const noteSources = {
  contact: { list: 'thisContactNotes', count: 'thisContactNotesCount', collection: 'this_contact_notes' },
  company: { list: 'thisCompanyNotes', count: 'thisCompanyNotesCount', collection: 'this_company_notes' },
  deal: { list: 'thisLeadNotes', count: 'thisLeadNotesCount', collection: 'this_lead_notes' },
  project: { list: 'thisProjectNotes', count: 'thisProjectNotesCount', collection: 'this_project_notes' },
} as const

/** What the tab with the notes shows first. A card asks for it together with its record. */
export const useNewestNotes = (kind: OwnerKind, id: string, limit: number = profilePagination.noteLimit) =>
  useSubscription(noteSources[kind].list, id, limit)

/** A note of such a record, if it is on screen. */
export const noteOnScreen = (kind: OwnerKind, id: string) =>
  collectionNamed(noteSources[kind].collection).get(id) as NoteRecord | undefined
