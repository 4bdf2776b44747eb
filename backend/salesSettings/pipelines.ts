/*
 * Builds one set of calls for pipelines and their stages, and uses it twice, for deals and for
 * projects. Changes to stages run through changeStages, which sorts, changes and renumbers them,
 * while number does the same service for the pipelines themselves. Deleting is refused while
 * records still stand in the pipeline or stage; archiving is allowed and returns how many open
 * ones are affected.
 */
import { keepCounted } from 'backend/dashboards/widgets'
import { Deals } from 'backend/deals/kinds'
import { answers } from 'backend/platform/answers'
import type { Kind } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { Projects } from 'backend/projects/kinds'
import { happened } from 'backend/record/happened'
import { Pipelines, PlanningPipelines } from 'backend/staged/kinds'
import { CallError } from 'live/CallError'
import type { Document } from 'live/selector'
import { PipelineRecord, PlanningPipelineRecord } from 'model/deals/pipelines'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean } from 'model/platform/schema'
import { inOrder } from 'model/record/inOrder'
import { pipelineMethods } from 'model/salesSettings/pipelineMethods'
import { byIndex } from 'model/staged/staged'
import type { z } from 'zod'

type Stages = PlanningPipelineRecord['lines']
type NewStage = Omit<Stages[number], 'index' | 'archive'>

/**
 * All that differs between deals and projects. The two last texts are the error codes for a
 * refused deletion.
 */
interface PipelineFacts {
  kind: Kind<PlanningPipelineRecord>
  schema: z.ZodType<PlanningPipelineRecord> & z.ZodObject
  /** What goes through such pipelines. */
  records: Kind<Document>
  pipelineInUse: string
  stageInUse: string
}

/** Setting up the pipelines of one kind of record. Places are always 1 to n, without gaps. */
function pipelinesFor({ kind, schema, records, pipelineInUse, stageInUse }: PipelineFacts) {
  const all = (me: Me) => me.find(kind, {}, { sort: { index: 1 } })

  function number(me: Me, pipelines: readonly PlanningPipelineRecord[]): true {
    // Writes only the pipelines whose place is wrong: after the second of three is removed, the
    // third goes from 3 to 2 and the first is left alone.
    for (const [at, { _id, index }] of pipelines.entries())
      if (index !== at + 1) me.change(kind, _id, { index: at + 1 })
    return true
  }

  function changeStages(me: Me, id: string, change: (stages: Stages) => Stages): true {
    const { lines } = me.needs('settings', 'show').wants(kind, id)
    const stages = change(lines.toSorted(byIndex))
    // Places come from the order of the returned list alone, so whatever index a change puts into
    // a stage is overwritten here.
    return me.change(kind, id, { lines: stages.map((stage, index) => ({ ...stage, index: index + 1 })) })
  }

  function changeStage(me: Me, id: string, stageId: string, changes: Partial<Stages[number]>): true {
    return changeStages(me, id, stages => {
      // Without this an unknown stage would pass as a successful change that did nothing.
      if (!stages.some(({ _id }) => _id === stageId)) throw new CallError(TolvanErrorReasons.noObjectFound)
      return stages.map(stage => (stage._id === stageId ? { ...stage, ...changes } : stage))
    })
  }

  /** Records that the person does not see count too: they would stand nowhere. */
  function checkUnused(me: Me, field: 'pipe' | 'line', id: string, refusal: string) {
    if (me.table(records).lookUp(field, id).length > 0) throw new CallError(refusal)
  }

  // Adds up the lookups under openIn for each stage, past the rights of the person, like
  // checkUnused.
  const openIn = (me: Me, stages: readonly { _id: string }[]) =>
    stages.reduce((count, { _id }) => count + me.table(records).lookUp('openIn', _id).length, 0)

  return {
    add(me: Me, pipeline: Pick<PlanningPipelineRecord, '_id' | 'pipe'>): true {
      me.needs('settings', 'show')
      // A call sent again changes only the fields it brings: the place stays, and no second entry
      // is written.
      if (me.get(kind, pipeline._id)) return me.change(kind, pipeline._id, pipeline)
      // A new pipeline goes to the end: with three there already it gets place 4. This stays free
      // of clashes only because the places have no gaps.
      me.insert(kind, clean(schema, { ...pipeline, index: all(me).length + 1 }) as PlanningPipelineRecord)
      happened(me, { type: 'pipe', action: 'add', name: pipeline.pipe })
      return true
    },
    edit: (me: Me, { _id, ...changes }: Pick<PlanningPipelineRecord, '_id' | 'pipe'>) =>
      me.needs('settings', 'show').change(kind, _id, changes),
    archive(me: Me, id: string, archive: boolean): number {
      me.needs('settings', 'show').change(kind, id, { archive })
      // Counted over all stages of the pipeline, as archiving it takes every one of them off the
      // board.
      return openIn(me, me.wants(kind, id).lines)
    },
    remove(me: Me, id: string): true {
      me.needs('settings', 'show').wants(kind, id)
      // The check comes before anything is written, and keepCounted runs while the pipeline still
      // exists.
      checkUnused(me, 'pipe', id, pipelineInUse)
      keepCounted(me, 'pipe', id)
      me.remove(kind, id)
      // Read again after the removal, so the gap that it left is closed.
      return number(me, all(me))
    },
    // Every pipeline is passed on, not only those named, as number gives out places from 1 over
    // the list it gets.
    order: (me: Me, ids: string[]) => number(me.needs('settings', 'show'), inOrder(all(me), ids)),

    addStage(me: Me, stage: NewStage, id: string): true {
      // A stage that this pipeline has already is edited instead, so sending the call twice adds
      // one stage. The id in any other pipeline is refused below.
      const isNew = me.wants(kind, id).lines.every(({ _id }) => _id !== stage._id)
      if (!isNew) return changeStage(me, id, stage._id, stage)
      // A stage alone tells in which pipeline a new record begins.
      if (me.lookUp(kind, 'lines._id', stage._id).length > 0) throw new CallError(TolvanErrorReasons.duplicateKey)
      // The 0 only fills the field. Sorting happens before the change, so the stage stays last and
      // is given the final place.
      changeStages(me, id, stages => [...stages, { ...stage, index: 0, archive: false }])
      happened(me, { type: 'line', action: 'add', name: stage.name })
      return true
    },
    editStage: (me: Me, stage: NewStage, id: string) => changeStage(me, id, stage._id, stage),
    archiveStage(me: Me, id: string, stageId: string, archive: boolean): number {
      changeStage(me, id, stageId, { archive })
      return openIn(me, [{ _id: stageId }])
    },
    removeStage(me: Me, id: string, stageId: string): true {
      // A pipeline that never lost a stage may have no formerLines yet.
      const { lines, formerLines = [] } = me.needs('settings', 'show').wants(kind, id)
      checkUnused(me, 'line', stageId, stageInUse)
      keepCounted(me, 'line', stageId)
      // Between those that it stood between.
      const removed = lines.filter(({ _id }) => _id === stageId).map(stage => ({ ...stage, index: stage.index - 0.5 }))
      // The removed stage is kept apart with half a place: the third of four is stored at 2.5,
      // while the fourth moves up to 3, so it still falls between its old neighbours.
      me.change(kind, id, { formerLines: [...formerLines, ...removed] })
      return changeStages(me, id, stages => stages.filter(({ _id }) => _id !== stageId))
    },
    // Stands on changeStages for the right, the sorting and the new places; only the order is
    // decided here.
    orderStages: (me: Me, id: string, ids: string[]) => changeStages(me, id, stages => inOrder(stages, ids)),
  }
}

