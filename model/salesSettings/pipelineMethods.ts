import { PipelineRecord, PlanningPipelineRecord, Stage } from 'model/deals/pipelines'
import { done, method } from 'model/platform/contract'
import { Id, Ids, OwnId, record } from 'model/platform/schema'
import { EntryName } from 'model/record/entryMethods'
import { z } from 'zod'

const name = { _id: OwnId, pipe: EntryName }

/** What a form says of a pipeline; its id comes along, so that one that is sent twice is stored once. */
const PlanningPipelineEntry = record(name)
export const PipelineEntry = record({ ...name, hope: PipelineRecord.shape.hope })

const PlanningStageEntry = record({ _id: OwnId, name: EntryName })
export const StageEntry = PlanningStageEntry.extend({ percentage: Stage.shape.percentage })

/** So many open records stand there, which no board shows while it is archived. */
const offBoard = z.number()
const archive = method([Id, PlanningPipelineRecord.shape.archive], offBoard)
const archiveStage = method([Id, Id, PlanningPipelineRecord.shape.archive], offBoard)
const remove = method([Id], done)
const removeStage = method([Id, Id], done)
/** All ids in their new order. */
const order = method([Ids], done)
const orderStages = method([Id, Ids], done)

/** Deals and projects go through pipelines of their own, which are set up alike. */
export const pipelineMethods = {
  addPipe: method([PipelineEntry], done),
  editPipeline: method([PipelineEntry], done),
  archivePipe: archive,
  deletePipeline: remove,
  updatePipeIndex: order,
  addLine: method([StageEntry, Id], done),
  editLine: method([StageEntry, Id], done),
  archiveLine: archiveStage,
  deleteLine: removeStage,
  updateLinesIndex: orderStages,

  addPlanningPipe: method([PlanningPipelineEntry], done),
  editPlanningPipeline: method([PlanningPipelineEntry], done),
  archivePlanningPipe: archive,
  deletePlanningPipeline: remove,
  updatePlanningPipeIndex: order,
  addPlanningLine: method([PlanningStageEntry, Id], done),
  editPlanningLine: method([PlanningStageEntry, Id], done),
  archivePlanningLine: archiveStage,
  deletePlanningLine: removeStage,
  updatePlanningLinesIndex: orderStages,
}
