import { useLocation } from 'react-router'

const states = new Map<string, unknown>()

const useKey = (name: string) => `${useLocation().key} ${name}`

/** What belongs to one entry of the history, by its name: whoever steps back there finds it as he left it. */
export function useEntryState<State extends object>(name: string, make: () => State): State {
  const key = useKey(name)
  if (!states.has(key)) states.set(key, make())
  return states.get(key) as State
}

export const useHasEntryState = (name: string): boolean => states.has(useKey(name))
