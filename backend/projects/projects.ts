/*
 * Gathers what clients can call or subscribe to about projects, joining the answers and feeds of
 * neighbouring modules with its own. Changes of stage and status go to the code for staged
 * records, with `'project'` as the kind. Reopening a project also runs `followOffers` for the
 * deals that name it.
 */
import { Deals } from 'backend/deals/kinds'
import { followOffers } from 'backend/deals/sale'
import { answers, feeds } from 'backend/platform/answers'
import type { Me } from 'backend/platform/me'
import { stagedOf } from 'backend/record/cards'
import { isNameOf, suggestions } from 'backend/record/pickers'
import { changeFailure, close, moveTo, reopen } from 'backend/staged/staged'
import { partOf } from 'model/platform/schema'
import { ProjectLine, ProjectNameRow, projectMethods, projectPublications } from 'model/projects/projectMethods'
import type { CustomerKind } from 'model/record/recordKinds'
import { projectCardAnswers, projectCardFeeds } from './card'
import { Projects } from './kinds'
import { newProjectAnswers } from './newProject'
import { projectListAnswers, projectListFeeds } from './projectList'

export const projectAnswers = answers(projectMethods, {
  ...newProjectAnswers,
  ...projectCardAnswers,
  ...projectListAnswers,
  checkProjectIdandName: (me, id, name) => isNameOf(me, 'project', id, name),
  // The three moves differ only in their options: this one names a pipeline and where the project
  // came from, the next gives the stage alone, and the last adds an order.
  editProjectPlanningPipeline: (me, { pipe, line }, id, from) => moveTo(me, 'project', id, line, { pipe, from }),
  editPlanningPipelineWithClick: (me, id, line) => moveTo(me, 'project', id, line),
  changeProjectLine: (me, id, line, order) => moveTo(me, 'project', id, line, { order }),
  changeProjectStatusCompleted: (me, id, endDay = new Date()) => close(me, 'project', id, { status: true, endDay }),
  // With `isEdit` only the reason and its description are passed on; otherwise the project is
  // closed with the status `false`.
  changeProjectStatusFailed: (me, id, fail_reason, fail_desc, isEdit) =>
    isEdit
      ? changeFailure(me, 'project', id, fail_reason, fail_desc)
      : close(me, 'project', id, { status: false, fail_reason, fail_desc }),
  changeProjectStatusBack(me, id, seen) {
    // Reopening comes first, so that the deals are followed up after the project has changed. The
    // caller still gets the result of `reopen`.
    const isOpen = reopen(me, 'project', id, seen)
    for (const deal of me.table(Deals).lookUp('project_id', id)) followOffers(me, deal._id)
    return isOpen
  },
})

export const projectFeeds = feeds(projectPublications, {
  ...projectCardFeeds,
  ...projectListFeeds,
  projectNamesOnly: (me, typed) => ({
    project_names: suggestions(me, 'project', typed).map(project => partOf(ProjectNameRow, project)),
  }),
})

/** The projects of a customer, as his card shows them. */
export const projectsOf = (me: Me, record: CustomerKind, id: string) =>
  stagedOf(me, record, id, Projects, 'projects').map(project => partOf(ProjectLine, project))
