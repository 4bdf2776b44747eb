/*
 * Lists the notes of a record and lets one of them at a time be edited in place or deleted after a
 * question. The page number only raises the limit of the subscription, so earlier notes stay while
 * more are added. Two records steer the rest: edited turns an item into a form, and unwanted opens
 * the dialog. The total comes from a separate call, because the subscription delivers no more than
 * its limit.
 */
import { useAnswer } from 'client/platform/answer'
import { call, useSubscription } from 'client/platform/connection'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { EmptyState } from 'client/ui/EmptyState'
import { Pager } from 'client/ui/Pager'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import { profilePagination } from 'model/codes'
import type { NoteRecord } from 'model/notes'
import { useState } from 'react'
import type { NoteOwner } from './NoteAdd'
import { NoteForm } from './NoteForm'
import { NoteItem } from './NoteItem'
import styles from './NoteList.module.css'

/**
 * The names under deal say Lead; the pairs have to stay together, so that list and count speak of
 * the same notes.
 */
const sources = {
  contact: { list: 'thisContactNotes', count: 'thisContactNotesCount' },
  company: { list: 'thisCompanyNotes', count: 'thisCompanyNotesCount' },
  deal: { list: 'thisLeadNotes', count: 'thisLeadNotesCount' },
  project: { list: 'thisProjectNotes', count: 'thisProjectNotesCount' },
} as const

/** The notes of a record, the newest first. Each page shows so many more. */
export const NoteList = observer(function NoteList({ kind, id }: NoteOwner) {
  const { list, count } = sources[kind]
  const { noteLimit } = profilePagination
  const [page, setPage] = useState(1)
  // Starts at 0, which gives no pages and so no pager until the count has arrived.
  const [total, setTotal] = useState(0)
  // The whole record is kept rather than its id, so that the form can still be drawn after the
  // note has left the page.
  const [edited, setEdited] = useState<NoteRecord>()
  const [unwanted, setUnwanted] = useState<NoteRecord>()
  const { save } = useSave()
  useSubscription('tags')
  // With a noteLimit of 10, page 3 asks for the newest 30 notes, not for 21 to 30. The cast only
  // gives the four names one type; the name sent is still the one chosen by kind.
  const { docs, ready } = useSubscription(list as 'thisContactNotes', id, page * noteLimit)
  const notes = docs as NoteRecord[]
  // The ids joined into one string change when a note comes, goes or moves, and then the count is
  // asked for again. A changed text leaves the ids alone and costs no call.
  useAnswer(() => call(count, id), setTotal, [notes.map(({ _id }) => _id).join()])
  // Rounded up: 21 notes at 10 each make 3 pages. After deletions page may exceed this, so the
  // pager is given the smaller of the two.
  const pages = Math.ceil(total / noteLimit)

  // Has to stay below the hooks: React needs the same ones in the same order on each render, ready
  // or not.
  if (!ready) return <SkeletonRows count={4} />
  // Newer notes may push the edited one off the page, but never what was typed in it.
  const shown = !edited || notes.some(({ _id }) => _id === edited._id) ? notes : [...notes, edited]
  if (shown.length === 0) return <EmptyState text={t('qeyd_yoxdur')} />
  return (
    <>
      <ul className={styles.notes}>
        {shown.map(note => (
          <li key={note._id} className={styles.note} data-edited={note._id === edited?._id || undefined}>
            {note._id === edited?._id ? (
              <NoteEdit note={edited} onClose={() => setEdited(undefined)} />
            ) : (
              <NoteItem note={note} onEdit={() => setEdited(note)} onDelete={() => setUnwanted(note)} />
            )}
          </li>
        ))}
      </ul>
      {pages > 1 && (
        <div className={`table-pagination_profile_note ${styles.pages}`}>
          <Pager page={Math.min(page, pages)} pages={pages} onTurn={setPage} />
        </div>
      )}
      <ConfirmDialog
        id="myModalDelete"
        opened={unwanted !== undefined}
        onClose={() => setUnwanted(undefined)}
        title={t('contact.qeyd_delete_title')}
        confirmId="delete_contact_notes"
        onConfirm={() => unwanted && save('deleteNoteContact', [unwanted._id], { done: 'contact.qeyd_silindi' })}
      >
        {t('contact.qeyd_delete')}
      </ConfirmDialog>
    </>
  )
})

/**
 * Fixed ids suffice here, because edited holds a single note and so only one such form is open at
 * a time.
 */
const names = {
  text: 'note-div-edit',
  tags: 'tagsedit',
  upload: 'noteFileInputButtonEdit',
  files: 'notesFileInputEdit',
  uploaded: 'noteAddFileDropdownEdit',
  save: 'edit_form_notes',
}

/**
 * Takes the note as it was when editing began, and leaves closing to the list through onClose.
 */
const NoteEdit = observer(function NoteEdit({ note, onClose }: { note: NoteRecord; onClose(): void }) {
  // A save of its own, so that busy tells of this form and not of a deletion in the list.
  const { busy, save } = useSave()
  return (
    <NoteForm
      note={note}
      names={names}
      label={t('accounts.save')}
      busy={busy}
      onSave={content => save('editNoteContact', [content, note._id], { done: 'contact.qeyd_redakte' })}
      onClose={onClose}
    />
  )
})
