import type { OtherViewProps } from 'client/record/list/listSpec'
import { BoardPage, type BoardSpec } from 'client/staged/board/BoardPage'
import { observer } from 'mobx-react-lite'
import type { DealCard } from 'model/deals/dealList'

export const dealBoard: BoardSpec<DealCard> = {
  kind: 'deal',
  title: 'menu.leads',
  counted: 'dashboard.sozlesme',
  feed: 'kanbanLead',
  methods: { move: 'changeLeadLine', order: 'changeLinesIndex', choosePipeline: 'changeSavedPipeUserTable' },
}

/** The board of deals. */
export const DealBoard = observer(function DealBoard(props: OtherViewProps) {
  return <BoardPage spec={dealBoard} {...props} />
})
