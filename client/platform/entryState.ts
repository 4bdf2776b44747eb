import { useLocation } from 'react-router'

const states = new Map<string, unknown>()

/** What belongs to one entry of the history: whoever steps back to it finds it as he left it. */
export function useEntryState<State extends object>(make: () => State): State {
  const { key } = useLocation()
  if (!states.has(key)) states.set(key, make())
  return states.get(key) as State
}
