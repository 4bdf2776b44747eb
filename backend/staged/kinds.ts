import { kind } from 'backend/platform/kinds'
import type { PipelineRecord, PlanningPipelineRecord } from 'model/deals/pipelines'

/** The stage where a deal or a project stands, as long as it is open. */
export const openIn = ({ line, status }: { line: string; status: boolean | null }) => (status === null ? [line] : [])

/** What deals and projects say in several fields together. */
export const ofStaged = [
  ['pipe', 'line', 'lineDates'],
  ['budget', 'currency'],
]

export const Pipelines = kind<PipelineRecord>('pipeline')
export const PlanningPipelines = kind<PlanningPipelineRecord>('planningPipeline')
