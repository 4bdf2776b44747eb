import type { CardTab, OpenCard } from 'client/record/card/openCard'
import { NoteAdd, type NoteOwner } from './NoteAdd'
import { NoteList } from './NoteList'
import styles from './NotesTab.module.css'

/** The notes of a record, with the form for the next one on top. */
const NotesTab = (owner: NoteOwner) => (
  <>
    <div className={styles.form}>
      <NoteAdd key={owner.id} {...owner} />
    </div>
    <div className={styles.list}>
      <NoteList key={owner.id} {...owner} />
    </div>
  </>
)

export const notesTab = ({ facts, record, noteCount }: OpenCard): CardTab => ({
  pane: 'tab-8',
  text: 'contact.serhler',
  count: noteCount,
  draw: () => <NotesTab kind={facts.kind} id={record._id} />,
})
