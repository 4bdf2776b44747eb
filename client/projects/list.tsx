/*
 * Describes the list of projects to the frame that the lists share. The rows come from a
 * subscription, while their number comes from a method of its own. The table and the board each
 * build on a shared view and add the method that belongs to them, and the board also brings its
 * own component.
 */
import { bulkMessages } from 'client/messaging/bulkMessages'
import { useSubscription } from 'client/platform/connection'
import type { ListSpec } from 'client/record/list/listSpec'
import { boardView, countedOn, stagedAmounts, stagedCells, stagedItem, tableView } from 'client/staged/list'
import { projectFieldKeys } from 'model/projects/kind'
import type { ProjectRow } from 'model/projects/projectList'
import { ProjectBoard } from './ProjectBoard'
import { projectSearch } from './search'

/** The list of projects, and the board in its place. */
export const projectList: ListSpec<ProjectRow> = {
  kind: 'project',
  search: projectSearch,
  title: 'projectsAll',
  noneYet: 'project.noneYet',
  // A hook, as it subscribes. The arguments of the page are handed on as they come, so their order
  // has to be the one `getProjects` takes.
  useRows: (...page) => useSubscription('getProjects', ...page),
  countMethod: 'getSearchProjectsCount',
  removeMethod: 'removeProjects',
  removed: 'deletedProjects',
  start: query => countedOn('project', query),
  views: {
    table: { ...tableView, method: 'updateListViewProject' },
    other: { ...boardView('project'), method: 'updateListPipeViewProject', View: ProjectBoard },
  },
  opensRows: true,
  cells: stagedCells,
  amounts: stagedAmounts,
  fields: projectFieldKeys,
  exportMethod: 'prepareExportDataProject',
  ...bulkMessages,
  phoneItem: stagedItem,
}
