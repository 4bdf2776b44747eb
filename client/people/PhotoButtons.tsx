/*
 * Offers the buttons that put a picture into the caller's Uploads and makes the form around them
 * wait for it. File and camera fill the same object, so the caller reads the result from it
 * whichever was used.
 */
import { IconCamera, IconUpload } from '@tabler/icons-react'
import { isAndroidPhoneApp } from 'client/platform/device'
import { type TextKey, t } from 'client/platform/texts'
import { FileButton } from 'client/ui/FileButton'
import { useTyping } from 'client/ui/typing'
import type { Uploads } from 'client/ui/useUploads'
import { when } from 'mobx'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useRef } from 'react'

interface PhotoButtonsProps {
  photo: Uploads
  texts: Record<'upload' | 'capture', TextKey>
  variant?: 'default' | 'subtle'
  className?: string
  children?: ReactNode
}

/** From a file or, in the phone app, from the camera. The form around them is not saved before the photo has arrived. */
export const PhotoButtons = observer(function PhotoButtons(props: PhotoButtonsProps) {
  const { photo, texts, variant, className, children } = props
  const element = useRef<HTMLDivElement>(null)
  // With no upload under way the answer is true at once, also when no photo was chosen. Otherwise
  // it waits until `busy` ends and looks at the files only then: an upload that failed and left 0
  // files gives false, so the form is not saved as though the photo were there.
  useTyping(element, async () => {
    if (!photo.busy) return true
    await when(() => !photo.busy)
    return photo.files.length > 0
  })
  return (
    <div ref={element} className={className}>
      <FileButton uploads={photo} id="imageInput" buttonId="button_photo" variant={variant} icon={<IconUpload />}>
        {t(texts.upload)}
      </FileButton>
      {isAndroidPhoneApp() && (
        <FileButton uploads={photo} buttonId="capturePhoto" fromCamera variant={variant} icon={<IconCamera />}>
          {t(texts.capture)}
        </FileButton>
      )}
      {children}
    </div>
  )
})
