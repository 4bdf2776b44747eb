/*
 * Holds the dialogs that add or edit a pipeline and a stage. Both work alike: an entry makes it an
 * edit, its absence an addition, and that one choice sets the server method, the texts and the
 * element names. useRecordForm gets the starting values, a schema, a function that turns what was
 * typed into what is sent, and the arguments for the method. pipelineFacts tells which methods
 * belong to the kind and whether it has percentages at all.
 */
import { Switch } from '@mantine/core'
import { readAmount } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { FormDialog } from 'client/record/add/FormDialog'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { AmountField } from 'client/ui/AmountField'
import { LimitedText } from 'client/ui/LimitedText'
import { observer } from 'mobx-react-lite'
import type { PipelineRecord, Stage } from 'model/deals/pipelines'
import type { StagedKind } from 'model/record/recordKinds'
import { PipelineEntry, StageEntry } from 'model/salesSettings/pipelineMethods'
import { pipelineFacts } from './facts'

interface FormProps<Entry> {
  kind: StagedKind
  /** Left out: a new one. */
  entry?: Entry
  opened: boolean
  onClose(): void
}

/**
 * A function, so the text is looked up when the message is needed and not once when the module
 * loads.
 */
const nameless = () => t('settings.ad_bos_ola_bilmez')

export const PipelineForm = observer(function PipelineForm({
  kind,
  entry,
  onAdded,
  ...dialog
}: FormProps<Pick<PipelineRecord, '_id' | 'pipe' | 'hope'>> & { onAdded?(id: string): void }) {
  const { add, edit, hasPercent } = pipelineFacts[kind]
  // A new pipeline starts with no name and the switch off; the defaults also cover an entry
  // without hope.
  const { pipe = '', hope = false } = entry ?? {}
  const form = useRecordForm({
    start: { pipe, hope },
    schema: PipelineEntry,
    // The id is added for an edit only. For a new pipeline the spread of undefined adds no key, so
    // no empty _id is sent.
    means: typed => ({ ...typed, ...(entry && { _id: entry._id }) }),
    wrong: { pipe: nameless },
    method: entry ? edit : add,
    nameField: 'pipe',
    args: pipeline => [pipeline],
    done: entry ? 'settings.qif_redakte' : 'settings.qif_elave',
    // Only a new pipeline is reported, with the id from the saved record, so that the editor can
    // choose it; after an edit the choice stays as it was. The dialog closes in both cases.
    onSaved({ record }) {
      if (!entry) onAdded?.(record._id)
      dialog.onClose()
    },
  })
  return (
    <FormDialog
      {...dialog}
      id={entry ? 'myModalEditPipe' : 'modalAddPipe'}
      form={form}
      title={t(entry ? 'settings.pipe_edit_title' : 'settings.pipe_add_title')}
      formClass={entry ? 'edit_lead_pipe' : 'add_lead_pipe'}
      save={t(entry ? 'settings.edit' : 'settings.add')}
      isEdit={!!entry}
      guardsText={!!entry}
    >
      <LimitedText
        name={entry ? 'pipe_name_edit' : 'pipe_name'}
        label={t('settings.pipeName')}
        required
        maxLength={100}
        data-autofocus
        {...form.field('pipe')}
      />
      {hasPercent && (
        <Switch
          className={entry ? 'switch_checkbox' : 'switch_checkbox_add'}
          label={t('settings.sozlesmenin_ehtimali_secmey_imkani')}
          description={t('settings.sozlesmenin_ehtimali_melumati')}
          {...form.form.getInputProps('hope', { type: 'checkbox' })}
        />
      )}
    </FormDialog>
  )
})

/**
 * percentage is optional text, so stages of a kind without percentages fit as well.
 */
interface StageFormProps extends FormProps<Pick<Stage, '_id' | 'name'> & { percentage?: string }> {
  pipeline: string
}

export const StageForm = observer(function StageForm({ kind, pipeline, entry, ...dialog }: StageFormProps) {
  const { addStage, editStage, hasPercent } = pipelineFacts[kind]
  const { name = '', percentage = '' } = entry ?? {}
  const form = useRecordForm({
    start: { name, percentage },
    schema: StageEntry,
    // The percentage is sent as text in any case. An amount that reads as 10 becomes '10', and one
    // that reads as null or undefined becomes ''. Using ?? and not || keeps 0 as '0' and doesn't
    // turn it into an empty value.
    means: typed => ({
      name: typed.name,
      percentage: String(readAmount(typed.percentage) ?? ''),
      ...(entry && { _id: entry._id }),
    }),
    wrong: { name: nameless },
    method: entry ? editStage : addStage,
    nameField: 'name',
    // The stage comes first and the id of its pipeline second, for adding and editing alike.
    args: stage => [stage, pipeline],
    done: entry ? 'settings.merhele_redakte' : 'settings.merhele_elave',
    onSaved: dialog.onClose,
  })
  // In the percentage field value stands after the spread of form.field and so wins over a value
  // from there: the field shows the text as typed. The field is drawn only for kinds that have
  // percentages.
  return (
    <FormDialog
      {...dialog}
      id={entry ? 'modalEditStage' : 'modalAddStage'}
      form={form}
      title={t(entry ? 'settings.line_edit_title' : 'settings.line_add_title')}
      formClass={entry ? 'edit_lead_line' : 'add_lead_line'}
      save={t(entry ? 'settings.edit' : 'settings.add')}
      isEdit={!!entry}
      guardsText={!!entry}
    >
      <LimitedText
        name={entry ? 'line_name_edit' : 'line_name'}
        label={t('settings.lineName')}
        description={t('settings.etaplari_hami_gore_biler')}
        required
        maxLength={100}
        data-autofocus
        {...form.field('name')}
      />
      {hasPercent && (
        <AmountField
          name={entry ? 'line_perc_edit' : 'line_perc'}
          label={t('settings.line_ehtimali')}
          isPercent
          {...form.field('percentage')}
          value={form.typed.percentage}
        />
      )}
    </FormDialog>
  )
})
