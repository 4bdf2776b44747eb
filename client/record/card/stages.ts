import { Pipelines, PlanningPipelines } from 'client/platform/collections'

/** Deals and projects, which both go through the stages of a pipeline. */
export type StagedKind = 'deal' | 'project'

/** Where a deal or a project stands; nothing when its stage is gone. */
export function stageOf(kind: StagedKind, id: string | undefined) {
  const pipelines = kind === 'deal' ? Pipelines.find() : PlanningPipelines.find()
  for (const { lines } of pipelines) {
    const stage = lines.find(line => line._id === id)
    if (stage) return { name: stage.name, percent: (100 * stage.index) / lines.length }
  }
}

export const pipelineName = (kind: StagedKind, id = '') =>
  (kind === 'deal' ? Pipelines.get(id) : PlanningPipelines.get(id))?.pipe ?? ''
