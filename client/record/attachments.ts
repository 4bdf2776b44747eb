import { showAlert } from 'client/platform/alerts'
import { collectionNamed } from 'client/platform/collections'
import { call } from 'client/platform/connection'
import { login } from 'client/platform/login'
import { t } from 'client/platform/texts'
import type { StoredFile } from 'client/platform/uploads'
import { useUploads } from 'client/ui/useUploads'
import type { UploadCollection } from 'model/files/files'

/** Where one kind of record keeps what is attached to it, and whom it tells of files on their way. */
export interface AttachedPlace {
  images: UploadCollection
  files: UploadCollection
  hold: 'setTempNotesFiles' | 'setTempTaskFiles'
  forgetImage: 'removeThisImageNote' | 'removeThisImageTask'
  forgetFile: 'removeThisFile' | 'removeThisFileTask'
}

export const ofNotes: AttachedPlace = {
  images: 'notes_images',
  files: 'notes_file',
  hold: 'setTempNotesFiles',
  forgetImage: 'removeThisImageNote',
  forgetFile: 'removeThisFile',
}
export const ofTasks: AttachedPlace = {
  images: 'task_images',
  files: 'task_file',
  hold: 'setTempTaskFiles',
  forgetImage: 'removeThisImageTask',
  forgetFile: 'removeThisFileTask',
}

export interface Attached {
  images: string[]
  files: string[]
}

/** The files of a note or task that is being written. The back-end holds them together until it is saved or given up. */
export function useAttachments(place: AttachedPlace, record: Attached | undefined, draft?: string) {
  const uploads = useUploads(
    {
      collection: ({ type }) => (type === 'image/png' || type === 'image/jpeg' ? place.images : place.files),
      onStored({ _id }) {
        if (!uploads.busy) showAlert('success', t('profile.yukleme_yerine_yetirildi'))
        tell(call(place.hold, _id, login.userId ?? '', uploads.id))
      },
      onRefused: reason => showAlert('warning', reason || t('profile.yuklemede_sef_bas_verdi')),
      forget(files) {
        if (uploads.rows.length === 0) return tell(call('removeTemporaryNotesData', uploads.id))
        for (const { _id, collection } of files)
          tell(call(collection === place.images ? place.forgetImage : place.forgetFile, _id))
      },
    },
    record && attachedTo(place, record),
    draft,
  )
  return uploads
}

/** What the back-end does not hear of, it tidies up by itself after some days. */
const tell = (message: Promise<void>) => void message.catch(() => undefined)

const attachedTo = (place: AttachedPlace, { images, files }: Attached) => [
  ...filesIn(place.images, images),
  ...filesIn(place.files, files),
]

export const filesIn = (collection: UploadCollection, ids: string[]) =>
  ids.flatMap(id => (collectionNamed(collection).get(id) as StoredFile | undefined) ?? [])
