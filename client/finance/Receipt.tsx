/*
 * Shows the photo of a receipt or a placeholder, with ways to choose and delete it. The state
 * comes from the `photos` object: `busy` brings the loader and disables the picture area, a
 * refused row brings the error, and the first file is the picture. The picture area and the button
 * below it open the same file field.
 */
import { Input, Loader } from '@mantine/core'
import { IconCamera } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { fileLink } from 'client/platform/uploads'
import { ChosenFiles } from 'client/ui/ChosenFiles'
import { QuietDelete } from 'client/ui/DeleteButton'
import { SaveButton } from 'client/ui/SaveButton'
import type { Uploads } from 'client/ui/useUploads'
import { observer } from 'mobx-react-lite'
import { useRef } from 'react'
import styles from './Receipt.module.css'

interface ReceiptProps {
  /** Takes one picture. */
  photos: Uploads
  /**
   * `holder` goes to the picture or to the placeholder, whichever is drawn, and to neither while
   * the loader is shown; `field` goes to the file input.
   */
  ids: { holder: string; field: string }
}

/** The photo of a receipt, large enough to read the amount off it while one types. */
export const Receipt = observer(function Receipt({ photos, ids }: ReceiptProps) {
  const field = useRef<HTMLInputElement>(null)
  // The first refusal is the one reported. If it has no reason, the general error text stands in
  // for it.
  const refused = photos.rows.find(({ state }) => state === 'refused')
  // Undefined while there is no file, which brings the placeholder and leaves out the delete
  // button. For a file, the preview is the background of the full picture, so it can be seen while
  // that one loads.
  const [photo] = photos.files
  // A click from code makes the browser open its file chooser.
  const choose = () => field.current?.click()
  return (
    <div className={styles.receipt} data-empty={!photo || undefined}>
      <ChosenFiles ref={field} id={ids.field} accept="image/png,image/jpeg" onChoose={files => photos.add(files)} />
      <button
        type="button"
        className={styles.place}
        data-refused={!!refused || undefined}
        aria-label={`${t('profile.uplade')}: ${t('receiptPhoto')}`}
        disabled={photos.busy}
        onClick={choose}
      >
        {photos.busy ? (
          <Loader size="24px" />
        ) : photo ? (
          <img
            id={ids.holder}
            src={fileLink(photo)}
            alt={photo.name}
            style={{ backgroundImage: `url("${fileLink(photo, 'preview')}")` }}
          />
        ) : (
          <span id={ids.holder} className={styles.none}>
            <IconCamera size="24px" stroke={1.5} aria-hidden />
            {t('profile.uplade')}
          </span>
        )}
      </button>
      {refused && <Input.Error role="alert">{refused.reason || t('error')}</Input.Error>}
      <div className={styles.buttons}>
        <SaveButton
          id="button_photo"
          variant="default"
          busy={photos.busy}
          leftSection={<IconCamera />}
          onClick={choose}
        >
          {t('profile.uplade')}
        </SaveButton>
        {photo && (
          <QuietDelete
            id="delete_product_profile_photo"
            // The page may have a button that deletes all of it.
            aria-label={`${t('delete')}: ${t('receiptPhoto')}`}
            onClick={() => photos.remove(photo)}
          >
            {t('delete')}
          </QuietDelete>
        )}
      </div>
    </div>
  )
})
