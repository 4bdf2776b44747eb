/*
 * Puts an empty NoteForm on a record's card and stores what it hands over as a new note of that
 * record. The kind of owner decides which field of the note carries the record's id, and in which
 * collection `stored` looks for the note afterwards.
 */
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { type OwnerKind, recordKinds } from 'model/record/recordKinds'
import styles from './NoteAdd.module.css'
import { NoteForm } from './NoteForm'
import { noteOnScreen } from './noteSources'

export interface NoteOwner {
  kind: OwnerKind
  id: string
}

/**
 * Differs in each value from the set in NoteList, so ids stay unique when a note is edited beside
 * this form.
 */
const names = {
  text: 'note-div',
  tags: 'tags_note',
  upload: 'noteFileInputButton',
  files: 'notesFileInput',
  uploaded: 'noteAddFileDropdown',
  save: 'add_comment',
}

/** Writes a note on the card of a record. */
export const NoteAdd = observer(function NoteAdd({ kind, id }: NoteOwner) {
  const { busy, save } = useSave()
  return (
    <div className={styles.add} data-fills-panel>
      <NoteForm
        next={{ record: id, stored: noteId => noteOnScreen(kind, noteId) }}
        names={names}
        label={t('contact.contactAdd')}
        busy={busy}
        onSave={content =>
          save('addNoteContact', [{ ...content, [recordKinds[kind].ownerField]: id }], { done: 'contact.qeyd_elave' })
        }
      />
    </div>
  )
})
