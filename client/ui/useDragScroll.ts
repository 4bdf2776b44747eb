import { type DragEvent, type PointerEvent, useRef } from 'react'

const stillAClick = 5

/**
 * Handlers for a wide table or board: it follows the mouse that drags it sideways. Links, buttons and fields keep their
 * own ways.
 */
export function useDragScroll() {
  const start = useRef<{ pointer: number; scroll: number }>(undefined)
  return {
    onPointerDown({ currentTarget, target, pointerType, button, clientX }: PointerEvent<HTMLElement>) {
      start.current = undefined
      const isWide = currentTarget.scrollWidth > currentTarget.clientWidth
      if (!isWide || pointerType !== 'mouse' || button !== 0) return
      if ((target as Element).closest('a, button, input, label, [draggable="true"], .grip')) return
      start.current = { pointer: clientX, scroll: currentTarget.scrollLeft }
    },
    onPointerMove({ currentTarget, pointerId, clientX, buttons }: PointerEvent<HTMLElement>) {
      if (!start.current || buttons === 0) return
      const way = clientX - start.current.pointer
      if (!currentTarget.hasPointerCapture(pointerId)) {
        if (Math.abs(way) < stillAClick) return
        currentTarget.setPointerCapture(pointerId)
      }
      getSelection()?.removeAllRanges()
      currentTarget.scrollLeft = start.current.scroll - way
    },
    onPointerUp() {
      start.current = undefined
    },
    // After a quick pull, another thing lies where the hand came down. Browsers would carry that away.
    onDragStart(event: DragEvent) {
      if (start.current) event.preventDefault()
    },
  }
}
