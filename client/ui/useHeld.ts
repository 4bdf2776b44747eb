import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'

/** Fields whose values are on the way take no others meanwhile: give them `inert={isHeld}`. The focus comes back then. */
export function useHeld() {
  const [isHeld, setHeld] = useState(false)
  const focused = useRef<Element>(null)
  return {
    isHeld,
    hold() {
      focused.current = document.activeElement
      setHeld(true)
    },
    release() {
      flushSync(() => setHeld(false))
      if (document.activeElement === document.body) (focused.current as HTMLElement | null)?.focus()
    },
  }
}
