/*
 * Takes a CSV import from the form to its result in one dialog. Without a log id it shows the
 * form; once an import has begun, its id is kept in local storage and in state, and the subscribed
 * log is shown instead. Confirming an ended import forgets the id, and the next opening starts
 * with the form again.
 */
import { Button } from '@mantine/core'
import { useLocalStorage } from '@mantine/hooks'
import { useSubscription } from 'client/platform/connection'
import { login } from 'client/platform/login'
import { t } from 'client/platform/texts'
import type { OpenList } from 'client/record/list/listSpec'
import { Dialog } from 'client/ui/Dialog'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import type { ImportType } from 'model/record/imports'
import { useEffect, useState } from 'react'
import styles from './ImportDialog.module.css'
import { ImportForm } from './ImportForm'
import { ImportResult, isEnded, Lines } from './ImportResult'
import { useImportForm } from './useImportForm'

interface ImportDialogProps {
  opened: boolean
  onClose(): void
  type: ImportType
  list: OpenList
}

/** Makes records of the rows of a CSV file. A result stays until it was confirmed, also on other pages and after a reload. */
export const ImportDialog = observer(function ImportDialog({ opened, onClose, type, list }: ImportDialogProps) {
  // The key holds the type and the user, so each pair keeps its own import. The value must be
  // there in the first render, because logId takes it as its initial state only once.
  const [kept, keep, forget] = useLocalStorage<string>({
    key: `import ${type} ${login.userId}`,
    getInitialValueInEffect: false,
  })
  // Held apart from the kept id, so that the result can stay in view after that has been
  // forgotten, and another window's import does not replace it.
  const [logId, setLogId] = useState<string | undefined>(kept)
  const [isRead, setRead] = useState(false)
  const feed = useSubscription(logId !== undefined && 'importLogById', logId ?? '')
  const [log] = feed.docs
  const form = useImportForm(type, list, id => {
    keep(id)
    setLogId(id)
  })
  const { trial } = form
  // The subscription has answered and there is no such log. Its id is then dropped, or the dialog
  // would show a running import without end.
  const isUnknown = feed.ready && !log
  useEffect(() => {
    if (!isUnknown) return
    forget()
    setLogId(undefined)
  }, [isUnknown])

  // Not before: the result stays in view while the dialog fades.
  if (opened && isRead) {
    // Setting state during the render makes React render again before it shows anything, so a
    // reopened dialog does not flash the old result. Resetting isRead keeps this from repeating.
    setLogId(undefined)
    setRead(false)
  }

  /** Escape or a click beside the dialog keeps the form, and nobody gives up a file that is being imported. */
  function giveUp() {
    // The form is emptied only while no import is starting or shown; the dialog closes in any
    // case.
    if (!form.isStarting && logId === undefined) form.drop()
    onClose()
  }

  // Shared by the form and the result. The cross gives the form up, while onClose, which Escape
  // and a click beside use, leaves it filled in.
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
                // Another window may have begun one since.
                if (kept === logId) forget()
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
          {trial && trial.errors.length > 0 && (
            <section className={styles.trial} role="status">
              <h3>{t('importTrial', { value: trial.count })}</h3>
              <Lines texts={trial.errors} />
            </section>
          )}
          {form.columns.length > 0 && (
            <SaveButton busy={form.isStarting || form.isReading} onClick={() => form.begin()}>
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
