/*
 * Puts an upload button over a list and passes the import type and the open list on, unchanged, to
 * the dialog that the button opens.
 */
import { IconUpload } from '@tabler/icons-react'
import { lazy } from 'client/platform/lazy'
import { t } from 'client/platform/texts'
import { DialogButton } from 'client/record/list/DialogButton'
import type { OpenList } from 'client/record/list/listSpec'
import { observer } from 'mobx-react-lite'
import type { ImportType } from 'model/record/imports'

/**
 * The dynamic import keeps the dialog's code out of this module, and DialogButton draws nothing of
 * it before the first press.
 */
const ImportDialog = lazy(() => import('./ImportDialog'), 'ImportDialog')

/** Brings records from a file into a list. */
export const ImportTool = observer(function ImportTool(props: { type: ImportType; list: OpenList }) {
  return (
    <DialogButton
      id="import"
      icon={IconUpload}
      label={t('import')}
      dialog={(opened, close) => <ImportDialog {...props} opened={opened} onClose={close} />}
    />
  )
})
