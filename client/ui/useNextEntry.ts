import { type FocusEvent, useLayoutEffect, useRef } from 'react'

const stopsIn = (entry: Element) => [...entry.querySelectorAll<HTMLElement>('a, button')]

/**
 * For a list whose entries go by themselves or without a question. Whoever stands at a button of one by keyboard then stands
 * at the same button of the entry that takes its place.
 */
export function useNextEntry<List extends HTMLElement = HTMLOListElement>() {
  const list = useRef<List>(null)
  const last = useRef<{ entry: Element; index: number; fromEnd: number }>(undefined)
  useLayoutEffect(() => {
    if (!last.current || last.current.entry.isConnected) return
    const { index, fromEnd } = last.current
    last.current = undefined
    if (document.activeElement !== document.body) return
    const entries = [...list.current!.children]
    const next = entries[index] ?? entries.at(-1)
    const target = next ? stopsIn(next).at(fromEnd) : document.querySelector('main')
    target?.focus({ preventScroll: true })
  })
  return {
    ref: list,
    onFocus({ target }: FocusEvent) {
      const entries = [...list.current!.children]
      const index = entries.findIndex(entry => entry.contains(target))
      const stops = entries[index] ? stopsIn(entries[index]) : []
      const stop = stops.indexOf(target as HTMLElement)
      last.current = stop < 0 ? undefined : { entry: entries[index]!, index, fromEnd: stop - stops.length }
    },
  }
}
