import { ActionIcon, Progress } from '@mantine/core'
import { IconAlertCircle, IconFile, IconPaperclip, IconPhoto, IconX } from '@tabler/icons-react'
import { sizeText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { uploadRules } from 'model/files/files'
import { type ClipboardEvent, type DragEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { ChosenFiles } from './ChosenFiles'
import { Ellipsis } from './Ellipsis'
import styles from './FileInput.module.css'
import { SaveButton } from './SaveButton'
import type { UploadRow, Uploads } from './useUploads'

interface FileInputProps {
  uploads: Uploads
  label?: ReactNode
  /** "subtle" beside other things; "default" where a file is what it is all about. */
  variant?: 'subtle' | 'default'
  /** The id of the field itself. */
  id?: string
  /** What the device offers to choose from: ".csv". */
  accept?: string
  buttonId?: string
  buttonClass?: string
  listId?: string
  disabled?: boolean
  /** What the remove button of a file is known by. */
  removeMark?(file: UploadRow): { id?: string; className?: string }
  /** Stands above the button; files can be dropped and pasted there too, say into the text of a note. */
  children?: ReactNode
  /** Goes on in the line of the button. */
  beside?: ReactNode
}

/** Takes files by button, by dropping and by pasting, and shows how far each one is. */
export const FileInput = observer(function FileInput({
  uploads,
  label = t('task.yukle'),
  variant = 'subtle',
  id,
  accept,
  buttonId,
  buttonClass = '',
  listId,
  disabled = false,
  removeMark,
  children,
  beside,
}: FileInputProps) {
  const field = useRef<HTMLInputElement>(null)
  const [isOver, setOver] = useState(false)
  useEffect(refuseStrayFiles, [])
  const { collection, single = false } = uploads.options
  const onlyPictures = typeof collection === 'string' && 'pictures' in uploadRules[collection]

  function add(files: FileList, event: DragEvent | ClipboardEvent) {
    event.preventDefault()
    if (!disabled) uploads.add([...files])
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: dropping and pasting are shortcuts for the button inside
    <div
      className={styles.place}
      data-over={isOver || undefined}
      onDragOver={event => {
        if (disabled || !event.dataTransfer.types.includes('Files')) return
        event.preventDefault()
        setOver(true)
      }}
      onDragLeave={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget as Node | null)) setOver(false)
      }}
      onDrop={event => {
        setOver(false)
        if (event.dataTransfer.files.length > 0) add(event.dataTransfer.files, event)
      }}
      onPaste={event => {
        // Text copied from an office program comes with a picture of itself.
        const { files, types } = event.clipboardData
        if (files.length > 0 && !types.includes('text/plain')) add(files, event)
      }}
    >
      {children}
      <ChosenFiles
        ref={field}
        id={id}
        multiple={!single}
        accept={onlyPictures ? 'image/png,image/jpeg' : accept}
        disabled={disabled || uploads.busy}
        onChoose={files => uploads.add(files)}
      />
      <div className={styles.line}>
        <SaveButton
          id={buttonId}
          variant={variant}
          color="gray"
          className={`${buttonClass} ${styles.button}`}
          busy={uploads.busy}
          disabled={disabled}
          leftSection={<IconPaperclip />}
          onClick={() => field.current?.click()}
        >
          {label}
        </SaveButton>
        {beside}
      </div>
      {uploads.rows.length > 0 && (
        <ul id={listId} className={styles.files}>
          {uploads.rows.map(row => (
            <FileRow key={row._id} row={row} mark={removeMark?.(row)} onRemove={() => uploads.remove(row)} />
          ))}
        </ul>
      )}
    </div>
  )
})

/** One that misses the place would open in the window, instead of the page and all that was typed there. */
function refuseStrayFiles() {
  const refuse = (event: globalThis.DragEvent) => {
    if (event.defaultPrevented || !event.dataTransfer?.types.includes('Files')) return
    event.preventDefault()
    event.dataTransfer.dropEffect = 'none'
  }
  window.addEventListener('dragover', refuse)
  return () => window.removeEventListener('dragover', refuse)
}

interface FileRowProps {
  row: UploadRow
  mark?: { id?: string; className?: string }
  onRemove(): void
}

const FileRow = observer(function FileRow({ row, mark, onRemove }: FileRowProps) {
  const { name, size, state, part, reason, collection } = row
  const Icon = state === 'refused' ? IconAlertCircle : 'pictures' in uploadRules[collection] ? IconPhoto : IconFile
  return (
    <li className={styles.file} data-state={state}>
      <Icon aria-hidden />
      <div className={styles.about}>
        <Ellipsis>{name}</Ellipsis>
        {state === 'sending' && <Progress className={styles.progress} size={4} value={part * 100} aria-label={name} />}
        {state === 'refused' && <span role="alert">{reason}</span>}
      </div>
      <span className={styles.size}>{sizeText(size, 1)}</span>
      <ActionIcon {...mark} aria-label={`${t('delete')}: ${name}`} onClick={onRemove}>
        <IconX />
      </ActionIcon>
    </li>
  )
})
