import { Pipelines, PlanningPipelines } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import type { Choice } from 'client/ui/SelectField'
import type { PlanningPipelineRecord } from 'model/deals/pipelines'
import type { StagedKind } from 'model/record/recordKinds'
import { byIndex } from 'model/staged/staged'

const pipelines = { deal: Pipelines, project: PlanningPipelines }

/** Where they are set up. */
export const pipelineSettings = {
  deal: '/settings/sales?path=pipelineLead',
  project: '/settings/sales?path=pipelineProject',
} as const

export const usePipelines = (kind: StagedKind) =>
  useSubscription(kind === 'deal' ? 'pipelineAll' : 'planningPipelineAll')

export const pipelinesOf = (kind: StagedKind) => pipelines[kind].find({}, { sort: { index: 1 } })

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
    .flatMap(choicesIn)

/**
 * Where a record can go on: no archived stage, but for the one where it stands. Outside scripts read the pipeline of
 * each.
 */
export const openStages = (kind: StagedKind, current?: string): Choice[] =>
  pipelinesOf(kind).flatMap(({ archive, lines, ...pipeline }) =>
    choicesIn({ ...pipeline, lines: lines.filter(line => line._id === current || !(archive || line.archive)) }).map(
      choice => ({ ...choice, ofGroup: { id: pipeline._id, 'data-status': 'hope' in pipeline && !!pipeline.hope } }),
    ),
  )

/** The chosen one says to which pipeline it belongs: headings stand only in the open list. */
export const withPipelineOf = (stage: string, stages: readonly Choice[], isPhone: boolean): Choice[] =>
  stages.map(each => {
    const { value, label, group } = each
    // A phone has no bar of stages: there the stage comes first, so that a long name of its pipeline doesn't hide it.
    return value === stage ? { ...each, label: isPhone ? `${label} · ${group}` : `${group}: ${label}` } : each
  })

const choicesIn = ({ pipe, lines }: Pick<PlanningPipelineRecord, 'pipe' | 'lines'>): Choice[] =>
  lines.toSorted(byIndex).map(({ _id, name }) => ({ value: _id, label: name, group: pipe }))

/** Not everybody who sees the stage of a record sees its pipeline. */
export const pipelineOfStage = (kind: StagedKind, stage: string) =>
  pipelines[kind].find().find(({ lines }) => lines.some(({ _id }) => _id === stage))

/** Whether a deal in this stage says how probable it is. */
export const asksForChance = (stage: string) =>
  Pipelines.find().some(({ hope, lines }) => hope && lines.some(({ _id }) => _id === stage))

/** All that a pipeline has, archived ones too. */
export const stagesIn = (kind: StagedKind, pipeline: string) =>
  (pipelines[kind].get(pipeline)?.lines ?? []).toSorted(byIndex)

/** The way on which a stage lies, in its order. What is not used any more is a part of it for those that have `passed` it. */
export function stagesAround(kind: StagedKind, stage = '', passed: readonly string[] = []) {
  const { lines = [], formerLines = [] } = pipelineOfStage(kind, stage) ?? {}
  const former = formerLines.map(line => ({ ...line, archive: true }))
  return [...lines, ...former]
    .toSorted(byIndex)
    .filter(({ _id, archive }) => !archive || _id === stage || passed.includes(_id))
}
