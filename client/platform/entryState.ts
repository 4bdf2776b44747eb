import { useLocation } from 'react-router'

const states = new Map<string, unknown>()

/** What belongs to one entry of the history, by its name: whoever steps back there finds it as he left it. */
export function useEntryState<State extends object>(name: string, make: () => State): State {
  const key = `${useLocation().key} ${name}`
  if (!states.has(key)) states.set(key, make())
  return states.get(key) as State
}
