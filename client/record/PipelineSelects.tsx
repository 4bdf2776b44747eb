import { Pipelines, PlanningPipelines } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { SelectField, type SelectFieldProps } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'

interface PipelineSelectProps extends Omit<SelectFieldProps, 'choices' | 'nameOfMissing'> {
  /** Deals and projects go through pipelines of their own. */
  kind: 'deal' | 'project'
}

const byPlace = { sort: { index: 1 } } as const

function usePipelines(kind: 'deal' | 'project') {
  useSubscription(kind === 'deal' ? 'pipelineAll' : 'planningPipelineAll')
  return kind === 'deal' ? Pipelines.find({}, byPlace) : PlanningPipelines.find({}, byPlace)
}

export const PipelineSelect = observer(function PipelineSelect({ kind, ...props }: PipelineSelectProps) {
  const choices = usePipelines(kind).map(({ _id, pipe }) => ({ value: _id, label: pipe }))
  return <SelectField label={t('lead.qif')} {...props} choices={choices} />
})

/** The stages of one pipeline, or of all while none is chosen. */
export const StageSelect = observer(function StageSelect({
  kind,
  pipeline,
  ...props
}: PipelineSelectProps & { pipeline?: string }) {
  const choices = usePipelines(kind)
    .filter(({ _id }) => !pipeline || _id === pipeline)
    .flatMap(({ pipe, lines }) =>
      lines.toSorted((a, b) => a.index - b.index).map(({ _id, name }) => ({ value: _id, label: name, group: pipe })),
    )
  return <SelectField label={t('lead.merhele')} {...props} choices={choices} />
})
