import { NoteAdd, type NoteOwner } from './NoteAdd'
import { NoteList } from './NoteList'
import styles from './NotesTab.module.css'

/** The notes of a record, with the form for the next one on top. */
export const NotesTab = (owner: NoteOwner) => (
  <>
    <NoteAdd key={owner.id} {...owner} />
    <div className={styles.list}>
      <NoteList key={owner.id} {...owner} />
    </div>
  </>
)
