/*
 * Connects the list, board and export of projects with the code for records in general. Two
 * descriptions say how a project becomes a table row or a board card. The answers and feeds add
 * the kind or a description and pass the request on; rights are not checked here but left to the
 * functions called.
 */
import { answers, feeds } from 'backend/platform/answers'
import { exportOf } from 'backend/record/exports'
import { countOf, pageOf, type RecordList } from 'backend/record/lists'
import { removeRecords } from 'backend/record/removal'
import { boardOf, orderStages } from 'backend/staged/boards'
import { cardCells, openFirstOrder, stagedCells } from 'backend/staged/rows'
import { projectFieldKeys } from 'model/projects/kind'
import {
  type ProjectCard,
  type ProjectRow,
  projectListMethods,
  projectListPublications,
} from 'model/projects/projectList'
import { openFirst } from 'model/staged/rows'

const projectList: RecordList<'project', ProjectRow> = {
  kind: 'project',
  orders: { [openFirst]: openFirstOrder },
  // The name comes after the shared cells, so it wins where both have a `projectname`.
  row: (project, names) => ({ ...stagedCells('project', project, names), projectname: project.projectname }),
}

export const projectCards: RecordList<'project', ProjectCard> = {
  kind: 'project',
  row: (project, names) => ({ ...cardCells('project', project, names), projectname: project.projectname }),
}

export const projectListAnswers = answers(projectListMethods, {
  getSearchProjectsCount: (me, search) => countOf(me, 'project', search),
  removeProjects: (me, ids) => removeRecords(me, 'project', ids),
  // Export and `getProjects` use the same description, so a change to it reaches both.
  prepareExportDataProject: (me, request) => exportOf(me, projectList, projectFieldKeys, request),
  changePlanningLinesIndex: (me, pipeline, order) => orderStages(me, 'project', pipeline, order),
})

export const projectListFeeds = feeds(projectListPublications, {
  getProjects: (me, ...page) => ({ all_projects: pageOf(me, projectList, ...page) }),
  kanbanProject: (me, ...board) => boardOf(me, projectCards, ...board),
})
