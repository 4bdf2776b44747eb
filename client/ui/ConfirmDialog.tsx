import { Button } from '@mantine/core'
import { type TextKey, t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useRef, useState } from 'react'
import styles from './ConfirmDialog.module.css'
import { Dialog } from './Dialog'
import { SaveButton } from './SaveButton'
import { useOpening } from './useOpening'

interface ConfirmDialogProps {
  opened: boolean
  onClose(): void
  title: ReactNode
  /** What it is done to. */
  name?: ReactNode
  /** What the confirmed deed is called: "Delete", unless said otherwise. */
  confirm?: ReactNode
  /** Nothing is lost by it. */
  isHarmless?: boolean
  /** The dialog stays, busy, until this is through; `false` says that it failed and keeps the dialog open. */
  onConfirm(): unknown
  id?: string
  confirmId?: string
  confirmClass?: string
  children?: ReactNode
}

/** Asks before something that cannot be taken back. */
export const ConfirmDialog = observer(function ConfirmDialog({
  opened,
  onClose,
  title,
  name,
  confirm = t('settings.delete'),
  isHarmless = false,
  onConfirm,
  id,
  confirmId,
  confirmClass,
  children,
}: ConfirmDialogProps) {
  const [busy, setBusy] = useState(false)
  const opening = useOpening(opened)
  const latest = useRef(opening)
  latest.current = opening

  async function go() {
    setBusy(true)
    try {
      // An answer that comes late closes its own question, not the one that somebody has opened since.
      if ((await onConfirm()) !== false && latest.current === opening) onClose()
    } finally {
      setBusy(false)
    }
  }

  return (
    <Dialog
      id={id}
      opened={opened}
      onClose={onClose}
      title={title}
      size="sm"
      foot={
        <>
          <SaveButton
            id={confirmId}
            className={confirmClass}
            busy={busy}
            color={isHarmless ? undefined : 'red'}
            onClick={go}
          >
            {confirm}
          </SaveButton>
          <Button variant="default" data-autofocus onClick={onClose}>
            {t('cancel')}
          </Button>
        </>
      }
    >
      {name && <p className={styles.name}>{name}</p>}
      {children}
    </Dialog>
  )
})

export type LeaveDialogProps = Pick<ConfirmDialogProps, 'opened' | 'onClose' | 'onConfirm'> & {
  /** What would be lost; left out, what was typed here. */
  loss?: TextKey
}

/** Asks before typed text is lost. */
export const LeaveDialog = observer(function LeaveDialog({ loss = 'typedWillBeLost', ...props }: LeaveDialogProps) {
  return (
    <ConfirmDialog {...props} title={t('leaveWithoutSaving')} confirm={t('leave')}>
      {t(loss)}
    </ConfirmDialog>
  )
})
