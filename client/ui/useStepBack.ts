import { useEffect, useRef } from 'react'

/** Closes a floating layer when the person steps back or forward in the browser's history. */
export function useStepBack(isOpen: boolean, close: () => void) {
  const latest = useRef(close)
  latest.current = close
  useEffect(() => {
    if (!isOpen) return
    const step = () => latest.current()
    window.addEventListener('popstate', step)
    return () => window.removeEventListener('popstate', step)
  }, [isOpen])
}
