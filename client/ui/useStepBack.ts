import { useEffect, useRef } from 'react'

let openLayers = 0

/** Whether something floats over the page that a step back closes. */
export const hasOpenLayer = () => openLayers > 0

const undoing = new WeakSet<Event>()

/** The router undoes a step that a page refused with another step, which is none of the person's. */
export const expectUndoing = () =>
  window.addEventListener('popstate', event => undoing.add(event), { once: true, capture: true })

/** Closes a floating layer when the person steps back or forward in the browser's history. */
export function useStepBack(isOpen: boolean, close: () => void) {
  const latest = useRef(close)
  latest.current = close
  useEffect(() => {
    if (!isOpen) return
    const step = (event: PopStateEvent) => undoing.has(event) || latest.current()
    openLayers++
    window.addEventListener('popstate', step)
    return () => {
      openLayers--
      window.removeEventListener('popstate', step)
    }
  }, [isOpen])
}
