import { IconDownload } from '@tabler/icons-react'
import { currentRights } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { DialogButton } from 'client/record/list/DialogButton'
import type { OpenList } from 'client/record/list/listSpec'
import { observer } from 'mobx-react-lite'
import { companyFieldKeys, contactFieldKeys, type FieldKey } from 'model/accessFields'
import type { ExportMethod } from 'model/exportMethods'
import { type RecordKind, recordKinds } from 'model/recordKinds'
import { visibleColumns } from 'model/rights'
import { lazy } from 'react'

const ExportDialog = lazy(() => import('./ExportDialog'))

const exported: { [Kind in RecordKind]?: { method: ExportMethod; fields: FieldKey[] } } = {
  contact: { method: 'prepareExportData', fields: contactFieldKeys },
  company: { method: 'prepareExportDataCompany', fields: companyFieldKeys },
}

/** Takes what a list shows out of the program, as a file. */
export const ExportTool = observer(function ExportTool({ list }: { list: OpenList }) {
  const { kind } = list.search
  const { method, fields } = exported[kind]!
  return (
    <DialogButton
      id="export"
      icon={IconDownload}
      label={t('export')}
      dialog={(opened, close) => (
        <ExportDialog
          opened={opened}
          onClose={close}
          method={method}
          fields={visibleColumns(currentRights(), recordKinds[kind].module, fields)}
          list={list}
        />
      )}
    />
  )
})
