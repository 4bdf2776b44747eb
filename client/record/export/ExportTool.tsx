/*
 * Draws the button that opens the export dialog and hands that dialog the method and the list as
 * they came; the dialog's code sits behind a dynamic import, apart from the button's own.
 */
import { IconDownload } from '@tabler/icons-react'
import { lazy } from 'client/platform/lazy'
import { t } from 'client/platform/texts'
import { DialogButton } from 'client/record/list/DialogButton'
import type { ExportMethod, OpenList } from 'client/record/list/listSpec'
import { observer } from 'mobx-react-lite'

const ExportDialog = lazy(() => import('./ExportDialog'), 'ExportDialog')

/** Takes what a list shows out of the program, as a file. */
export const ExportTool = observer(function ExportTool(props: { method: ExportMethod; list: OpenList }) {
  return (
    <DialogButton
      id="export"
      icon={IconDownload}
      label={t('export')}
      dialog={(opened, close) => <ExportDialog {...props} opened={opened} onClose={close} />}
    />
  )
})
