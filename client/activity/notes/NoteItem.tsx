/*
 * Draws one note with its author, time, text and files, or its form in place of the text and
 * files. It keeps no state of its own: whoever draws it passes the form in and hears of clicks
 * through onEdit and onDelete.
 */
import { login } from 'client/platform/login'
import { currentRights } from 'client/platform/rights'
import { AttachedFiles } from 'client/record/AttachedFiles'
import { ofNotes } from 'client/record/attachments'
import { EntryTools } from 'client/record/list/EditableList'
import { PersonAvatar, PersonLink } from 'client/record/people'
import { TimeAgo } from 'client/ui/TimeAgo'
import { observer } from 'mobx-react-lite'
import { mayChangeNote, type NoteRecord } from 'model/activity/notes'
import type { ReactNode } from 'react'
import { FoldedText } from './FoldedText'
import styles from './NoteItem.module.css'

interface NoteItemProps {
  note: NoteRecord
  /** Takes the place of the text while it is edited. */
  form: ReactNode
  /** Its form has just closed. */
  wasEdited: boolean
  onEdit(): void
  onDelete(): void
}

/**
 * The tools show only without a form and for somebody who may change the note; nobody logged in
 * counts as an empty user id. They are named after the first 60 characters of the trimmed text.
 * `wasEdited` gives the edit button the focus once the form has closed, so that keyboard users
 * keep their place.
 */
export const NoteItem = observer(function NoteItem({ note, form, wasEdited, onEdit, onDelete }: NoteItemProps) {
  const { _id, user_id, user_name, createdAt } = note
  return (
    <article className={styles.note}>
      <PersonAvatar id={user_id} name={user_name} size="medium" />
      <p className={styles.head}>
        <PersonLink id={user_id} name={user_name} className={styles.author} />
        <TimeAgo date={createdAt} />
      </p>
      {!form && mayChangeNote(currentRights(), login.userId ?? '', note) && (
        <EntryTools
          name={note.text.trim().slice(0, 60)}
          edit={{ id: _id, className: 'editNoteButton', autoFocus: wasEdited, onClick: onEdit }}
          remove={{ className: 'deleteIdSet', onClick: onDelete }}
        />
      )}
      {form ? (
        <div className={styles.form}>{form}</div>
      ) : (
        <div className={styles.content}>
          <FoldedText text={note.text} />
          <AttachedFiles place={ofNotes} record={note} />
        </div>
      )}
    </article>
  )
})
