import { type KeyboardEvent, useEffect, useRef } from 'react'

/** The tools are one stop on the way from field to field, as toolbars are: arrows lead from one to the next. */
export function useOneStop() {
  const toolbar = useRef<HTMLDivElement>(null)
  const tools = () => [...toolbar.current!.querySelectorAll<HTMLElement>('button:not(:disabled)')]
  function stopAt(tool: HTMLElement | undefined) {
    for (const each of tools()) each.tabIndex = each === tool ? 0 : -1
  }
  useEffect(() => stopAt(tools()[0]), [])
  return {
    ref: toolbar,
    onKeyDown({ key, target }: KeyboardEvent) {
      const all = tools()
      const index = all.indexOf(target as HTMLElement)
      const step = { ArrowLeft: -1, ArrowRight: 1 }[key]
      if (index < 0 || !step) return
      const next = all.at((index + step) % all.length)!
      stopAt(next)
      next.focus()
    },
  }
}
