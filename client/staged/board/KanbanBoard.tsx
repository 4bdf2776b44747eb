import { dropTargetForElements, monitorForElements } from '@atlaskit/pragmatic-drag-and-drop/element/adapter'
import type { DragLocation } from '@atlaskit/pragmatic-drag-and-drop/types'
import { VisuallyHidden } from '@mantine/core'
import { IconCircleCheck, IconCircleX } from '@tabler/icons-react'
import { useMedia } from 'client/platform/device'
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { useDragScroll } from 'client/ui/useDragScroll'
import { observer } from 'mobx-react-lite'
import {
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useCallback,
  useEffect,
  useId,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { arrange, type Move, type Placed, type Step, steps, without } from './arrange'
import styles from './KanbanBoard.module.css'
import { type BoardColumn, type Draw, KanbanColumn } from './KanbanColumn'
import { useKeptPlace } from './useKeptPlace'

/** Where cards can be dropped besides the columns. It is there while somebody holds one. */
export interface BoardZone {
  /** The id of its element; outside scripts know its place by `dataId`. */
  id: string
  dataId: string
  name: string
  outcome: 'won' | 'lost'
}

interface KanbanBoardProps<Card extends Placed> {
  label: string
  columns: readonly BoardColumn[]
  /** They come in the order in which they stand in their columns. */
  cards: readonly Card[]
  /** Draws a card of plain elements, since there are a thousand; its first link is where the keyboard stands. */
  draw(card: Card): ReactNode
  nameOf(card: Card): string
  /** How far it and each column have been scrolled: whoever comes back finds it so again. */
  places?: Map<string, number>
  /** Others are on their way. */
  isChanging?: boolean
  zones?: readonly BoardZone[]
  /** Stores a move. Until it has ended the card stays where it was put; then it stands where the data say. */
  onMove?(card: Card, to: string, order: string[]): Promise<unknown>
  onZone?(card: Card, zone: BoardZone): void
  /** Stores another order of the columns. */
  onOrder?(order: string[]): Promise<unknown>
}

/** A card that is on its way, by the pointer or by the keyboard. */
interface Held {
  id: string
  /** The card as it was picked up: colleagues may close or delete it meanwhile. */
  card: Placed
  isByKeys: boolean
  height: number
  /** The column or zone that it would land in; nothing where it would go back. */
  to?: string
  /** How many other cards would stand above it. */
  index: number
}

/** Cards in columns, to be dragged from one to another or moved with the keyboard. */
export const KanbanBoard = observer(function KanbanBoard<Card extends Placed>(props: KanbanBoardProps<Card>) {
  const { label, cards, draw, nameOf, places, isChanging, zones = [], onMove, onZone, onOrder } = props
  const board = useRef<HTMLDivElement>(null)
  const helpId = useId()
  const dragScroll = useDragScroll()
  const onScroll = useKeptPlace(board, 'scrollLeft', places, 'board')
  // A finger that wants to scroll must not carry a card away.
  const canDrag = useMedia('(min-width: 701px) and (pointer: fine)')
  const [moves, setMoves] = useState<readonly Move[]>([])
  const [order, setOrder] = useState<readonly string[]>()
  const [held, setHeld] = useState<Held>()
  const [said, say] = useState('')
  const focused = useRef<string>(undefined)

  // While a card is dragged, only the columns that it leaves or enters are drawn again.
  const columns = useMemo(
    () => order?.flatMap(id => props.columns.find(({ _id }) => _id === id) ?? []) ?? props.columns,
    [order, props.columns],
  )
  const lists = useMemo(() => arrange(columns, cards, moves), [columns, cards, moves])
  const cardOf = (id: string) => cards.find(({ _id }) => _id === id)
  const columnOf = (id: string) => [...lists].find(([, list]) => list.some(({ _id }) => _id === id))?.[0] ?? ''
  const hasZones = !!held && !!onZone && zones.length > 0
  const nameOfPlace = (id: string) =>
    [...columns, ...zones.map(zone => ({ ...zone, _id: zone.id }))].find(({ _id }) => _id === id)?.name ?? ''

  function drop({ id, card: pickedUp, isByKeys, to, index }: Held) {
    setHeld(undefined)
    if (!to) return
    // Where it is gone, the back-end says what has become of it.
    const card = cardOf(id) ?? (pickedUp as Card)
    const zone = zones.find(({ id }) => id === to)
    if (zone) return onZone?.(card, zone)
    const ids = (lists.get(to) ?? []).map(({ _id }) => _id)
    const order = ids.filter(each => each !== id).toSpliced(index, 0, id)
    if (!onMove || order.join() === ids.join()) return
    const move = { id, to, order }
    setMoves(moves => [...moves, move])
    void onMove(card, to, order).finally(() => {
      // A dialog that has asked for more gives the focus back to the card, which may be in another column by then.
      if (isByKeys && !document.activeElement?.closest('main')) focused.current = id
      setMoves(moves => moves.filter(each => each !== move))
    })
  }

  function reorder(order: string[]) {
    setOrder(order)
    void onOrder?.(order).finally(() => setOrder(undefined))
  }

  // Keyboard

  function lift(id: string, item: HTMLElement) {
    const to = columnOf(id)
    setHeld({
      id,
      card: cardOf(id)!,
      isByKeys: true,
      height: item.offsetHeight,
      to,
      index: lists.get(to)!.findIndex(({ _id }) => _id === id),
    })
    say(`${t('board.lifted', { name: nameOf(cardOf(id)!) })} ${t('board.keys')}`)
  }

  function carry(held: Held, key: string) {
    const places = [...columns.map(({ _id }) => _id), ...(onZone ? zones.map(({ id }) => id) : [])]
    const room = (id: string) => without(lists.get(id) ?? [], held.id).length
    const step = steps[key]!
    const to = places[places.indexOf(held.to!) + step.aside] ?? held.to!
    const index = Math.max(0, Math.min(room(to), held.index + step.down))
    setHeld({ ...held, to, index })
    say(
      lists.has(to)
        ? t('board.place', { stage: nameOfPlace(to), place: index + 1, of: room(to) + 1 })
        : nameOfPlace(to),
    )
  }

  function focusNext(id: string, { aside, down }: Step) {
    const column = columns.findIndex(({ _id }) => _id === columnOf(id))
    const index = lists.get(columns[column]!._id)!.findIndex(({ _id }) => _id === id)
    const target = lists.get(columns[column + aside]?._id ?? '') ?? []
    const next = target[Math.min(index + down, target.length - 1)]
    if (next) linkOf(board.current!, next._id)?.focus()
  }

  function onKeyDown(event: KeyboardEvent) {
    const { key, altKey, ctrlKey, metaKey } = event
    const item = (event.target as Element).closest<HTMLElement>('.kanban-item')
    const id = item?.dataset.eid
    if (!item || !id || altKey || ctrlKey || metaKey) return
    if (held?.isByKeys) {
      if (key in steps) carry(held, key)
      else if (key === ' ' || key === 'Enter') {
        focused.current = id
        say(t('board.dropped', { stage: nameOfPlace(held.to!) }))
        drop(held)
      } else if (key === 'Escape' || key === 'Tab') {
        setHeld(undefined)
        say(t('board.back'))
        if (key === 'Tab') return
      } else return
      event.stopPropagation()
    } else if (key in steps) focusNext(id, steps[key]!)
    else if (key === ' ' && onMove) lift(id, item)
    else return
    event.preventDefault()
  }

  // A colleague has closed or deleted what the keyboard holds: there is nothing to put down.
  const isGone = held?.isByKeys && !cardOf(held.id)
  useEffect(() => {
    if (isGone) setHeld(undefined)
  }, [isGone])

  // In its new column a card is another element.
  useLayoutEffect(() => {
    if (!focused.current) return
    linkOf(board.current!, focused.current)?.focus()
    focused.current = undefined
  })

  // Pointer

  const latest = useRef({ drop, reorder, columns, held, cardOf })
  latest.current = { drop, reorder, columns, held, cardOf }
  useEffect(() => {
    const element = board.current!
    const order = () => latest.current.columns.map(({ _id }) => _id)
    return monitorForElements({
      canMonitor: ({ source }) => source.data.board === element,
      onDragStart({ source }) {
        const { card } = source.data as Dragged
        if (!card) return setOrder(order())
        const { offsetHeight: height } = source.element as HTMLElement
        setHeld({ id: card, card: latest.current.cardOf(card)!, isByKeys: false, height, index: 0 })
      },
      onDrag({ source, location: { current } }) {
        const { card, column } = source.data as Dragged
        const aim = aimOf(current, card)
        if (card) setHeld(held => (!held || isSameAim(held, aim) ? held : { ...held, ...aim }))
        else if (aim.to && aim.to !== column) setOrder(order => order && moved(order, column!, order.indexOf(aim.to!)))
      },
      onDrop({ source, location: { current } }) {
        const { card } = source.data as Dragged
        const { held } = latest.current
        // Whoever is quick lets go before the board was drawn again.
        if (card && held) latest.current.drop({ ...held, ...aimOf(current, card) })
        else if (current.dropTargets.length > 0) latest.current.reorder(order())
        else setOrder(undefined)
      },
    })
  }, [])

  const stepColumn = useCallback((id: string, step: 1 | -1) => {
    const ids = latest.current.columns.map(({ _id }) => _id)
    const index = ids.indexOf(id) + step
    if (index in ids) latest.current.reorder([...moved(ids, id, index)])
  }, [])

  return (
    <>
      <section
        ref={board}
        id="kanban"
        className={`kanban-container block_card ${styles.board}`}
        aria-label={label}
        aria-describedby={helpId}
        aria-busy={isChanging || undefined}
        data-zones={hasZones || undefined}
        onKeyDown={onKeyDown}
        onFocus={showWhole}
        onClick={follow}
        {...dragScroll}
        onScroll={onScroll}
      >
        {columns.map(column => (
          <KanbanColumn
            key={column._id}
            column={column}
            cards={lists.get(column._id)!}
            draw={draw as Draw}
            board={board}
            places={places}
            canDrag={canDrag && !!onMove}
            held={held && lists.get(column._id)!.some(({ _id }) => _id === held.id) ? held.id : undefined}
            gap={held?.to === column._id ? held.index : undefined}
            gapHeight={held?.to === column._id ? held.height : undefined}
            moves={moves}
            onStep={onOrder && stepColumn}
            canOrder={canDrag && !!onOrder}
          />
        ))}
      </section>
      {hasZones && (
        <div className={`footer-panel ${styles.zones}`}>
          {zones.map(zone => (
            <Zone key={zone.id} zone={zone} isTarget={held.to === zone.id} />
          ))}
        </div>
      )}
      <VisuallyHidden id={helpId}>{onMove && t('board.help')}</VisuallyHidden>
      <VisuallyHidden role="status">{said}</VisuallyHidden>
    </>
  )
})

/** The keyboard leads to cards that are half in view; a click must not move what it hits. */
function showWhole({ target }: FocusEvent<HTMLElement>) {
  if (target.matches(':focus-visible'))
    target.closest('.kanban-item')?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
}

/** The links of a thousand cards are plain ones. */
function follow(event: MouseEvent) {
  const link = (event.target as Element).closest('a')
  const opensElsewhere = event.ctrlKey || event.metaKey || event.shiftKey || event.altKey
  if (!link?.getAttribute('href')?.startsWith('/') || opensElsewhere) return
  event.preventDefault()
  void go(link.pathname)
}

const linkOf = (board: HTMLElement, id: string) => board.querySelector<HTMLElement>(`[data-eid="${CSS.escape(id)}"] a`)

/** What the pointer carries: one of both. */
interface Dragged extends Record<string, unknown> {
  card?: string
  column?: string
}

type Aim = Pick<Held, 'to' | 'index'>
const isSameAim = (a: Aim, b: Aim) => a.to === b.to && a.index === b.index

function aimOf({ dropTargets: [target], input }: DragLocation, card: string | undefined): Aim {
  const to = target?.data.place as string | undefined
  return { to, index: target && card ? cardsAbove(target.element, card, input.clientY) : 0 }
}

const moved = (ids: readonly string[], id: string, index: number) =>
  index < 0 ? ids : ids.filter(each => each !== id).toSpliced(index, 0, id)

/** The other cards whose middle lies above the pointer. */
function cardsAbove(column: Element, held: string, y: number): number {
  const others = [...column.querySelectorAll<HTMLElement>('.kanban-item')].filter(({ dataset }) => dataset.eid !== held)
  return others.filter(item => {
    const { top, height } = item.getBoundingClientRect()
    return top + height / 2 < y
  }).length
}

const Zone = observer(function Zone({ zone, isTarget }: { zone: BoardZone; isTarget: boolean }) {
  const { id, dataId, name, outcome } = zone
  const Icon = outcome === 'won' ? IconCircleCheck : IconCircleX
  const element = useRef<HTMLDivElement>(null)
  useEffect(() => dropTargetForElements({ element: element.current!, getData: () => ({ place: id }) }), [id])
  return (
    <div data-id={dataId}>
      <div
        ref={element}
        id={id}
        className={`lead-actions ${styles.zone}`}
        data-id={dataId}
        data-outcome={outcome}
        data-target={isTarget || undefined}
      >
        <span className={`${id} kanban-drag ${styles.outcome}`}>
          <Icon size={18} />
          {name}
        </span>
      </div>
    </div>
  )
})
