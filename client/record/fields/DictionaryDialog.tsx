import { TextInput } from '@mantine/core'
import { type TextKey, t } from 'client/platform/texts'
import { FormDialog } from 'client/record/add/FormDialog'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { observer } from 'mobx-react-lite'
import type { MethodTaking } from 'model/api'
import { record, text } from 'model/platform/schema'

/** Adds an entry to a list without leaving the form that needs it. */
export interface AddingProps {
  opened: boolean
  onClose(): void
  /** Told the id of the new entry, so that the form chooses it. */
  onAdded(id: string): void
}

interface NamedEntry {
  /** The id of the dialog. */
  id: string
  title: TextKey
  label: TextKey
  /** Gives back the id of the new entry. */
  method: MethodTaking<[name: string], string>
  added: TextKey
}

const Named = record({ name: text({ max: 100 }) })

/** For lists whose entries have a name and nothing else. */
export const addingNamed = (entry: NamedEntry) => (props: AddingProps) => <AddNamed {...entry} {...props} />

const AddNamed = observer(function AddNamed({
  id,
  title,
  label,
  method,
  added,
  opened,
  onClose,
  onAdded,
}: NamedEntry & AddingProps) {
  const form = useRecordForm({
    start: { name: '' },
    schema: Named,
    wrong: { name: () => t('settings.bolmeni_duzgun_doldurun') },
    method,
    args: ({ name }) => [name],
    done: added,
    onSaved({ answer }) {
      onAdded(answer)
      onClose()
    },
  })
  return (
    <FormDialog id={id} form={form} opened={opened} onClose={onClose} title={t(title)} save={t('settings.add')}>
      <TextInput name="groupname" label={t(label)} maxLength={100} data-autofocus {...form.field('name')} />
    </FormDialog>
  )
})
