/*
 * Shows the deals or projects behind a dashboard card as a read-only board. useCardBoard
 * subscribes to the records and finds their pipeline; its result is passed on as props to
 * CardBoard, which draws one column for each stage it keeps.
 */
import { dealBoard } from 'client/deals/DealBoard'
import { useStillRows, useSubscription } from 'client/platform/connection'
import { useEntryState } from 'client/platform/entryState'
import { reasonOf } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { projectBoard } from 'client/projects/ProjectBoard'
import { pipelineOfStage, usePipelines } from 'client/record/pipelines'
import type { BoardSpec } from 'client/staged/board/BoardPage'
import { boardColumns } from 'client/staged/board/boardColumns'
import { KanbanBoard } from 'client/staged/board/KanbanBoard'
import { StagedCard } from 'client/staged/board/StagedCard'
import { EmptyState } from 'client/ui/EmptyState'
import { observer } from 'mobx-react-lite'
import { nameOf, type StagedKind } from 'model/record/recordKinds'
import type { BoardStage } from 'model/staged/boards'
import type { BoardCard } from 'model/staged/rows'
import { useCallback } from 'react'
import type { DashboardFilter } from './useDashboardFilter'

/**
 * Ties each kind to its feed and board. The casts let both boards be used through one card type.
 */
const boards = {
  deal: { feed: 'dashboardKanbanLeads', spec: dealBoard as BoardSpec<BoardCard> },
  project: { feed: 'dashboardKanbanProjects', spec: projectBoard as BoardSpec<BoardCard> },
} as const

/** The records of a card in one pipeline: the one that was chosen, or the first where there are any. */
export function useCardBoard(id: string, kind: StagedKind | undefined, { query, pipe }: DashboardFilter) {
  // A hook cannot be skipped, so without a kind the deal pipelines are asked for, though no board
  // feed is named then.
  usePipelines(kind ?? 'deal')
  const board = useSubscription(kind ? boards[kind].feed : false, id, query, pipe || undefined)
  const stages = board.documents<BoardStage>('board_stages')
  // The pipeline is found through the first stage received and not through pipe, so it is also
  // known when no pipeline was chosen.
  return { board, stages, pipeline: kind && pipelineOfStage(kind, stages[0]?._id ?? '') }
}

interface CardBoardProps extends ReturnType<typeof useCardBoard> {
  kind: StagedKind
  currencyName: string
}

/** What a card has counted, stage by stage. One reads here: nothing is moved. */
export const CardBoard = observer(function CardBoard(props: CardBoardProps) {
  const { kind, board, stages, pipeline, currencyName } = props
  const { spec } = boards[kind]
  const { Details } = spec
  useStillRows(board.keepStill, 'all')
  // Kept outside the board below, so the map outlives a board that is replaced for another
  // pipeline.
  const places = useEntryState('board', () => new Map<string, number>())
  const draw = useCallback(
    (card: BoardCard) => (
      <StagedCard kind={kind} card={card} currencyName={currencyName}>
        {Details && <Details card={card} />}
      </StagedCard>
    ),
    [currencyName],
  )
  // The hooks above must run before these returns. An error comes first, so a failed feed shows
  // its reason and not an empty place.
  if (board.error) return <EmptyState text={reasonOf(board.error)} />
  if (!board.ready) return null
  if (!pipeline) return <EmptyState text={t('board.noPipeline')} />
  // An archived stage may still hold what was closed there.
  const isUsed = (id: string) => stages.some(stage => stage._id === id && stage.count > 0)
  // An archived stage with a count of 2 stays, one with 0 goes; a stage that is not archived stays
  // even at 0.
  const lines = pipeline.lines.filter(({ _id, archive }) => !archive || isUsed(_id))
  // The key makes React build a new board when the pipeline changes, so no inner state is carried
  // from one pipeline to the next.
  return (
    <KanbanBoard
      key={pipeline._id}
      label={pipeline.pipe}
      columns={boardColumns(spec, lines, stages, currencyName)}
      cards={board.docs as BoardCard[]}
      draw={draw}
      nameOf={card => nameOf(kind, card)}
      places={places}
      isChanging={board.isChanging}
    />
  )
})
