import { showAlert } from 'client/platform/alerts'
import { call } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { useUploads } from 'client/ui/useUploads'

/** The new photo of a person, which is sent as soon as it is chosen. */
export const usePhoto = () =>
  useUploads({
    collection: 'profile_images',
    single: true,
    onRefused: reason => showAlert('danger', t('errorDuringUpload') + reason),
    forget(files) {
      for (const { _id } of files) void call('removeTemporaryProfileImg', _id).catch(() => {})
    },
  })
