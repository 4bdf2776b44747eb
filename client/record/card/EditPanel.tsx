import { ActionIcon, Button } from '@mantine/core'
import { IconPencil } from '@tabler/icons-react'
import { maySend } from 'client/platform/alerts'
import { t } from 'client/platform/texts'
import { leavesByEscape } from 'client/ui/escape'
import { Panel } from 'client/ui/Panel'
import { SaveButton } from 'client/ui/SaveButton'
import { SteadyFields } from 'client/ui/SteadyFields'
import { finishTyping, keepFocus } from 'client/ui/typing'
import { useHeld } from 'client/ui/useHeld'
import { useEver } from 'client/ui/useLast'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import styles from './EditPanel.module.css'
import { type IsTyped, useOpenEditor } from './openEditors'

/**
 * What pencil and cancel are known by to outside scripts: mostly the name of the panel, which families write each in
 * its way.
 */
type PanelName = string | { edit: string; cancel: string }

const idsOf = (name: PanelName) =>
  typeof name === 'string'
    ? { edit: `${name}_edit`, cancel: name.startsWith('profile_') ? `cancel_edit_${name}` : `cancel_${name}_edit` }
    : name

interface EditPanelProps {
  name: PanelName
  title: string
  canEdit: boolean | undefined
  /** There is nothing to show any more. A form that is open stays: nobody loses what he has typed. */
  isGone?: boolean
  /** Takes the place of what the panel shows, until it is saved or given up. */
  form(close: () => void): ReactNode
  children: ReactNode
}

export const EditPanel = observer(function EditPanel({
  name,
  title,
  canEdit,
  isGone = false,
  form,
  children,
}: EditPanelProps) {
  const [isEdited, setEdited] = useState(false)
  const wasEdited = useEver(isEdited)
  if (isGone && !isEdited) return null
  const pencil = canEdit && (
    <ActionIcon
      id={idsOf(name).edit}
      aria-label={`${t('edit')}: ${title}`}
      autoFocus={wasEdited}
      onClick={() => setEdited(true)}
    >
      <IconPencil />
    </ActionIcon>
  )
  return (
    <Panel title={title} isEdited={isEdited} actions={!isEdited && pencil}>
      {isEdited ? form(() => setEdited(false)) : children}
    </Panel>
  )
})

interface EditFormProps {
  name: PanelName
  busy: boolean
  /** Read the values after `finish`, which makes values of what still stands typed. `false`: a field is wrong. */
  onSave(finish: () => Promise<boolean>): Promise<unknown>
  onCancel(): void
  /** Whether something would be lost with the form. */
  isTyped: IsTyped
  /** The class of the form, and what the save button is known by. */
  className?: string
  button?: { id?: string; className?: string }
  /** Labels stand beside their fields, where the values stood. */
  isInLines?: boolean
  /** Enter does not save it: customers pay by what it says. */
  needsButton?: boolean
  children: ReactNode
}

export const EditForm = observer(function EditForm(props: EditFormProps) {
  const {
    name,
    busy,
    onSave,
    onCancel,
    isTyped,
    className = '',
    button,
    isInLines = false,
    needsButton,
    children,
  } = props
  const form = useRef<HTMLFormElement>(null)
  const { isHeld, hold, release } = useHeld()
  useOpenEditor(isTyped)
  useEffect(() => {
    const first = (wanted: string) => form.current?.querySelector<HTMLElement>(wanted)
    const field = first('[data-autofocus]') ?? first('input, select, textarea')
    field?.focus()
  }, [])

  async function finish() {
    const isRight = maySend(await finishTyping(form.current!), t('accounts.zapolniteli_polya_korrektno'))
    if (isRight) hold()
    return isRight
  }
  async function submit() {
    await onSave(finish)
    release()
    form.current?.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()
  }
  return (
    <form
      ref={form}
      className={className}
      noValidate
      onKeyDown={leavesByEscape(() => busy || isTyped(), onCancel)}
      onSubmit={event => {
        event.preventDefault()
        if (!needsButton) void submit()
      }}
    >
      <div inert={isHeld} className={`${styles.fields} ${isInLines ? styles.inLines : ''}`}>
        <SteadyFields>{children}</SteadyFields>
      </div>
      <div className={styles.foot}>
        <SaveButton
          type={needsButton ? 'button' : 'submit'}
          busy={busy}
          onMouseDown={keepFocus}
          onClick={needsButton ? submit : undefined}
          {...button}
        >
          {t('accounts.save')}
        </SaveButton>
        <Button
          variant="subtle"
          color="gray"
          id={idsOf(name).cancel}
          disabled={busy}
          onMouseDown={keepFocus}
          onClick={onCancel}
        >
          {t('cancel')}
        </Button>
      </div>
    </form>
  )
})
