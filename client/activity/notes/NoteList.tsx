/*
 * Lists a record's notes and lets them be edited and deleted in place. noteSources tells by the
 * kind of owner what to subscribe to and what to count, and useGrowingList raises the limit.
 * EditableList draws a NoteItem for each note and passes `before` for one that is being edited,
 * which puts a NoteEdit inside it.
 */
import { showAlert } from 'client/platform/alerts'
import { call, useSubscription } from 'client/platform/connection'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { seenLists } from 'client/record/card/seenLists'
import { EditableList } from 'client/record/list/EditableList'
import { useGrowingList } from 'client/record/list/useGrowingList'
import { observer } from 'mobx-react-lite'
import type { NoteRecord } from 'model/activity/notes'
import { profilePagination } from 'model/platform/codes'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import type { NoteOwner } from './NoteAdd'
import { NoteForm } from './NoteForm'
import { NoteItem } from './NoteItem'
import { noteSources, useNewestNotes } from './noteSources'

/** The notes of a record, the newest first. Each page shows so many more. */
export const NoteList = observer(function NoteList({ kind, id }: NoteOwner) {
  const { save } = useSave()
  useSubscription('tags')
  const { feed, pager } = useGrowingList({
    step: profilePagination.noteLimit,
    // The same hook serves the card, which can ask for the first notes before this tab is drawn.
    useNewest: limit => useNewestNotes(kind, id, limit),
    count: () => call(noteSources[kind].count, id),
  })
  return (
    <EditableList
      feed={feed as { ready: boolean; docs: NoteRecord[] }}
      pager={pager}
      pagerClass="table-pagination_profile_note"
      empty={t('qeyd_yoxdur')}
      draw={(note, { before, onClose, ...open }) => (
        <NoteItem note={note} form={before && <NoteEdit note={before} onClose={onClose} />} {...open} />
      )}
      removal={{
        id: 'myModalDelete',
        title: t('contact.qeyd_delete_title'),
        confirmClass: 'delete_contact_notes',
        children: t('contact.qeyd_delete'),
        onConfirm: id => save('deleteNoteContact', [id], { done: 'contact.qeyd_silindi' }),
      }}
    />
  )
})

/**
 * Has the same keys as the set in NoteAdd with other values, so that both forms can be on the page
 * at once.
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
 * Sends the text only if it differs from the note that was opened: spreading `false` adds no
 * field. The lists go along in any case, with what seenLists makes of them and the opened note.
 */
const NoteEdit = observer(function NoteEdit({ note, onClose }: { note: NoteRecord; onClose(): void }) {
  const { busy, save } = useSave()
  return (
    <NoteForm
      note={note}
      names={names}
      label={t('accounts.save')}
      busy={busy}
      onSave={({ _id, text, ...lists }) =>
        save('editNoteContact', [{ ...lists, ...(text !== note.text && { text }) }, _id, seenLists(note, lists)], {
          done: 'contact.qeyd_redakte',
          // Gives a note that no longer exists its own alert and returns true for that error
          // alone; for others it shows nothing and returns false.
          refused({ error }) {
            const isGone = error === TolvanErrorReasons.noObjectFound
            if (isGone) showAlert('danger', t('task.noteIsGone'))
            return isGone
          },
        })
      }
      onClose={onClose}
    />
  )
})
