/*
 * Offers the pipelines of deals or projects, and their stages, as fields to select from. `kind`
 * decides both which list is subscribed to and which collection is read. The functions for the
 * choices only read, so whoever calls them without these fields has to call `usePipelines` too.
 */
import { Pipelines, PlanningPipelines } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { type Choice, SelectField, type SelectFieldProps } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'

/** Deals and projects go through pipelines of their own. */
type StagedKind = 'deal' | 'project'

/**
 * The choices are worked out here from `kind`, so a caller cannot hand in his own.
 */
interface PipelineSelectProps extends Omit<SelectFieldProps, 'choices' | 'nameOfMissing'> {
  kind: StagedKind
}

const byPlace = { sort: { index: 1 } } as const

export const usePipelines = (kind: StagedKind) =>
  useSubscription(kind === 'deal' ? 'pipelineAll' : 'planningPipelineAll')

const pipelinesOf = (kind: StagedKind) =>
  kind === 'deal' ? Pipelines.find({}, byPlace) : PlanningPipelines.find({}, byPlace)

export const pipelineChoices = (kind: StagedKind): Choice[] =>
  pipelinesOf(kind).map(({ _id, pipe }) => ({ value: _id, label: pipe }))

/** The stages of one pipeline, or of all while none is chosen. */
export const stageChoices = (kind: StagedKind, pipeline?: string): Choice[] =>
  pipelinesOf(kind)
    .filter(({ _id }) => !pipeline || _id === pipeline)
    .flatMap(({ pipe, lines }) =>
      lines.toSorted((a, b) => a.index - b.index).map(({ _id, name }) => ({ value: _id, label: name, group: pipe })),
    )

/**
 * The label stands before the props, so a caller may replace it; the choices stand after them.
 */
export const PipelineSelect = observer(function PipelineSelect({ kind, ...props }: PipelineSelectProps) {
  usePipelines(kind)
  return <SelectField label={t('lead.qif')} {...props} choices={pipelineChoices(kind)} />
})

/**
 * The stages are grouped under the name of their pipeline and sorted within it: indexes 2, 0, 1
 * come out as 0, 1, 2. `toSorted` makes a new array, so the pipeline in the collection keeps its
 * order.
 */
export const StageSelect = observer(function StageSelect({
  kind,
  pipeline,
  ...props
}: PipelineSelectProps & { pipeline?: string }) {
  usePipelines(kind)
  return <SelectField label={t('lead.merhele')} {...props} choices={stageChoices(kind, pipeline)} />
})
