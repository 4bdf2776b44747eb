import { t } from 'client/platform/texts'
import type { PickedRecord } from 'client/record/fields/RecordPicker'
import { Dialog } from 'client/ui/Dialog'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import { useRef } from 'react'
import { AddRecordForm } from './AddRecordForm'
import type { AddForm } from './addForm'
import { useAddForm } from './useAddForm'

interface QuickAddDialogProps {
  spec: AddForm
  opened: boolean
  onClose(): void
  /** Told the new record, for the field that it is missing in. */
  onAdded(added: PickedRecord): void
  /** Goes into the record besides what is typed, such as the contact that was picked for the same deal. */
  also?: object
}

const ids = { contact: 'modalNewAdd', company: 'modalNewAddCompany' }

/** Adds a missing contact or company without leaving the form that needs it. What was typed stays when it is closed. */
export function QuickAddDialog(props: QuickAddDialogProps) {
  const wasOpened = useRef(false)
  wasOpened.current ||= props.opened
  return wasOpened.current && <AddDialog {...props} />
}

const AddDialog = observer(function AddDialog({ spec, opened, onClose, onAdded, also }: QuickAddDialogProps) {
  const form = useAddForm(spec, {
    also,
    onAdded(added) {
      onAdded(added)
      onClose()
    },
  })
  return (
    <Dialog
      id={ids[spec.kind]}
      opened={opened}
      onClose={onClose}
      title={t(spec.texts.title)}
      size="lg"
      foot={
        <SaveButton className="addcontact" busy={form.busy} disabled={!form.ready} onClick={() => form.add(true)}>
          {t('users.add')}
        </SaveButton>
      }
    >
      <AddRecordForm form={form} />
    </Dialog>
  )
})
