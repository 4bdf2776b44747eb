import { combine } from '@atlaskit/pragmatic-drag-and-drop/combine'
import { draggable, dropTargetForElements } from '@atlaskit/pragmatic-drag-and-drop/element/adapter'
import { VisuallyHidden } from '@mantine/core'
import { IconGripVertical } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import styles from './SortableList.module.css'

interface SortableListProps {
  items: readonly { id: string; name: string; content: ReactNode }[]
  /** The item shall stand at this place, counted from 0. */
  onMove(id: string, place: number): void
  /** Its handles stand before the rows and always show; by touch only they drag, so that the page still scrolls. */
  isGripped?: boolean
  className?: string
}

/** Rows to be put into another order: dragged by mouse, or moved by the arrow keys on their handle. */
export function SortableList({ items, onMove, isGripped = false, className }: SortableListProps) {
  const list = useRef<HTMLUListElement>(null)
  const [dragged, setDragged] = useState<{ id: string; place: number }>()
  const shown = dragged ? moved(items, dragged) : items
  const [said, setSaid] = useState('')
  const placeOf = (id: string) => shown.findIndex(item => item.id === id)

  function step(id: string, name: string, place: number) {
    if (!(place in items)) return
    onMove(id, place)
    setSaid(t('board.place', { stage: name, place: place + 1, of: items.length }))
  }

  return (
    <>
      <ul ref={list} className={className}>
        {shown.map(({ id, name, content }, place) => (
          <SortableRow
            key={id}
            id={id}
            name={name}
            list={list}
            isGripped={isGripped}
            isDragged={id === dragged?.id}
            onEnter={source => setDragged({ id: source, place: placeOf(id) })}
            onEnd={isDropped => {
              setDragged(undefined)
              if (isDropped && dragged) onMove(id, dragged.place)
            }}
            onStep={by => step(id, name, place + by)}
          >
            {content}
          </SortableRow>
        ))}
      </ul>
      <VisuallyHidden role="status" className={styles.said}>
        {said}
      </VisuallyHidden>
    </>
  )
}

const canHover = matchMedia('(hover: hover)')

function moved<Item extends { id: string }>(items: readonly Item[], { id, place }: { id: string; place: number }) {
  const item = items.filter(item => item.id === id)
  return items.filter(item => item.id !== id).toSpliced(place, 0, ...item)
}

interface SortableRowProps {
  id: string
  name: string
  list: object
  isGripped: boolean
  isDragged: boolean
  /** Another row is held over this one. */
  onEnter(source: string): void
  onEnd(isDropped: boolean): void
  onStep(step: 1 | -1): void
  children: ReactNode
}

const SortableRow = observer(function SortableRow(props: SortableRowProps) {
  const { id, name, list, isGripped, isDragged, onStep, children } = props
  const row = useRef<HTMLLIElement>(null)
  const handle = useRef<HTMLButtonElement>(null)
  const latest = useRef(props)
  latest.current = props

  useEffect(() => {
    const element = row.current!
    return combine(
      draggable({
        element,
        dragHandle: isGripped && !canHover.matches ? handle.current! : undefined,
        getInitialData: () => ({ list, id }),
        onDrop: ({ location }) => latest.current.onEnd(location.current.dropTargets.length > 0),
      }),
      dropTargetForElements({
        element,
        canDrop: ({ source }) => source.data.list === list,
        onDragEnter: ({ source }) => source.data.id !== id && latest.current.onEnter(source.data.id as string),
      }),
    )
  }, [list, id, isGripped])

  function step(event: KeyboardEvent) {
    if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return
    event.preventDefault()
    event.stopPropagation()
    onStep(event.key === 'ArrowUp' ? -1 : 1)
  }

  return (
    <li
      ref={row}
      data-id={id}
      className={styles.row}
      data-dragged={isDragged || undefined}
      data-gripped={isGripped || undefined}
    >
      {children}
      <button
        ref={handle}
        type="button"
        className={styles.handle}
        title={t('table.move')}
        aria-label={`${name}: ${t('table.move')}`}
        onKeyDown={step}
      >
        <IconGripVertical size={16} stroke={1.75} />
      </button>
    </li>
  )
})
