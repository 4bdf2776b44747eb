import { IconAddressBook, IconBuilding } from '@tabler/icons-react'
import { can } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import type { AddForm } from 'client/record/add/addForm'
import { QuickAddDialog, useQuickAdd } from 'client/record/add/QuickAddDialog'
import type { PickerFacts } from 'client/record/fields/pickerKinds'
import { type PickedRecord, RecordPicker } from 'client/record/fields/RecordPicker'
import { Properties } from 'client/ui/Properties'
import { useForm } from 'client/ui/useForm'
import { observer } from 'mobx-react-lite'
import type { MethodTaking } from 'model/api'
import type { EmailEntry, PhoneEntry } from 'model/contacts/contacts'
import { recordKinds } from 'model/record/recordKinds'
import { Link } from 'react-router'
import { EditForm, EditPanel } from './EditPanel'
import { EmailProperties, PhoneProperties, ReachLine } from './reach'

interface LinkedRecordPanelProps {
  /** Its buttons are known by it. */
  name: string
  /** The record whose card it is. */
  id: string
  /** Missing when there is none, or none that the person may see. */
  linked: PickedRecord | undefined
  canEdit: boolean | undefined
  method: MethodTaking<[id: string, next: string | null, before: string | undefined]>
  texts: Record<'title' | 'label' | 'none', TextKey>
  /** Suggests only those that belong to this one, such as the people of a company. */
  withinId?: string
  /** What the suggestions are known by, where it is not the usual. */
  pickerNames?: Partial<PickerFacts>
  /** How to reach it, as far as the person may know. */
  reach?: { phones?: PhoneEntry[]; emails?: EmailEntry[] }
  /** The form for a missing one, which also says what kind is linked. */
  addForm: AddForm
}

const icons = { contact: IconAddressBook, company: IconBuilding }

/** The one record of another kind that this one belongs to. */
export const LinkedRecordPanel = observer(function LinkedRecordPanel(props: LinkedRecordPanelProps) {
  const { name, linked, canEdit, texts, reach, addForm } = props
  const { phones = [], emails = [] } = reach ?? {}
  const link = linked && <Link to={recordKinds[addForm.kind].path + linked.id}>{linked.name}</Link>
  return (
    <EditPanel
      name={name}
      title={t(texts.title)}
      canEdit={canEdit}
      form={close => <LinkForm {...props} onClose={close} />}
    >
      {link && reach ? <ReachLine icon={icons[addForm.kind]}>{link}</ReachLine> : (link ?? t(texts.none))}
      {phones.length + emails.length > 0 && (
        <Properties>
          <PhoneProperties phones={phones} />
          <EmailProperties emails={emails} />
        </Properties>
      )}
    </EditPanel>
  )
})

const LinkForm = observer(function LinkForm(props: LinkedRecordPanelProps & { onClose(): void }) {
  const { name, id, linked = null, method, texts, withinId, pickerNames, addForm, onClose } = props
  const { busy, save } = useSave()
  const quickAdd = useQuickAdd()
  const form = useForm<{ linked: PickedRecord | null }>({ initialValues: { linked } })
  const mayAdd = can(recordKinds[addForm.kind].module, 'add')

  const submit = (finish: () => Promise<boolean>) =>
    save(
      method,
      async () => {
        if (!(await finish())) return
        const next = form.getValues().linked?.id ?? null
        // One that the person cannot see stays linked as long as he picks no other.
        if (next === (linked?.id ?? null)) return void onClose()
        return [id, next, linked?.id]
      },
      { done: 'contact.melumat_redakte', after: onClose },
    )

  return (
    <>
      <EditForm
        name={name}
        className={`settings_form_${addForm.kind}_name`}
        busy={busy}
        onSave={submit}
        onCancel={onClose}
        isTyped={form.isDirty}
        button={{ id: `button_${addForm.kind}_name` }}
      >
        <RecordPicker
          kind={addForm.kind}
          className={`${addForm.kind}_block`}
          label={t(texts.label)}
          withinId={withinId}
          names={pickerNames}
          onAddNew={mayAdd ? quickAdd.open : undefined}
          value={form.values.linked}
          onChange={picked => form.setFieldValue('linked', picked)}
        />
      </EditForm>
      {mayAdd && (
        <QuickAddDialog {...quickAdd.dialog} spec={addForm} onAdded={added => form.setFieldValue('linked', added)} />
      )}
    </>
  )
})
