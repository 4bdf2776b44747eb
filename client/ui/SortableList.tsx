import { combine } from '@atlaskit/pragmatic-drag-and-drop/combine'
import { draggable, dropTargetForElements } from '@atlaskit/pragmatic-drag-and-drop/element/adapter'
import { VisuallyHidden } from '@mantine/core'
import { IconGripVertical } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { liftedCopy } from './liftedCopy'
import styles from './SortableList.module.css'

interface SortableListProps {
  items: readonly { id: string; name: string; content: ReactNode }[]
  /** The item shall stand at this place, counted from 0. */
  onMove(id: string, index: number): void
  /** Its handles stand before the rows and always show; by touch only they drag, so that the page still scrolls. */
  isGripped?: boolean
  /** They are no rows but cards, which lie beside each other too. */
  isGrid?: boolean
  /** For now each keeps its place. */
  isLocked?: boolean
  className?: string
  itemClass?: string
}

/** Things to be put into another order: dragged by mouse, or moved by the arrow keys on their handle. */
export function SortableList(props: SortableListProps) {
  const { items, onMove, isGripped = false, isGrid = false, isLocked = false, className, itemClass = '' } = props
  const list = useRef<HTMLUListElement>(null)
  const [dragged, setDragged] = useState<{ id: string; index: number }>()
  const shown = dragged ? moved(items, dragged) : items
  const [said, setSaid] = useState('')
  const indexOf = (id: string) => shown.findIndex(item => item.id === id)

  function step(id: string, name: string, index: number) {
    if (!(index in items)) return
    onMove(id, index)
    setSaid(t('board.place', { stage: name, place: index + 1, of: items.length }))
  }

  return (
    <>
      <ul ref={list} className={className}>
        {shown.map(({ id, name, content }, index) => (
          <SortableItem
            key={id}
            id={id}
            name={name}
            list={list}
            className={`${isGrid ? styles.card : styles.row} ${itemClass}`}
            isGripped={isGripped}
            isGrid={isGrid}
            isLocked={isLocked}
            isDragged={id === dragged?.id}
            onEnter={source => setDragged({ id: source, index: indexOf(id) })}
            onEnd={isDropped => {
              setDragged(undefined)
              if (isDropped && dragged) onMove(id, dragged.index)
            }}
            onStep={(key, item) => step(id, name, isGrid ? indexBeside(item, key) : index + stepsInRows[key]!)}
          >
            {content}
          </SortableItem>
        ))}
      </ul>
      <VisuallyHidden role="status" className={styles.said}>
        {said}
      </VisuallyHidden>
    </>
  )
}

const canHover = matchMedia('(hover: hover)')

function moved<Item extends { id: string }>(items: readonly Item[], { id, index }: { id: string; index: number }) {
  const item = items.filter(item => item.id === id)
  return items.filter(item => item.id !== id).toSpliced(index, 0, ...item)
}

const stepsInRows: Record<string, number> = { ArrowUp: -1, ArrowDown: 1 }

/** How far one card lies from another on that side; less than nothing where it doesn't. */
const gaps: Record<string, (from: DOMRect, to: DOMRect) => number> = {
  ArrowUp: (from, to) => from.top - to.bottom,
  ArrowDown: (from, to) => to.top - from.bottom,
  ArrowLeft: (from, to) => from.left - to.right,
  ArrowRight: (from, to) => to.left - from.right,
}

/**
 * The place of the next card on that side. Where there is one of the same size it comes first: the moved card then lands
 * exactly there, however the others fill what is left.
 */
function indexBeside(item: Element, key: string): number {
  const from = item.getBoundingClientRect()
  const { left, right, top, bottom, width } = from
  const isAcross = key === 'ArrowLeft' || key === 'ArrowRight'
  const faces = (box: DOMRect) =>
    isAcross ? box.top < bottom && box.bottom > top : box.left < right && box.right > left
  const isOther = (box: DOMRect) => Number(Math.abs(box.width - width) > 1)
  const [next] = [...item.parentElement!.children]
    .map((card, index) => ({ index, box: card.getBoundingClientRect() }))
    .map(card => ({ ...card, gap: gaps[key]!(from, card.box) }))
    .filter(({ box, gap }) => gap >= 0 && faces(box))
    .sort((a, b) => isOther(a.box) - isOther(b.box) || a.gap - b.gap)
  return next?.index ?? -1
}

interface SortableItemProps {
  id: string
  name: string
  list: object
  className: string
  isGripped: boolean
  isGrid: boolean
  isLocked: boolean
  isDragged: boolean
  /** Another item is held over this one. */
  onEnter(source: string): void
  onEnd(isDropped: boolean): void
  onStep(key: string, item: Element): void
  children: ReactNode
}

const SortableItem = observer(function SortableItem(props: SortableItemProps) {
  const { id, name, list, className, isGripped, isGrid, isLocked, isDragged, onStep, children } = props
  const item = useRef<HTMLLIElement>(null)
  const handle = useRef<HTMLButtonElement>(null)
  const latest = useRef(props)
  latest.current = props

  useEffect(() => {
    if (isLocked) return
    const element = item.current!
    return combine(
      draggable({
        element,
        dragHandle: isGripped && !canHover.matches ? handle.current! : undefined,
        getInitialData: () => ({ list, id }),
        onGenerateDragPreview: isGrid ? liftedCopy : undefined,
        onDrop: ({ location }) => latest.current.onEnd(location.current.dropTargets.length > 0),
      }),
      dropTargetForElements({
        element,
        canDrop: ({ source }) => source.data.list === list,
        onDragEnter: ({ source }) => source.data.id !== id && latest.current.onEnter(source.data.id as string),
      }),
    )
  }, [list, id, isGripped, isGrid, isLocked])

  function step(event: KeyboardEvent) {
    if (!(event.key in (isGrid ? gaps : stepsInRows))) return
    event.preventDefault()
    event.stopPropagation()
    onStep(event.key, item.current!)
  }

  const howToMove = t(isGrid ? 'table.moveCard' : 'table.move')
  return (
    <li
      ref={item}
      data-id={id}
      className={className}
      data-dragged={isDragged || undefined}
      data-gripped={isGripped || undefined}
    >
      {children}
      {!isLocked && (
        <button
          ref={handle}
          type="button"
          className={isGrid ? styles.grip : styles.handle}
          title={howToMove}
          aria-label={`${name}: ${howToMove}`}
          onKeyDown={step}
        >
          <IconGripVertical />
        </button>
      )}
    </li>
  )
})
