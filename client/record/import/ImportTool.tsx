import { IconUpload } from '@tabler/icons-react'
import { currentRights } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { DialogButton } from 'client/record/list/DialogButton'
import type { OpenList } from 'client/record/list/listSpec'
import { observer } from 'mobx-react-lite'
import { companyFieldKeys, contactFieldKeys, type FieldKey } from 'model/accessFields'
import { importTypes } from 'model/codes'
import type { ImportType } from 'model/imports'
import { type RecordKind, recordKinds } from 'model/recordKinds'
import { visibleColumns } from 'model/rights'
import { lazy } from 'react'

const ImportDialog = lazy(() => import('./ImportDialog'))

const imported: { [Kind in RecordKind]?: { type: ImportType; fields: FieldKey[] } } = {
  contact: { type: importTypes.Contact, fields: contactFieldKeys },
  company: { type: importTypes.Company, fields: companyFieldKeys },
}

/** Brings records from a file into a list. */
export const ImportTool = observer(function ImportTool({ list }: { list: OpenList }) {
  const { search, definitions } = list
  const { type, fields } = imported[search.kind]!
  const { module, nameField } = recordKinds[search.kind]
  return (
    <DialogButton
      id="import"
      icon={IconUpload}
      label={t('import')}
      dialog={(opened, close) => (
        <ImportDialog
          opened={opened}
          onClose={close}
          type={type}
          fields={visibleColumns(currentRights(), module, fields)}
          customFields={definitions}
          required={[nameField]}
        />
      )}
    />
  )
})
