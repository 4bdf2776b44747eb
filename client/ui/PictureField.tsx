import { IconCamera, IconTrash, IconUpload } from '@tabler/icons-react'
import { isAndroidPhoneApp } from 'client/platform/device'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { FileButton } from './FileButton'
import styles from './PictureField.module.css'
import { type Picture, PictureGallery } from './PictureGallery'
import { SaveButton } from './SaveButton'
import type { Uploads } from './useUploads'

interface PictureFieldProps {
  /** Takes one file. */
  uploads: Uploads
  /** What the record shows so far. */
  stored?: Picture
  /** Takes it off the record; what was uploaded here goes without. */
  onRemove?(): Promise<unknown>
  canEdit?: boolean
  /** Nothing of it may be cut off. */
  isWhole?: boolean
  /** Styles, tests and outside scripts know the elements by these. */
  ids?: Partial<Record<'field' | 'upload' | 'camera' | 'delete' | 'deleteStored', string>>
}

/** One picture of a record, from a file or from the camera. */
export const PictureField = observer(function PictureField({
  uploads,
  stored,
  onRemove,
  canEdit = true,
  isWhole,
  ids = {},
}: PictureFieldProps) {
  const [isRemoving, setRemoving] = useState(false)
  const [uploaded] = uploads.files
  const picture = uploaded ?? stored

  async function remove() {
    if (uploaded) return uploads.remove(uploaded)
    setRemoving(true)
    await onRemove?.()
    setRemoving(false)
  }
  return (
    <div className={styles.field}>
      {picture && <PictureGallery pictures={[picture]} isWhole={isWhole} />}
      {canEdit && (
        <div className={styles.actions} data-beside={!!picture || undefined}>
          <FileButton uploads={uploads} id={ids.field} buttonId={ids.upload} isBox={!picture} icon={<IconUpload />}>
            {t('profile.uplade')}
          </FileButton>
          {isAndroidPhoneApp() && (
            <FileButton uploads={uploads} buttonId={ids.camera} fromCamera isBox={!picture} icon={<IconCamera />}>
              {t('profile.capture')}
            </FileButton>
          )}
          {(uploaded || (stored && onRemove)) && (
            <SaveButton
              id={uploaded ? ids.delete : ids.deleteStored}
              variant="subtle"
              color="gray"
              busy={isRemoving}
              disabled={uploads.busy}
              leftSection={<IconTrash />}
              onClick={remove}
            >
              {t('delete')}
            </SaveButton>
          )}
        </div>
      )}
    </div>
  )
})
