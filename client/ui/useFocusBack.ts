import { useLayoutEffect, useRef } from 'react'

/** What takes nothing for a while cannot keep the focus, which comes back unless it has gone elsewhere meanwhile. */
export function useFocusBack<Field extends HTMLElement>(isOff: boolean) {
  const element = useRef<Field>(null)
  const hadFocus = useRef(false)
  useLayoutEffect(() => {
    // An open select has given the focus to one of its entries.
    if (isOff) hadFocus.current = !!element.current?.contains(document.activeElement)
    else if (hadFocus.current && document.activeElement === document.body) element.current?.focus()
  }, [isOff])
  return element
}
