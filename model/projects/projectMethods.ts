/*
 * Joins the contract of projects into one map of methods and one of publications, out of the parts
 * for new projects, the card and the list. What moves a project between stages or closes it is
 * added here, mostly from definitions that staged records share.
 */
import { done, method, publication } from 'model/platform/contract'
import { Id } from 'model/platform/schema'
import { isNameOf, nameOnly, Typed } from 'model/record/pickers'
import { fail, reopen, toNextStage, toPlace, toStage } from 'model/staged/methods'
import { progress } from 'model/staged/staged'
import { z } from 'zod'
import { newProjectMethods } from './newProject'
import { projectCardMethods, projectCardPublications } from './projectCard'
import { projectListMethods, projectListPublications } from './projectList'
import { ProjectRecord } from './projects'

/** Where a project of a customer stands. */
export const ProjectLine = ProjectRecord.pick(progress).partial().extend({ _id: Id, projectname: z.string() })
export type ProjectLine = z.infer<typeof ProjectLine>

/**
 * Not partial, unlike ProjectLine: a picked field that ProjectRecord requires must be there.
 */
export const ProjectNameRow = ProjectRecord.pick({ ...nameOnly, projectname: true })
export type ProjectNameRow = z.infer<typeof ProjectNameRow>

/**
 * The parts are spread first, so a key written below them would silently replace one of the same
 * name.
 */
export const projectMethods = {
  ...newProjectMethods,
  ...projectCardMethods,
  ...projectListMethods,
  checkProjectIdandName: isNameOf,
  editProjectPlanningPipeline: toStage,
  editPlanningPipelineWithClick: toNextStage,
  changeProjectLine: toPlace,
  /** The project, and the day when it was not just now. */
  changeProjectStatusCompleted: method([Id, z.date().optional()], done),
  changeProjectStatusFailed: fail,
  changeProjectStatusBack: reopen,
}

export const projectPublications = {
  ...projectCardPublications,
  ...projectListPublications,
  projectNamesOnly: publication([Typed], { project_names: ProjectNameRow }),
}
