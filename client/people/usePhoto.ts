import { call } from 'client/platform/connection'
import { sayRefused, useUploads } from 'client/ui/useUploads'

/** The new photo of a person, which is sent as soon as it is chosen. */
export const usePhoto = () =>
  useUploads({
    collection: 'profile_images',
    single: true,
    onRefused: sayRefused,
    forget(files) {
      for (const { _id } of files) void call('removeTemporaryProfileImg', _id).catch(() => {})
    },
  })
