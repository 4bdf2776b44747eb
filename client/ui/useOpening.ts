import { useRef } from 'react'

/** Another key each time something opens, so that it begins anew; while it closes it stays as it was. */
export function useOpening(opened: boolean): number {
  const state = useRef({ count: 0, opened: false }).current
  if (opened && !state.opened) state.count++
  state.opened = opened
  return state.count
}
