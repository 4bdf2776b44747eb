import { Id, list, OwnId, record, text } from 'model/platform/schema'
import { z } from 'zod'

const PlanningStage = record({
  _id: OwnId,
  name: text(),
  /** Its place in the pipeline, from 1. */
  index: z.number(),
  archive: z.boolean().default(false),
})

/** A step that deals go through, with the chance of winning there as it was typed. */
export const Stage = PlanningStage.extend({ percentage: text({ min: 0 }).default('') })
export type Stage = z.infer<typeof Stage>

/** The steps of projects. */
export const PlanningPipelineRecord = record({
  _id: OwnId,
  pipe: text(),
  /** Its place among the pipelines, from 1. */
  index: z.number(),
  /** Whoever completes a project here goes on to record what it earned. */
  income: z.boolean().default(false),
  archive: z.boolean().default(false),
  lines: list(PlanningStage).default(() => []),
  /** Stages that were deleted: what has been in them goes on to say so. */
  formerLines: list(PlanningStage).optional(),
})
export type PlanningPipelineRecord = z.infer<typeof PlanningPipelineRecord>

/** The steps of deals. */
export const PipelineRecord = PlanningPipelineRecord.extend({
  /** Deals here may say how probable they are. */
  hope: z.boolean().default(false),
  lines: list(Stage).default(() => []),
})
export type PipelineRecord = z.infer<typeof PipelineRecord>

/** The time that a deal or project spent in one stage; without an end it is still there. */
export const StagePeriod = record({ line_id: Id, sDate: z.date(), eDate: z.date().nullable().default(null) })
export type StagePeriod = z.infer<typeof StagePeriod>
