import { Button } from '@mantine/core'
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import type { OpenList } from 'client/record/list/listSpec'
import { Dialog } from 'client/ui/Dialog'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import type { ImportType } from 'model/record/imports'
import { useState } from 'react'
import { ImportForm } from './ImportForm'
import { ImportResult, isEnded } from './ImportResult'
import { useImportForm } from './useImportForm'

interface ImportDialogProps {
  opened: boolean
  onClose(): void
  type: ImportType
  list: OpenList
}

/** Makes records of the rows of a CSV file. A result stays until it was confirmed, also while the dialog is closed. */
const ImportDialog = observer(function ImportDialog({ opened, onClose, type, list }: ImportDialogProps) {
  const [logId, setLogId] = useState<string>()
  const [isRead, setRead] = useState(false)
  const [log] = useSubscription(logId !== undefined && 'importLogById', logId ?? '').docs
  const form = useImportForm(type, list, setLogId)

  // Not before: the result stays in view while the dialog fades.
  if (opened && isRead) {
    setLogId(undefined)
    setRead(false)
  }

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
            <Button
              id="okImport"
              onClick={() => {
                setRead(true)
                onClose()
              }}
            >
              {t('Ok')}
            </Button>
          )
        }
      >
        <ImportResult log={log} type={type} fields={list.fields} />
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
            {t('cancel')}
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
