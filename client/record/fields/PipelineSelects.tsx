/*
 * Offers a kind's pipelines in one select and the stages of a pipeline in the other. Both call
 * usePipelines before they read their choices.
 */
import { t } from 'client/platform/texts'
import { pipelineChoices, stageChoices, usePipelines } from 'client/record/pipelines'
import { SelectField, type SelectFieldProps } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import type { StagedKind } from 'model/record/recordKinds'

interface PipelineSelectProps extends Omit<SelectFieldProps, 'choices' | 'nameOfMissing'> {
  kind: StagedKind
}

export const PipelineSelect = observer(function PipelineSelect({ kind, ...props }: PipelineSelectProps) {
  usePipelines(kind)
  // The spread follows the label, so a caller may replace it; choices come last and cannot be
  // replaced.
  return <SelectField label={t('lead.qif')} {...props} choices={pipelineChoices(kind)} />
})

export const StageSelect = observer(function StageSelect({
  kind,
  pipeline,
  ...props
}: PipelineSelectProps & { pipeline?: string }) {
  usePipelines(kind)
  return <SelectField label={t('lead.merhele')} {...props} choices={stageChoices(kind, pipeline)} />
})