/**
 * The cast lets deal pipelines pass through code typed for planning pipelines. The schema remains
 * that of deals, so a new one is still cleaned by its own shape.
 */
const ofDeals = pipelinesFor({
  kind: Pipelines as Kind<PlanningPipelineRecord>,
  schema: PipelineRecord,
  records: Deals,
  pipelineInUse: 'settings.bu_qifda_sozlesme_movcuddur',
  stageInUse: 'settings.bu_merhelede_sozlesme_movcuddur',
})
const ofProjects = pipelinesFor({
  kind: PlanningPipelines,
  schema: PlanningPipelineRecord,
  records: Projects,
  pipelineInUse: 'pipelineHasProjects',
  stageInUse: 'stageHasProjects',
})

/**
 * Both halves name the same ten functions, so a change in pipelinesFor reaches deals and projects
 * alike.
 */
export const pipelineAnswers = answers(pipelineMethods, {
  addPipe: ofDeals.add,
  editPipeline: ofDeals.edit,
  archivePipe: ofDeals.archive,
  deletePipeline: ofDeals.remove,
  updatePipeIndex: ofDeals.order,
  addLine: ofDeals.addStage,
  editLine: ofDeals.editStage,
  archiveLine: ofDeals.archiveStage,
  deleteLine: ofDeals.removeStage,
  updateLinesIndex: ofDeals.orderStages,

  addPlanningPipe: ofProjects.add,
  editPlanningPipeline: ofProjects.edit,
  archivePlanningPipe: ofProjects.archive,
  deletePlanningPipeline: ofProjects.remove,
  updatePlanningPipeIndex: ofProjects.order,
  addPlanningLine: ofProjects.addStage,
  editPlanningLine: ofProjects.editStage,
  archivePlanningLine: ofProjects.archiveStage,
  deletePlanningLine: ofProjects.removeStage,
  updatePlanningLinesIndex: ofProjects.orderStages,
})
