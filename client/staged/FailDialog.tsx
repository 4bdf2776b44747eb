/*
 * Asks for a reason and a note when a deal or project has failed, and sends both through the fail
 * method that stagedFacts has for its kind. FailDialog itself only picks the key for FailForm,
 * which holds the fields and their values. The same key keeps the form and what was typed, while
 * another record's id makes React build a fresh one.
 */
import { Textarea } from '@mantine/core'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { FormDialog } from 'client/record/add/FormDialog'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { DictionarySelect } from 'client/record/fields/selects'
import { observer } from 'mobx-react-lite'
import { ChosenId, longest, optionalText, record as schemaOf } from 'model/platform/schema'
import { nameOf, type StagedKind } from 'model/record/recordKinds'
import { useRef } from 'react'
import { type StagedRecord, stagedFacts } from './facts'

interface FailDialogProps {
  kind: StagedKind
  /** Left out while none is meant, as on a board. */
  record: StagedRecord | undefined
  opened: boolean
  onClose(): void
}

/** Asks why a deal or a project has failed. What was typed about one is still there when it is opened again. */
export function FailDialog(props: FailDialogProps) {
  const latest = useRef<string>(undefined)
  // When the record is left out on closing, the last id stays. Without that the key would change
  // and the typed text would be lost.
  latest.current = props.record?._id ?? latest.current
  return <FailForm key={latest.current} {...props} />
}

const Failure = schemaOf({ fail_reason: ChosenId, fail_desc: optionalText({ max: longest.note }) })

const FailForm = observer(function FailForm({ kind, record, opened, onClose }: FailDialogProps) {
  const { methods, texts, ids } = stagedFacts[kind]
  const form = useRecordForm({
    start: { fail_reason: 'none', fail_desc: '' },
    schema: Failure,
    wrong: { fail_reason: () => t('profile.sebeb_sec') },
    method: methods.fail,
    // Runs when the form is sent, so the dialog may be open only with a record: without one,
    // reading _id would throw.
    args: ({ fail_reason, fail_desc = '' }) => [record!._id, fail_reason, fail_desc],
    done: texts.failed,
    onSaved: onClose,
  })
  return (
    <FormDialog
      id="myModalFailedReason"
      opened={opened}
      onClose={onClose}
      title={t('profile.ugursuz_bitme_sebebi')}
      subject={record && nameOf(kind, record)}
      form={form}
      save={t('profile.bitir')}
      saveId="submit_fail_status_button"
      saveClass={ids.fail}
      needsButton
    >
      <DictionarySelect
        of="failReason"
        id="fail_reason"
        label={t('lead.sebeb')}
        required
        canAdd={can('settings', 'show')}
        {...form.field('fail_reason')}
      />
      <Textarea
        id="fail_desc"
        label={t('lead.teferruati')}
        autosize
        minRows={3}
        maxRows={10}
        {...form.field('fail_desc')}
      />
    </FormDialog>
  )
})
