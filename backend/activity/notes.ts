/*
 * Adds, changes, deletes, counts and feeds the notes of contacts, companies, deals and projects. A
 * new note needs an owner that the person can see, then its files are taken, then it is inserted
 * and told to the journal side through happened. Edits go through one function, which also serves
 * a note that is sent again, so both follow the same rules on rights, merging and signature.
 */
import { linesOf, removeWithFiles, takeFiles } from 'backend/files/attachments'
import { forgetFiles } from 'backend/files/files'
import { answers, feeds } from 'backend/platform/answers'
import { forbidden, type Me } from 'backend/platform/me'
import { ownedBy, seesOwner } from 'backend/platform/owners'
import { happened } from 'backend/record/happened'
import { mergedChanges } from 'backend/record/mergedChanges'
import { withTags } from 'backend/record/tags'
import { CallError } from 'live/CallError'
import { isSame } from 'live/merge'
import { noteMethods, notePublications } from 'model/activity/noteMethods'
import { mayChangeNote, type NoteRecord, ownersOf } from 'model/activity/notes'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import type { OwnerKind } from 'model/record/recordKinds'
import { Notes } from './kinds'

export const noteAnswers = answers(noteMethods, {
  addNoteContact(me, { _id, text, images, files, tagIds, ...owner }) {
    // Only these fields and the owner ids in the rest are used further on; anything else that
    // names a writer is overridden by user_id below.
    const written = withTags(me, { text, images, files, tagIds })
    // When its answer was lost, the form comes again, perhaps with corrections: there is still one note.
    if (me.get(Notes, _id)?.user_id === me.id) return change(me, _id, written)
    // With no owner the list is empty, some() is false and the note is refused like one on a
    // record that cannot be seen.
    if (!ownersOf(owner).some(({ kind, id }) => seesOwner(me, kind, id)))
      throw new CallError(TolvanErrorReasons.noObjectFound)
    // There is no earlier note, hence undefined. An edit passes the stored note here instead.
    takeFiles(me, Notes, undefined, written)
    const record = me.insert(Notes, { _id, ...owner, ...written, user_id: me.id, createdAt: new Date() })
    happened(me, { type: 'note', action: 'add', record })
    return true
  },
  editNoteContact: (me, changes, id, seen) => change(me, id, changes, seen),
  deleteNoteContact(me, id) {
    // Read before the removal, since happened and removeWithFiles both need the whole note.
    const record = changeable(me, id)
    happened(me, { type: 'note', action: 'del', record })
    return removeWithFiles(me, Notes, record)
  },

  // Counts the same notes that the feed draws on, but without its limit.
  thisContactNotesCount: (me, id) => ownedBy(me, 'contact', id, Notes).length,
  thisCompanyNotesCount: (me, id) => ownedBy(me, 'company', id, Notes).length,
  thisLeadNotesCount: (me, id) => ownedBy(me, 'deal', id, Notes).length,
  thisProjectNotesCount: (me, id) => ownedBy(me, 'project', id, Notes).length,

  removeThisImageNote: (me, id) => forgetFiles(me, 'notes_images', [id]),
  // A form may send this for a file that a saved note holds; such a file stays, as the tests
  // expect.
  removeThisFile: (me, id) => forgetFiles(me, 'notes_file', [id]),
})

export const noteFeeds = feeds(notePublications, {
  thisContactNotes: newestOf('contact', 'this_contact_notes'),
  thisCompanyNotes: newestOf('company', 'this_company_notes'),
  thisLeadNotes: newestOf('deal', 'this_lead_notes'),
  thisProjectNotes: newestOf('project', 'this_project_notes'),
})

/** The newest notes of a record under the name that its card expects, with what is attached to them. */
function newestOf<Name extends string>(record: OwnerKind, list: Name) {
  return (me: Me, id: string, limit: number) => {
    // Sorted before it is cut, and cut before the files are gathered, so only attachments of the
    // notes shown go out.
    const notes = ownedBy(me, record, id, Notes)
      .sort((a, b) => b.createdAt.getTime() - a.createdAt.getTime())
      .slice(0, limit)
    return {
      ...({ [list]: notes } as Record<Name, NoteRecord[]>),
      notes_images: notes.flatMap(({ images }) => linesOf(me, 'notes_images', images)),
      notes_file: notes.flatMap(({ files }) => linesOf(me, 'notes_file', files)),
    }
  }
}

/** The note, if the person may change it. */
function changeable(me: Me, id: string): NoteRecord {
  const note = me.wants(Notes, id)
  if (!mayChangeNote(me.rights, me.id, note)) throw forbidden()
  return note
}

/** Whoever wrote last answers for the text. */
function change(me: Me, id: string, changes: Partial<NoteRecord>, seen: Partial<NoteRecord> = {}): true {
  const note = changeable(me, id)
  // The merge compares three states: the stored note, what the person had seen and what he sends.
  // If the note has files a and b, and he saw a and sends a, then b stays.
  const changed: Partial<NoteRecord> = mergedChanges(note, seen, withTags(me, changes))
  // The changes are laid over the whole note, so that attachments which the edit does not mention
  // still count as attached.
  takeFiles(me, Notes, note, { ...note, ...changed })
  // The name goes as well, or the note of a form would keep that name over somebody else's words.
  const record = { ...note, ...changed, user_id: me.id, user_name: undefined }
  // Saving without a change writes nothing and tells nothing. The writer is part of the
  // comparison, so the same text saved by another person is still a change.
  if (isSame(note, record)) return true
  me.change(Notes, id, record)
  happened(me, { type: 'note', action: 'edit', record })
  return true
}
