import { Button } from '@mantine/core'
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { Dialog } from 'client/ui/Dialog'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { ImportForm } from './ImportForm'
import { ImportResult, isEnded } from './ImportResult'
import { type ImportedKind, useImportForm } from './useImportForm'

interface ImportDialogProps extends ImportedKind {
  opened: boolean
  onClose(): void
}

/** Makes records of the rows of a CSV file. A result stays until it was confirmed, also while the dialog is closed. */
const ImportDialog = observer(function ImportDialog({ opened, onClose, ...kind }: ImportDialogProps) {
  const [logId, setLogId] = useState<string>()
  const [log] = useSubscription(logId !== undefined && 'importLogById', logId ?? '').docs
  const form = useImportForm(kind, setLogId)

  /** Escape or a click beside the dialog keeps the form, and nobody gives up a file that is being imported. */
  function giveUp() {
    if (!form.isStarting && logId === undefined) form.drop()
    onClose()
  }

  const dialog = {
    id: 'importModal',
    cross: { id: 'closeImport', onClick: giveUp },
    opened,
    onClose,
    title: t('import'),
    size: 600,
  }
  if (logId !== undefined)
    return (
      <Dialog
        {...dialog}
        foot={
          isEnded(log) && (
            <Button id="okImport" onClick={() => setLogId(undefined)}>
              {t('Ok')}
            </Button>
          )
        }
      >
        <ImportResult log={log} type={kind.type} fields={kind.fields} />
      </Dialog>
    )
  return (
    <Dialog
      {...dialog}
      foot={
        <>
          {form.columns.length > 0 && (
            <SaveButton type="submit" form="importForm" busy={form.isStarting || form.isReading}>
              {t('import')}
            </SaveButton>
          )}
          <Button id="cancelImport" variant="default" disabled={form.isStarting || form.isReading} onClick={giveUp}>
            {t('accounts.cancel')}
          </Button>
        </>
      }
    >
      {opened && form.columns.length > 0 && <LeaveGuard isTyped={() => true} />}
      <ImportForm form={form} />
    </Dialog>
  )
})
export default ImportDialog
