/*
 * Draws one column as a drop target with its cards as list items, and makes the column and each
 * card draggable when the board allows it. It holds no drag state of its own: the board passes in
 * which card is held and where it would land, and the column turns that into an open slot among
 * its cards. What it hands back goes through the drag data: `place` names the column under the
 * pointer, while `card` or `column` tells the board's monitor what is being carried. Both carry
 * the board's element, which the monitor and the columns compare, so that a drag from another
 * board is ignored.
 */
import { combine } from '@atlaskit/pragmatic-drag-and-drop/combine'
import { draggable, dropTargetForElements } from '@atlaskit/pragmatic-drag-and-drop/element/adapter'
import { IconGripVertical } from '@tabler/icons-react'
import { aimedAt } from 'client/platform/hand'
import { t } from 'client/platform/texts'
import { liftedCopy } from 'client/ui/liftedCopy'
import { observer } from 'mobx-react-lite'
import { memo, type ReactNode, useEffect, useRef } from 'react'
import { type Move, type Placed, steps, without } from './arrange'
import styles from './KanbanBoard.module.css'
import { useKeptPlace } from './useKeptPlace'

export interface BoardColumn {
  _id: string
  name: string
  /** What its cards add up to. */
  summary?: ReactNode
  /** Stands below the last card. */
  end?: ReactNode
}

export type Draw = (card: Placed) => ReactNode

interface KanbanColumnProps {
  column: BoardColumn
  cards: readonly Placed[]
  draw: Draw
  board: { current: HTMLElement | null }
  places: Map<string, number> | undefined
  canDrag: boolean
  /** The id of the card that somebody holds, where it is one of these. */
  held: string | undefined
  /** Where a held card would land: so many others stand above it. */
  gap: number | undefined
  /**
   * Pixel height of the held card, measured when it was picked up, so the slot is as tall as the
   * card.
   */
  gapHeight: number | undefined
  moves: readonly Move[]
  canOrder: boolean
  /**
   * Where it is undefined, the button that moves the column by keyboard is not drawn.
   */
  onStep: ((column: string, step: 1 | -1) => void) | undefined
}

/** A stage with its cards; it can be dragged to another place itself. */
export const KanbanColumn = observer(function KanbanColumn(props: KanbanColumnProps) {
  const { column, cards, draw, board, places, canDrag, held, gap, gapHeight, moves, canOrder, onStep } = props
  const { _id, name, summary, end } = column
  const element = useRef<HTMLElement>(null)
  const head = useRef<HTMLElement>(null)
  const list = useRef<HTMLUListElement>(null)
  const onScroll = useKeptPlace(list, 'scrollTop', places, _id)
  useEffect(() => {
    const target = dropTargetForElements({
      element: element.current!,
      canDrop: ({ source }) => source.data.board === board.current,
      getData: () => ({ place: _id }),
    })
    // Without ordering, the cleanup of the drop target alone is the effect's cleanup; otherwise
    // `combine` joins both.
    if (!canOrder) return target
    const order = draggable({
      element: element.current!,
      dragHandle: head.current!,
      getInitialData: () => ({ board: board.current, column: _id }),
    })
    return combine(target, order)
  }, [_id, canOrder])

  // `gap` counts only the other cards, so the held one must be taken out before indexing. With A,
  // B, C and B held, gap 0 puts the slot above A, while gap 2 is past the end of A, C, leaves
  // `before` undefined and puts the slot last.
  const others = held === undefined ? cards : without(cards, held)
  const before = gap === undefined ? undefined : others[gap]?._id
  // Where the card came from there is a place for it already.
  const from = cards.findIndex(card => card._id === held)
  // Equal numbers mean an unchanged order: B of A, B, C has index 1, and gap 1 also has just A
  // above it. For a card from another column `from` is -1, which no gap matches, so the slot is
  // shown.
  const isBack = gap !== undefined && gap === from
  const slot = gap !== undefined && !isBack && (
    <li key="gap" ref={showSlot} className={styles.slot} style={{ height: gapHeight }} aria-hidden />
  )
  return (
    <section ref={element} className={`kanban-board ${styles.column}`} data-id={_id} aria-label={name}>
      <header
        ref={head}
        className={`kanban-board-header block_name_stage ${styles.head}`}
        data-drags={canOrder || undefined}
      >
        <h2 className={`kanban-title-board name_stage ${styles.stage}`}>{name}</h2>
        <div className={`font-size-12 kanban-title-board ${styles.summary}`}>{summary}</div>
        {onStep && (
          <button
            type="button"
            className={styles.handle}
            title={t('board.moveStage')}
            aria-label={`${t('board.moveStage')}: ${name}`}
            onKeyDown={event => {
              // Keys without a sideways step give 0 and do nothing. The board's own key handler
              // skips this press, since the button is not inside a `.kanban-item`.
              const { aside } = steps[event.key] ?? { aside: 0 }
              if (aside) onStep(_id, aside as 1 | -1)
            }}
          >
            <IconGripVertical />
          </button>
        )}
      </header>
      <ul ref={list} className={`kanban-drag card_stage ${styles.cards}`} onScroll={onScroll}>
        {cards.flatMap(card => [
          card._id === before && slot,
          <Item
            key={card._id}
            card={card}
            draw={draw}
            board={board}
            canDrag={canDrag}
            state={card._id !== held ? undefined : isBack ? 'back' : 'away'}
            isSent={moves.some(({ id }) => id === card._id)}
          />,
        ])}
        {before === undefined && slot}
        {end && <li className={styles.end}>{end}</li>}
      </ul>
    </section>
  )
})

/** The keyboard can lead to a place that is not in view. */
const showSlot = (slot: HTMLElement | null) => slot?.scrollIntoView({ block: 'nearest', inline: 'nearest' })

interface ItemProps {
  card: Placed
  draw: Draw
  board: { current: HTMLElement | null }
  canDrag: boolean
  /** It is held: over its own place, or elsewhere. */
  state: 'back' | 'away' | undefined
  /** Its move is still to be stored. */
  isSent: boolean
}

/**
 * Since `memo` compares props, a moving gap redraws only cards whose `state` changes, provided
 * `card`, `draw` and `board` keep their identity.
 */
const Item = memo(function Item({ card, draw, board, canDrag, state, isSent }: ItemProps) {
  const { _id } = card
  const item = useRef<HTMLLIElement>(null)
  useEffect(() => {
    if (!canDrag) return
    return draggable({
      element: item.current!,
      // A drag begins only if what `aimedAt` finds for the pointer lies within this card.
      canDrag: ({ element, input }) => element.contains(aimedAt({ target: element, ...input })),
      getInitialData: () => ({ board: board.current, card: _id }),
      onGenerateDragPreview: liftedCopy,
    })
  }, [_id, canDrag])
  return (
    <li
      ref={item}
      className={`kanban-item panel-default ${styles.card}`}
      data-eid={_id}
      data-held={state}
      aria-busy={isSent || undefined}
    >
      {draw(card)}
    </li>
  )
})
