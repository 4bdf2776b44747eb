import { ActionIcon } from '@mantine/core'
import { IconPaperclip, IconPencil, IconTrash } from '@tabler/icons-react'
import { notesFile, notesImages, Tags } from 'client/platform/collections'
import { login } from 'client/platform/login'
import { currentRights } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { downloadLink } from 'client/platform/uploads'
import { PersonAvatar, PersonLink } from 'client/record/people'
import { Ellipsis } from 'client/ui/Ellipsis'
import { PictureGallery } from 'client/ui/PictureGallery'
import { Tag } from 'client/ui/TagList'
import { TimeAgo } from 'client/ui/TimeAgo'
import { observer } from 'mobx-react-lite'
import { mayChangeNote, type NoteRecord } from 'model/activity/notes'
import { type ReactNode, useRef } from 'react'
import { FoldedText } from './FoldedText'
import styles from './NoteItem.module.css'

interface NoteItemProps {
  note: NoteRecord
  /** Takes the place of the text while it is edited. */
  form: ReactNode
  onEdit(): void
  onDelete(): void
}

export const NoteItem = observer(function NoteItem({ note, form, onEdit, onDelete }: NoteItemProps) {
  const { _id, user_id, createdAt } = note
  const wasEdited = useRef(false)
  wasEdited.current ||= !!form
  return (
    <article className={styles.note}>
      <PersonAvatar id={user_id} size="medium" />
      <p className={styles.head}>
        <PersonLink id={user_id} className={styles.author} />
        <TimeAgo date={createdAt} />
      </p>
      {!form && mayChangeNote(currentRights(), login.userId ?? '', note) && (
        <div className={styles.tools}>
          <ActionIcon
            id={_id}
            className="editNoteButton"
            aria-label={t('users.edit')}
            title={t('users.edit')}
            autoFocus={wasEdited.current}
            onClick={onEdit}
          >
            <IconPencil size={16} stroke={1.75} />
          </ActionIcon>
          <ActionIcon
            className="deleteIdSet"
            aria-label={t('users.delete')}
            title={t('users.delete')}
            onClick={onDelete}
          >
            <IconTrash size={16} stroke={1.75} />
          </ActionIcon>
        </div>
      )}
      {form ? <div className={styles.form}>{form}</div> : <Content note={note} />}
    </article>
  )
})

const Content = observer(function Content({ note }: { note: NoteRecord }) {
  const tags = note.tagIds.flatMap(id => Tags.get(id) ?? [])
  const pictures = note.images.flatMap(id => notesImages.get(id) ?? [])
  const files = note.files.flatMap(id => notesFile.get(id) ?? [])
  return (
    <div className={styles.content}>
      <FoldedText text={note.text} />
      {tags.length + files.length > 0 && (
        <ul className={styles.line}>
          {tags.map(({ _id, name }) => (
            <Tag key={_id} name={name} />
          ))}
          {files.map(file => (
            <li key={file._id}>
              <a className={styles.file} {...downloadLink(file)}>
                <IconPaperclip size={14} stroke={1.75} aria-hidden />
                <Ellipsis>{file.name}</Ellipsis>
              </a>
            </li>
          ))}
        </ul>
      )}
      <PictureGallery pictures={pictures} />
    </div>
  )
})
