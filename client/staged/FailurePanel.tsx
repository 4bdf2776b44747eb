/*
 * Shows on a record's card why it failed, and lets the reason and the note be changed there.
 * FailurePanel draws the stored values and hands EditPanel a function that builds FailureForm with
 * a way to close it. FailureForm copies the values, checks them and sends them through the same
 * fail method as FailDialog.
 */
import { Textarea } from '@mantine/core'
import { canEdit, canSee } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { EditForm, EditPanel } from 'client/record/card/EditPanel'
import { DictionarySelect } from 'client/record/fields/selects'
import { failReasonName } from 'client/record/names'
import { Properties, Property } from 'client/ui/Properties'
import { useForm } from 'client/ui/useForm'
import { observer } from 'mobx-react-lite'
import { recordKinds, type StagedKind } from 'model/record/recordKinds'
import { type StagedRecord, stagedFacts } from './facts'

interface FailurePanelProps {
  kind: StagedKind
  record: StagedRecord
}

/** Why it has failed; nothing on the card of any other. */
export const FailurePanel = observer(function FailurePanel({ kind, record }: FailurePanelProps) {
  const { module } = recordKinds[kind]
  // Only a status of exactly false counts as failed; a missing one hides the panel like any other.
  const { status, fail_reason, fail_desc } = record
  return (
    <EditPanel
      name={`${kind === 'deal' ? 'lead' : 'project'}_fail`}
      title={t('lead.ugursuzluq_sebebi')}
      canEdit={canEdit(module, 'status') && canSee(module, 'fail_reason')}
      isGone={status !== false}
      form={close => <FailureForm kind={kind} record={record} onClose={close} />}
    >
      <Properties>
        <Property label={t('lead.sebeb')} isLong>
          {failReasonName(fail_reason)}
        </Property>
        {fail_desc && (
          <Property label={t('lead.teferruati')} isLong>
            {fail_desc}
          </Property>
        )}
      </Properties>
    </EditPanel>
  )
})

const FailureForm = observer(function FailureForm({ kind, record, onClose }: FailurePanelProps & { onClose(): void }) {
  const { methods, texts } = stagedFacts[kind]
  const { busy, save } = useSave()
  // A record without a reason starts with "none", which validate refuses, so the form cannot be
  // saved until one is chosen.
  const form = useForm({
    initialValues: { fail_reason: record.fail_reason ?? 'none', fail_desc: record.fail_desc ?? '' },
    validate: { fail_reason: reason => (reason === 'none' ? t('profile.sebeb_sec') : null) },
  })
  // EditForm passes in finish, which has to come true before anything is checked or sent.
  const submit = (finish: () => Promise<boolean>) =>
    save(
      methods.fail,
      async () => {
        // Returning nothing gives save no arguments for the method. The values are read only after
        // finish, as they may still change while it runs.
        if (!(await finish()) || form.validate().hasErrors) return
        const { fail_reason, fail_desc } = form.getValues()
        // The true at the end sets this apart from FailDialog, which calls the same method with
        // three arguments.
        return [record._id, fail_reason, fail_desc, true]
      },
      { done: texts.failed, after: onClose },
    )
  return (
    <EditForm
      name={`${kind === 'deal' ? 'lead' : 'project'}_fail`}
      className="edit_fail_status"
      busy={busy}
      onSave={submit}
      onCancel={onClose}
      isTyped={form.isDirty}
      button={{ id: 'submit_fail_status_button_edit' }}
    >
      <DictionarySelect
        of="failReason"
        id="fail_reason_edit"
        label={t('lead.sebeb')}
        value={form.values.fail_reason}
        {...form.getInputProps('fail_reason')}
      />
      <Textarea
        id="fail_desc_edit"
        label={t('lead.teferruati')}
        autosize
        minRows={3}
        {...form.getInputProps('fail_desc')}
      />
    </EditForm>
  )
})
