/*
 * Declares what the list and the board of projects can ask for: methods count, remove, export and
 * order stages, while publications bring pages of rows and the board. Searches, pages and exports
 * are all built for the kind 'project'.
 */
import { method, publication } from 'model/platform/contract'
import { searchOf } from 'model/record/criteria'
import { exportOf } from 'model/record/exports'
import { pageArgs, Selected } from 'model/record/lists'
import { boardOf, orderStages } from 'model/staged/boards'
import { type BoardCard, stagedRow } from 'model/staged/rows'
import { z } from 'zod'

/**
 * Goes into both the list row and the board, so a change here reaches both. A row without a name
 * still passes.
 */
const named = { projectname: z.string().optional() }

/** A project as the list shows it. */
export const ProjectRow = z.object({ ...stagedRow, ...named })
export type ProjectRow = z.infer<typeof ProjectRow>

/** What a board shows of a project. */
export type ProjectCard = BoardCard & Pick<ProjectRow, 'projectname'>

export const projectListMethods = {
  getSearchProjectsCount: method([searchOf('project').optional()], z.number()),
  /** Gives back how many are gone. */
  removeProjects: method([Selected], z.number()),
  prepareExportDataProject: exportOf('project'),
  changePlanningLinesIndex: orderStages,
}

export const projectListPublications = {
  getProjects: publication(pageArgs('project'), { all_projects: ProjectRow }),
  kanbanProject: boardOf('project', named),
}
