import { observer } from 'mobx-react-lite'
import { type ReactNode, useRef } from 'react'
import { ChosenFiles } from './ChosenFiles'
import styles from './FileButton.module.css'
import { SaveButton } from './SaveButton'
import type { Uploads } from './useUploads'

interface FileButtonProps {
  uploads: Uploads
  /** The field itself, and the button that opens it. */
  id?: string
  buttonId?: string
  /** Takes a new picture in place of one that the device has. */
  fromCamera?: boolean
  variant?: 'default' | 'subtle'
  /** As large as the picture that is to come. */
  isBox?: boolean
  icon?: ReactNode
  children: ReactNode
}

/** Sends pictures as soon as they are chosen; they are shown elsewhere. */
export const FileButton = observer(function FileButton({
  uploads,
  id,
  buttonId,
  fromCamera = false,
  variant = 'default',
  isBox = false,
  icon,
  children,
}: FileButtonProps) {
  const field = useRef<HTMLInputElement>(null)
  return (
    <>
      <ChosenFiles
        ref={field}
        id={id}
        multiple={!uploads.options.single && !fromCamera}
        accept={fromCamera ? 'image/*' : 'image/png,image/jpeg'}
        capture={fromCamera ? 'environment' : undefined}
        disabled={uploads.busy}
        onChoose={files => uploads.add(files)}
      />
      <SaveButton
        id={buttonId}
        variant={variant}
        color="gray"
        className={isBox ? styles.box : undefined}
        busy={uploads.busy}
        leftSection={icon}
        onClick={() => field.current?.click()}
      >
        {children}
      </SaveButton>
    </>
  )
})
