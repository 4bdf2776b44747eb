/*
 * Swaps a text for a form with one field and back. A single state, `typed`, is both the draft and
 * the switch: undefined shows the text, a string, even an empty one, shows the form. The pencil
 * fills it from `value`; Escape, the cross or a save that is not refused clears it, and what is
 * shown then is the caller's `value`, not the draft.
 */
import { ActionIcon, TextInput } from '@mantine/core'
import { IconCheck, IconPencil, IconX } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { type FormEvent, useRef, useState } from 'react'
import styles from './EditableText.module.css'

interface EditableTextProps {
  value: string
  /** `false` says that it was not saved: the field stays open. */
  onSave(value: string): Promise<boolean | undefined> | undefined
  busy?: boolean
  /** What the text is, for those who cannot see it. */
  label?: string
  className?: string
}

/** A text with a pencil. The field takes the place of the text: Enter saves, Escape takes it back. */
export const EditableText = observer(function EditableText({
  value,
  onSave,
  busy = false,
  label = t('edit'),
  className = '',
}: EditableTextProps) {
  const [typed, setTyped] = useState<string>()
  // False until the first opening, so that the pencil takes the focus when the form closes, but
  // not when the text is first drawn.
  const wasOpen = useRef(false)
  const close = () => setTyped(undefined)
  const open = () => {
    wasOpen.current = true
    setTyped(value)
  }

  async function submit(event: FormEvent) {
    event.preventDefault()
    const next = typed?.trim()
    if (!next || busy) return
    // An unchanged text closes without a call. Only `false` keeps the form open: `undefined`, also
    // from an `onSave` that returns no promise, closes it.
    if (next === value || (await onSave(next)) !== false) close()
  }

  if (typed === undefined) {
    return (
      <span className={`${styles.place} ${className}`}>
        <span className={styles.text}>{value}</span>
        <ActionIcon aria-label={label} autoFocus={wasOpen.current} onClick={open}>
          <IconPencil size={16} stroke={1.75} />
        </ActionIcon>
      </span>
    )
  }
  return (
    <form className={`${styles.place} ${className}`} onSubmit={submit}>
      <TextInput
        className={styles.field}
        aria-label={label}
        autoFocus
        value={typed}
        error={typed.trim() === ''}
        disabled={busy}
        onChange={event => setTyped(event.currentTarget.value)}
        onKeyDown={event => {
          if (event.key !== 'Escape') return
          // An element around the form that listens for Escape too does not get this one.
          event.stopPropagation()
          close()
        }}
      />
      <ActionIcon type="submit" aria-label={t('accounts.save')} loading={busy}>
        <IconCheck size={16} stroke={1.75} />
      </ActionIcon>
      <ActionIcon aria-label={t('cancel')} disabled={busy} onClick={close}>
        <IconX size={16} stroke={1.75} />
      </ActionIcon>
    </form>
  )
})
