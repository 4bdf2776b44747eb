import { connection } from 'client/platform/connection'
import { useSave } from 'client/platform/save'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import styles from './DeletingDialog.module.css'

interface DeletingDialogProps {
  id: string
  confirmId?: string
  confirmClass?: string
  title: string
  /** What shall go. */
  name: string
  question?: string
  opened: boolean
  onClose(): void
  /** Says whether everything was chosen that it takes. */
  isReady?(): boolean | Promise<boolean>
  remove(save: ReturnType<typeof useSave>['save']): Promise<boolean>
  /** Fields that it takes. */
  children?: ReactNode
}

/** Asks before something goes for good. */
export const DeletingDialog = observer(function DeletingDialog({
  question,
  isReady = () => true,
  remove,
  children,
  ...dialog
}: DeletingDialogProps) {
  const { save } = useSave()
  return (
    <ConfirmDialog
      {...dialog}
      // A refusal says why; only where the back-end is away can it be pressed again.
      onConfirm={async () => (await isReady()) && ((await remove(save)) || !connection.isLost)}
    >
      {question}
      {children && (
        <div className={styles.fields} data-first={!question || undefined}>
          {children}
        </div>
      )}
    </ConfirmDialog>
  )
})
