import { type FocusEvent, useLayoutEffect, useRef } from 'react'

interface Stop {
  entry: Element
  /** The entries behind it. Several may go at once. */
  behind: Element[]
  className: string
  fromEnd: number
}

const stopsIn = (entry: Element) => [...entry.querySelectorAll<HTMLElement>('a, button')]

/** By what it is called for scripts and styles: some entries have links that others lack. */
function sameStopIn(entry: Element, { className, fromEnd }: Stop) {
  const stops = stopsIn(entry)
  return stops.find(stop => stop.className === className) ?? stops.at(fromEnd)
}

/**
 * For a list whose entries go by themselves or without a question. Whoever stands at a button of one by keyboard then stands
 * at the same button of the entry that takes its place.
 */
export function useNextEntry<List extends HTMLElement = HTMLOListElement>() {
  const list = useRef<List>(null)
  const last = useRef<Stop>(undefined)
  useLayoutEffect(() => {
    if (!last.current || last.current.entry.isConnected) return
    const left = last.current
    last.current = undefined
    if (document.activeElement !== document.body) return
    const next = left.behind.find(entry => entry.isConnected) ?? list.current!.lastElementChild
    const target = next ? sameStopIn(next, left) : document.querySelector<HTMLElement>('main')
    target?.focus({ preventScroll: true })
  })
  return {
    ref: list,
    onFocus({ target }: FocusEvent) {
      const entries = [...list.current!.children]
      const index = entries.findIndex(entry => entry.contains(target))
      const entry = entries[index]
      const stops = entry ? stopsIn(entry) : []
      const stop = stops.indexOf(target as HTMLElement)
      last.current =
        entry && stop >= 0
          ? { entry, behind: entries.slice(index + 1), className: target.className, fromEnd: stop - stops.length }
          : undefined
    },
  }
}
