import { observable } from 'mobx'
import { useRef } from 'react'
import { useLocation } from 'react-router'

const states = new Map<string, unknown>()

const useKey = (name: string) => `${useLocation().key} ${name}`

/** What belongs to one entry of the history, by its name: whoever steps back there finds it as he left it. */
export function useEntryState<State extends object>(name: string, make: () => State): State {
  const key = useKey(name)
  if (!states.has(key)) states.set(key, make())
  return states.get(key) as State
}

/** What is chosen on a page, such as a tab. A page that gets another entry while it stands there keeps it. */
export function useEntryChoice<Choice extends string>(name: string, first: Choice) {
  const last = useRef(first)
  const state = useEntryState(name, () => observable({ choice: last.current }))
  last.current = state.choice
  return [
    state.choice,
    (choice: Choice) => {
      state.choice = choice
    },
  ] as const
}

export const useHasEntryState = (name: string): boolean => states.has(useKey(name))
