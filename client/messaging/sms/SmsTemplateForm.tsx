import { Textarea, TextInput } from '@mantine/core'
import type { UseFormReturnType } from '@mantine/form'
import { CodeButtons } from 'client/messaging/CodeButtons'
import { t } from 'client/platform/texts'
import { FormDialog } from 'client/record/add/FormDialog'
import { useRecordForm } from 'client/record/add/useRecordForm'
import type { EntryFormProps } from 'client/record/entries/EntryForm'
import { observer } from 'mobx-react-lite'
import type { SmsTemplateRecord } from 'model/messaging/messages'
import { SmsTemplateEntry } from 'model/messaging/smsMethods'

const longest = { name: 50, text: 320 }

const shared = {
  schema: SmsTemplateEntry,
  wrong: {
    name: () => t('validationErrors.required', { name: t('templateName') }),
    text: () => t('validationErrors.required', { name: t('contact.metn') }),
  },
}

/** A new template for SMS, or one that is there. */
export const SmsTemplateForm = ({ entry, ...props }: EntryFormProps) =>
  entry ? <EditTemplate {...props} template={entry as SmsTemplateRecord} /> : <NewTemplate {...props} />

type DialogProps = Omit<EntryFormProps, 'entry'>

const NewTemplate = observer(function NewTemplate({ opened, onClose, onAdded }: DialogProps) {
  const form = useRecordForm({
    ...shared,
    start: { name: '', text: '' },
    method: 'addSmsTemplate',
    nameField: 'name',
    args: template => [template],
    done: 'addedSuccessfully',
    onSaved({ record }) {
      onAdded?.(record._id, record.name)
      onClose()
    },
  })
  return (
    <FormDialog
      id="smsTemplateModal"
      form={form}
      formClass="smsTemplateAdd"
      opened={opened}
      onClose={onClose}
      title={t('smsTemplateAdd')}
      save={t('settings.add')}
    >
      {templateFields(form.form, { name: 'templateName', text: 'smsText' })}
    </FormDialog>
  )
})

const EditTemplate = observer(function EditTemplate(props: DialogProps & { template: SmsTemplateRecord }) {
  const { template, opened, onClose } = props
  const form = useRecordForm({
    ...shared,
    start: { name: template.name, text: template.text },
    method: 'editSmsTemplate',
    args: ({ name, text }) => [template._id, { name, text }],
    done: 'editedSuccessfully',
    onSaved: onClose,
  })
  return (
    <FormDialog
      id="editSmsTemplateModal"
      form={form}
      formClass="smsTemplateEdit"
      opened={opened}
      onClose={onClose}
      title={t('smsTemplateEdit')}
      save={t('settings.edit')}
      cross={{ id: 'closeTemplate', onClick: onClose }}
      isEdit
    >
      {templateFields(form.form, { name: 'templateName_edit', text: 'smsText_edit' })}
    </FormDialog>
  )
})

const templateFields = (
  form: UseFormReturnType<{ name: string; text: string }>,
  ids: { name: string; text: string },
) => [
  <TextInput
    key="name"
    {...form.getInputProps('name')}
    id={ids.name}
    name={ids.name}
    label={t('templateName')}
    maxLength={longest.name}
    withAsterisk
    data-autofocus
  />,
  <Textarea
    key="text"
    {...form.getInputProps('text')}
    id={ids.text}
    name={ids.text}
    label={t('contact.metn')}
    rows={4}
    maxLength={longest.text}
    withAsterisk
  />,
  <CodeButtons
    key="codes"
    className="mergeCode"
    onPick={code => form.setFieldValue('text', form.getValues().text + code)}
  />,
]
