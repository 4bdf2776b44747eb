/*
 * Shows the profile picture and the gallery of a product and lets an editor add to them or remove
 * from them. Two sources meet here: pictures the product has stored, known by their ids, and fresh
 * uploads that the form still holds. Removing a stored picture calls a save method on the spot,
 * while removing a fresh gallery upload goes through the form's own gallery. The gallery offers
 * its upload buttons only while there is room and the user may edit.
 */
import { IconCamera, IconUpload } from '@tabler/icons-react'
import { isAndroidPhoneApp } from 'client/platform/device'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { FileButton } from 'client/ui/FileButton'
import { Panel } from 'client/ui/Panel'
import { PictureField } from 'client/ui/PictureField'
import { PictureGallery } from 'client/ui/PictureGallery'
import { useMeant } from 'client/ui/useMeant'
import { observer } from 'mobx-react-lite'
import { maxGalleryImageLimit } from 'model/products/products'
import styles from './ProductForm.module.css'
import type { OpenProductForm } from './useProductForm'

export const PicturesPanel = observer(function PicturesPanel({
  form,
  canEdit,
}: {
  form: OpenProductForm
  canEdit: boolean
}) {
  const { product, picture, gallery, pictureCount, values } = form
  const { save } = useSave()
  // Gives a stored id the shape that the picture components take. The name comes from the form's
  // values, so it is the same for all pictures of the product.
  const shown = (_id: string) => ({ _id, collection: 'product_images', name: values.name }) as const
  // A product that is still being added has no record yet: the id is then empty, nothing is
  // stored, and the gallery consists of uploads alone.
  const { _id: id = '', images, gallery: stored = [] } = product ?? {}
  // Each cross stands where that of a picture before it was that somebody has deleted.
  const isMeant = useMeant(stored.join())
  // Reaching the limit exactly already means no room, and both the file and the camera button go
  // away.
  const hasRoom = pictureCount < maxGalleryImageLimit
  return (
    <Panel>
      <div className={styles.pictures}>
        <section>
          <h2>{t('product.mehsulun_seklin')}</h2>
          <PictureField
            uploads={picture}
            stored={images ? shown(images) : undefined}
            onRemove={() => save('product.remove.profileImage', [images!, id], { done: 'deleted' })}
            canEdit={canEdit}
            ids={{
              field: 'imageInput',
              camera: 'capturePhoto',
              delete: 'delete_product_profile_photo',
              deleteStored: 'delete_product_profile_photo_saved',
            }}
          />
        </section>
        <section>
          <h2>
            {t('product.gallery')}{' '}
            <span>{t('product.galleryCount', { count: pictureCount, most: maxGalleryImageLimit })}</span>
          </h2>
          <PictureGallery
            pictures={[...stored.map(shown), ...gallery.files]}
            // Several of them cannot share an id.
            removeId={({ _id }) =>
              _id === stored[0]
                ? 'deleteProductImage'
                : _id === gallery.files[0]?._id
                  ? 'deleteProductTempImage'
                  : undefined
            }
            onRemove={
              canEdit
                ? each => {
                    // The gallery hands back stored pictures and uploads alike, so the id decides
                    // which of the two was crossed out.
                    const uploaded = gallery.files.find(({ _id }) => _id === each._id)
                    if (uploaded) gallery.remove(uploaded)
                    else if (isMeant()) void save('product.remove.galleryImage', [each._id, id], { done: 'deleted' })
                  }
                : undefined
            }
          >
            {canEdit && hasRoom && (
              <FileButton uploads={gallery} id="galleryInput" isBox icon={<IconUpload />}>
                {t('profile.uplade')}
              </FileButton>
            )}
            {canEdit && hasRoom && isAndroidPhoneApp() && (
              <FileButton uploads={gallery} buttonId="captureGallery" fromCamera isBox icon={<IconCamera />}>
                {t('profile.capture')}
              </FileButton>
            )}
          </PictureGallery>
        </section>
      </div>
    </Panel>
  )
})
