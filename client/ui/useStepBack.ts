import { makeStepBackHoldable } from 'client/platform/route'
import { useEffect, useRef } from 'react'

/** How to close each open layer, the topmost last. */
const layers: { close(): void }[] = []

/** Closes what was opened last; `false` when nothing floats over the page. */
export function closeTopLayer(): boolean {
  const top = layers.at(-1)
  top?.close()
  return top !== undefined
}

/**
 * For what floats over the page: a step back in the browser's history closes it, and the page stays. Gives what Escape
 * calls: every open layer hears that key, but only the topmost one closes, once all of them have heard it.
 */
export function useStepBack(isOpen: boolean, close: () => void) {
  const latest = useRef(close)
  latest.current = close
  const layer = useRef({ close: () => latest.current() }).current
  useEffect(() => {
    if (!isOpen) return
    makeStepBackHoldable()
    layers.push(layer)
    return () => void layers.splice(layers.indexOf(layer), 1)
  }, [isOpen, layer])
  return () => {
    if (layers.at(-1) === layer) setTimeout(layer.close)
  }
}
