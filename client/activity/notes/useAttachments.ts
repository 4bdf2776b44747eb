import { showAlert } from 'client/platform/alerts'
import { notesFile, notesImages } from 'client/platform/collections'
import { call } from 'client/platform/connection'
import { login } from 'client/platform/login'
import { t } from 'client/platform/texts'
import { useUploads } from 'client/ui/useUploads'
import type { NoteRecord } from 'model/activity/notes'

/** The files of a note that is being written. The back-end holds them together until the note is saved or given up. */
export function useAttachments(note: NoteRecord | undefined, draft: string | undefined) {
  const uploads = useUploads(
    {
      collection: ({ type }) => (type === 'image/png' || type === 'image/jpeg' ? 'notes_images' : 'notes_file'),
      onStored({ _id }) {
        if (!uploads.busy) showAlert('success', t('profile.yukleme_yerine_yetirildi'))
        tell(call('setTempNotesFiles', _id, login.userId ?? '', uploads.id))
      },
      onRefused: reason => showAlert('warning', reason || t('profile.yuklemede_sef_bas_verdi')),
      forget(files) {
        if (uploads.rows.length === 0) return tell(call('removeTemporaryNotesData', uploads.id))
        for (const { _id, collection } of files)
          tell(call(collection === 'notes_images' ? 'removeThisImageNote' : 'removeThisFile', _id))
      },
    },
    attachedTo(note),
    draft,
  )
  return uploads
}

/** What the back-end does not hear of, it tidies up by itself after some days. */
const tell = (message: Promise<void>) => void message.catch(() => undefined)

export const attachedTo = ({ images, files }: Pick<NoteRecord, 'images' | 'files'> = { images: [], files: [] }) => [
  ...images.flatMap(id => notesImages.get(id) ?? []),
  ...files.flatMap(id => notesFile.get(id) ?? []),
]
