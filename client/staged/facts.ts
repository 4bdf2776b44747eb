/*
 * Holds what differs between deals and projects on their way through the stages, so that shared
 * code can pick methods, messages and element ids by kind. The interface serves to check the
 * table: `as const satisfies` keeps the literal names, yet both kinds must fill in every entry.
 * Beside it stand the common shape of a record and two tests on it, of which `canGoOn` builds on
 * `isOpen`.
 */
import type { TextKey } from 'client/platform/texts'
import type { MethodTaking } from 'model/api'
import type { StagedKind } from 'model/record/recordKinds'

interface StagedFacts {
  methods: {
    /**
     * The target comes first here and the id second, whereas the other four methods begin with the
     * id.
     */
    toStage: MethodTaking<[to: { pipe: string; line: string }, id: string, from: string]>
    toNextStage: MethodTaking<[id: string, line: string]>
    win: MethodTaking<[id: string, day: Date]>
    fail: MethodTaking<[id: string, reason: string, details: string, isEdit?: boolean]>
    reopen: MethodTaking<[id: string, status: boolean]>
  }
  texts: Record<'moved' | 'won' | 'failed' | 'reopened', TextKey>
  /** Styles, tests and outside scripts know the elements by these. */
  ids: Record<
    'name' | 'budget' | 'saveName' | 'stage' | 'toStage' | 'wonDialog' | 'complete' | 'finish' | 'fail' | 'reopen',
    string
  >
}

/** In what deals and projects differ on their way through the stages. */
export const stagedFacts = {
  deal: {
    methods: {
      toStage: 'editLeadPipeline',
      toNextStage: 'editPipelineWithClick',
      win: 'changeLeadStatusCompleted',
      fail: 'changeLeadStatusFailed',
      reopen: 'changeLeadStatusBack',
    },
    texts: {
      moved: 'lead.merhele_redakte_edildi',
      won: 'lead.sozlesme_ugurla_yetirildi',
      failed: 'lead.sozlesme_ugursuz_yetirildi',
      reopened: 'lead.geri_qaytarildi',
    },
    ids: {
      name: 'lead_name_edit',
      budget: 'lead_budget_edit',
      saveName: 'editable_submit_leadname',
      stage: 'sector_select_lead',
      toStage: 'changePipelineWithClick',
      wonDialog: 'myModalLeadWonDate',
      complete: 'completeLead',
      finish: 'wonLeadWithDate',
      fail: 'failedLead',
      reopen: 'backStatusLead',
    },
  },
  project: {
    methods: {
      toStage: 'editProjectPlanningPipeline',
      toNextStage: 'editPlanningPipelineWithClick',
      win: 'changeProjectStatusCompleted',
      fail: 'changeProjectStatusFailed',
      reopen: 'changeProjectStatusBack',
    },
    texts: {
      moved: 'project.merhele_redakte_edildi',
      won: 'project.sozlesme_ugurla_yetirildi',
      failed: 'project.sozlesme_ugursuz_yetirildi',
      reopened: 'project.geri_qaytarildi',
    },
    ids: {
      name: 'project_name_edit',
      budget: 'project_budget_edit',
      saveName: 'editable_submit_projectname',
      stage: 'sector_select_project',
      toStage: 'changePlanningPipelineWithClick',
      wonDialog: 'myModalProjectWonDate',
      complete: 'completeProject',
      finish: 'wonProjectWithDate',
      fail: 'failedProject',
      reopen: 'backStatusProject',
    },
  },
} as const satisfies Record<StagedKind, StagedFacts>

/** A deal or a project as its card or its board has it. Fields that the person may not see are missing. */
export interface StagedRecord {
  _id: string
  /**
   * Null or missing means open, true won and false lost.
   */
  status?: boolean | null
  /**
   * Ids of the pipeline and, in `line`, of the stage; their names have to be looked up by kind.
   */
  pipe?: string
  line?: string
  lineDates?: { line_id: string; sDate: Date; eDate: Date | null }[]
  endDay?: Date
  formerEndDay?: Date
  fail_reason?: string
  fail_desc?: string
  /**
   * Undefined is not the same as 0: the lists leave out an undefined amount but write a budget of
   * 0.
   */
  budget?: number
  currency?: string
  hasProject?: boolean
  project_id?: string
  project_name?: string
  /** Only projects wait for it. */
  started?: boolean
}

/**
 * The default applies to undefined alone, so a status that is missing, even because the person may
 * not see it, counts as open. Only true and false close a record.
 */
export const isOpen = ({ status = null }: StagedRecord) => status === null

/** A project that was not started stays in its stage. */
export const canGoOn = (kind: StagedKind, record: StagedRecord) =>
  isOpen(record) && (kind === 'deal' || record.started === true)
