import type { StagedKind } from 'model/record/recordKinds'

/** What the back-end calls the same steps for deals and for projects. */
export const pipelineFacts = {
  deal: {
    /** "7 deals" */
    counted: 'dashboard.sozlesme',
    add: 'addPipe',
    edit: 'editPipeline',
    archive: 'archivePipe',
    remove: 'deletePipeline',
    order: 'updatePipeIndex',
    addStage: 'addLine',
    editStage: 'editLine',
    archiveStage: 'archiveLine',
    removeStage: 'deleteLine',
    orderStages: 'updateLinesIndex',
    /** Deals may be more or less probable, by their stage and each by itself. */
    hasPercent: true,
  },
  project: {
    counted: 'board.projects',
    add: 'addPlanningPipe',
    edit: 'editPlanningPipeline',
    archive: 'archivePlanningPipe',
    remove: 'deletePlanningPipeline',
    order: 'updatePlanningPipeIndex',
    addStage: 'addPlanningLine',
    editStage: 'editPlanningLine',
    archiveStage: 'archivePlanningLine',
    removeStage: 'deletePlanningLine',
    orderStages: 'updatePlanningLinesIndex',
    hasPercent: false,
  },
} as const satisfies Record<StagedKind, object>
