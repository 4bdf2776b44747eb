import { Pipelines, PlanningPipelines } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import type { Choice } from 'client/ui/SelectField'
import type { StagedKind } from 'model/record/staged'

const pipelines = { deal: Pipelines, project: PlanningPipelines }

export const usePipelines = (kind: StagedKind) =>
  useSubscription(kind === 'deal' ? 'pipelineAll' : 'planningPipelineAll')

const pipelinesOf = (kind: StagedKind) => pipelines[kind].find({}, { sort: { index: 1 } })

/** Those that are still worked with. */
export const openPipelines = (kind: StagedKind) => pipelinesOf(kind).filter(({ archive }) => !archive)

export const pipelineName = (kind: StagedKind, id = '') => pipelines[kind].get(id)?.pipe ?? ''

/** Where a deal or a project stands; nothing when its stage is gone. */
export function stageOf(kind: StagedKind, id: string | undefined) {
  for (const { lines } of pipelines[kind].find()) {
    const stage = lines.find(line => line._id === id)
    if (stage) return { name: stage.name, percent: (100 * stage.index) / lines.length }
  }
}

export const pipelineChoices = (kind: StagedKind): Choice[] =>
  pipelinesOf(kind).map(({ _id, pipe }) => ({ value: _id, label: pipe }))

/** The stages of one pipeline, or of all while none is chosen. */
export const stageChoices = (kind: StagedKind, pipeline?: string): Choice[] =>
  pipelinesOf(kind)
    .filter(({ _id }) => !pipeline || _id === pipeline)
    .flatMap(({ pipe, lines }) =>
      lines.toSorted((a, b) => a.index - b.index).map(({ _id, name }) => ({ value: _id, label: name, group: pipe })),
    )
