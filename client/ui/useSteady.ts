import { useCallback, useRef } from 'react'

/** One function for good, which does what the latest one would: what it is handed to need not be drawn again for it. */
export function useSteady<Args extends unknown[], Result>(act: (...args: Args) => Result) {
  const latest = useRef(act)
  latest.current = act
  return useCallback((...args: Args) => latest.current(...args), [])
}
