import { t } from 'client/platform/texts'
import { Dialog } from 'client/ui/Dialog'
import { SaveButton } from 'client/ui/SaveButton'
import { useEver } from 'client/ui/useLast'
import { useSteady } from 'client/ui/useSteady'
import { observer } from 'mobx-react-lite'
import { recordKinds } from 'model/record/recordKinds'
import { useEffect, useState } from 'react'
import { AddRecordForm } from './AddRecordForm'
import type { AddForm } from './addForm'
import { type AddedRecord, useAddForm } from './useAddForm'

interface QuickAddDialogProps {
  spec: AddForm
  opened: boolean
  onClose(): void
  /** What was typed already where the record is missing. */
  name: string
  /** Told the new record, for the field that it is missing in. */
  onAdded(added: AddedRecord): void
  /** What was chosen already where the record is missing. */
  source?: string
  /** Goes into the record besides what is typed, such as the contact that was picked for the same deal. */
  also?: object
}

/** Opens and closes the dialog. */
export function useQuickAdd() {
  const [opened, setOpened] = useState(false)
  const [name, setName] = useState('')
  const open = useSteady((name: string) => {
    setName(name)
    setOpened(true)
  })
  return { open, dialog: { opened, name, onClose: () => setOpened(false) } }
}

const ids = { contact: 'modalNewAdd', company: 'modalNewAddCompany' }

/**
 * Adds a missing contact or company without leaving the form that needs it. What was typed stays when it is closed, until it
 * is opened with another name.
 */
export function QuickAddDialog(props: QuickAddDialogProps) {
  const wasOpened = useEver(props.opened)
  const [isCallerAdded, setCallerAdded] = useState(false)
  function onAdded(added: AddedRecord) {
    setCallerAdded(true)
    props.onAdded(added)
  }
  return wasOpened && <AddDialog key={props.name} {...props} isCallerAdded={isCallerAdded} onAdded={onAdded} />
}

const AddDialog = observer(function AddDialog({
  spec,
  opened,
  onClose,
  name,
  onAdded,
  source = 'none',
  also,
  isCallerAdded,
}: QuickAddDialogProps & { isCallerAdded: boolean }) {
  const form = useAddForm(spec, {
    also,
    isCallerAdded,
    onAdded(added) {
      onAdded(added)
      onClose()
    },
  })
  useEffect(() => {
    if (name) form.field(recordKinds[spec.kind].nameField).onChange(name)
  }, [])
  useEffect(() => {
    if (opened && source !== 'none' && form.typed.contactSource === 'none') form.field('contactSource').onChange(source)
  }, [opened])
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
