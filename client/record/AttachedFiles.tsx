/*
 * Draws what hangs on a note or a task: tags and files together in one list, and the pictures in a
 * gallery below it. `place` says where the files and the pictures of such a record are found, and
 * `filesIn` picks them out with it.
 */
import { IconPaperclip } from '@tabler/icons-react'
import { Tags } from 'client/platform/collections'
import { downloadLink } from 'client/platform/uploads'
import { Ellipsis } from 'client/ui/Ellipsis'
import { PictureGallery } from 'client/ui/PictureGallery'
import { Tag } from 'client/ui/TagList'
import { observer } from 'mobx-react-lite'
import styles from './AttachedFiles.module.css'
import { type Attached, type AttachedPlace, filesIn } from './attachments'

interface AttachedFilesProps {
  place: AttachedPlace
  record: Attached & { tagIds: string[] }
}

/** The tags, files and pictures of a note or a task. */
export const AttachedFiles = observer(function AttachedFiles({ place, record }: AttachedFilesProps) {
  // An id whose tag is not in the collection gives an empty array and so falls out: of two ids
  // with one tag known, one is drawn.
  const tags = record.tagIds.flatMap(id => Tags.get(id) ?? [])
  const files = filesIn(place.files, record.files)
  // Without tags and files there is no list at all, so that no empty one takes up room. The
  // gallery is drawn in either case.
  return (
    <>
      {tags.length + files.length > 0 && (
        <ul className={styles.line}>
          {tags.map(({ _id, name }) => (
            <Tag key={_id} name={name} />
          ))}
          {files.map(file => (
            <li key={file._id}>
              <a className={styles.file} {...downloadLink(file)}>
                <IconPaperclip size={14} aria-hidden />
                <Ellipsis>{file.name}</Ellipsis>
              </a>
            </li>
          ))}
        </ul>
      )}
      <PictureGallery pictures={filesIn(place.images, record.images)} />
    </>
  )
})
