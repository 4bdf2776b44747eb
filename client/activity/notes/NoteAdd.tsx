import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { newId } from 'model/platform/ids'
import { type OwnerKind, recordKinds } from 'model/record/recordKinds'
import { useState } from 'react'
import styles from './NoteAdd.module.css'
import { NoteForm } from './NoteForm'

export interface NoteOwner {
  kind: OwnerKind
  id: string
}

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
  // Kept until the note is stored: one that is sent twice is stored once.
  const [noteId, setNoteId] = useState(newId)
  const { busy, save } = useSave()
  return (
    <div className={styles.add} data-fills-panel>
      <NoteForm
        record={id}
        names={names}
        label={t('contact.contactAdd')}
        busy={busy}
        onSave={content =>
          save('addNoteContact', [{ ...content, _id: noteId, [recordKinds[kind].ownerField]: id }], {
            done: 'contact.qeyd_elave',
            after: () => setNoteId(newId()),
          })
        }
      />
    </div>
  )
})
