import { observer } from 'mobx-react-lite'
import { type ReactNode, useRef } from 'react'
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
      <input
        ref={field}
        id={id}
        type="file"
        hidden
        // Else a dialog would want to begin with it.
        tabIndex={-1}
        multiple={!uploads.options.single && !fromCamera}
        accept={fromCamera ? 'image/*' : 'image/png,image/jpeg'}
        capture={fromCamera ? 'environment' : undefined}
        disabled={uploads.busy}
        onChange={({ currentTarget }) => {
          uploads.add([...(currentTarget.files ?? [])])
          // Else the same file could not be chosen again.
          currentTarget.value = ''
        }}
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
