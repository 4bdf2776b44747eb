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

/** For what floats over the page: a step back in the browser's history closes it, and the page stays. */
export function useStepBack(isOpen: boolean, close: () => void) {
  const latest = useRef(close)
  latest.current = close
  useEffect(() => {
    if (!isOpen) return
    makeStepBackHoldable()
    const layer = { close: () => latest.current() }
    layers.push(layer)
    return () => void layers.splice(layers.indexOf(layer), 1)
  }, [isOpen])
}
