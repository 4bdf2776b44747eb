import { BoardPage, type BoardSpec } from 'client/record/board/BoardPage'
import type { OtherViewProps } from 'client/record/list/listSpec'
import { observer } from 'mobx-react-lite'
import type { ProjectCard } from 'model/projects/projectList'

const board: BoardSpec<ProjectCard> = {
  kind: 'project',
  title: 'projectsAll',
  counted: 'board.projects',
  feed: 'kanbanProject',
  methods: {
    move: 'changeProjectLine',
    order: 'changePlanningLinesIndex',
    choosePipeline: 'changeSavedPlanningPipeUserTable',
  },
  settingsPath: '/settings/sales',
}

/** The board of projects. */
export const ProjectBoard = observer(function ProjectBoard(props: OtherViewProps) {
  return <BoardPage spec={board} {...props} />
})
