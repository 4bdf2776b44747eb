/*
 * Subscribes to the files of one record and lists each as a download link with its name, size and
 * time.
 */
import { IconFile, IconPhoto } from '@tabler/icons-react'
import { useSubscription } from 'client/platform/connection'
import { sizeText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { downloadLink } from 'client/platform/uploads'
import { EmptyState } from 'client/ui/EmptyState'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import { displayTableDateTime } from 'model/platform/dates'
import type { OwnerKind } from 'model/record/recordKinds'
import styles from './FilesTab.module.css'

/** All that is attached to the notes and tasks of a record. */
export const FilesTab = observer(function FilesTab({ kind, id }: { kind: OwnerKind; id: string }) {
  const { docs, ready } = useSubscription('recordFiles', kind, id)
  // Must come before the test for emptiness: until the subscription is ready, an empty list does
  // not yet mean that there are no files.
  if (!ready) return <SkeletonRows count={4} />
  if (docs.length === 0) return <EmptyState text={t('fayl_yoxdur')} />
  return (
    <ul>
      {docs.map(file => {
        // Just these two exact types get the picture icon; any other, a GIF for instance, gets the
        // plain file icon.
        const Icon = file.type === 'image/jpeg' || file.type === 'image/png' ? IconPhoto : IconFile
        return (
          <li key={file._id}>
            <a className={styles.file} {...downloadLink(file)}>
              <Icon size={18} aria-hidden className={styles.icon} />
              <span className={styles.name}>{file.name}</span>
              <span className={styles.about}>
                {sizeText(file.size)} · {displayTableDateTime(file.createdAt)}
              </span>
            </a>
          </li>
        )
      })}
    </ul>
  )
})
