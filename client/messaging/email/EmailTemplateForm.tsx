import { TextInput } from '@mantine/core'
import { CodeButtons } from 'client/messaging/CodeButtons'
import { t } from 'client/platform/texts'
import { FormDialog } from 'client/record/add/FormDialog'
import { useRecordForm } from 'client/record/add/useRecordForm'
import type { EntryFormProps } from 'client/record/entries/EntryForm'
import { RichText, type RichTextActions } from 'client/ui/RichText'
import { useDraft } from 'client/ui/useDraft'
import { observer } from 'mobx-react-lite'
import { EmailTemplateEntry } from 'model/messaging/emailMethods'
import type { EmailTemplateRecord } from 'model/messaging/messages'
import { useRef } from 'react'

/** A new template for e-mails, or one that is there. */
export const EmailTemplateForm = observer(function EmailTemplateForm({
  entry,
  opened,
  onClose,
  onAdded,
}: EntryFormProps) {
  const template = entry as EmailTemplateRecord | undefined
  const text = useRef<RichTextActions>(null)
  const form = useRecordForm({
    start: { name: template?.name ?? '', html: template?.html ?? '' },
    schema: EmailTemplateEntry,
    means: typed => ({ ...typed, ...(template && { _id: template._id }) }),
    labels: { name: 'templateName', html: 'contact.metn' },
    method: 'emailTemplate.save',
    nameField: 'name',
    args: saved => [saved],
    done: 'savedSuccessfully',
    onSaved({ record }) {
      if (!template) onAdded?.(record._id, record.name)
      onClose()
    },
  })
  useDraft(template ? undefined : 'email template', form.form)
  return (
    <FormDialog
      form={form}
      formClass="saveEmailTemplate"
      opened={opened}
      onClose={onClose}
      title={t('template')}
      save={t('save')}
      size={720}
      isEdit={!!template}
      needsButton
      guardsText={!!template}
    >
      <TextInput
        {...form.field('name')}
        name="templateName"
        label={t('templateName')}
        maxLength={500}
        withAsterisk
        data-autofocus
      />
      <div className="mail-text">
        <RichText
          value={form.typed.html}
          onChange={html => form.form.setFieldValue('html', html)}
          label={t('contact.metn')}
          error={form.form.errors.html}
          actions={text}
        />
      </div>
      <CodeButtons buttonClass="mergeCodeInEmail" onPick={code => text.current?.insert(code)} />
    </FormDialog>
  )
})
