import { useLayoutEffect } from 'react'

/** Scrolls to where somebody has left it, and remembers where he goes. */
export function useKeptPlace(
  element: { current: HTMLElement | null },
  side: 'scrollLeft' | 'scrollTop',
  places: Map<string, number> | undefined,
  name: string,
) {
  useLayoutEffect(() => {
    element.current![side] = places?.get(name) ?? 0
  }, [])
  return () => void places?.set(name, element.current![side])
}
