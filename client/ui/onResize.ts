import { flushSync } from 'react-dom'

const followers = new Map<Element, () => void>()
let observer: ResizeObserver | undefined

/**
 * Calls when the element has its first size and each later one, before anybody sees it. Nothing is laid out for the
 * question, and what all followers change is drawn at once: whoever measures in an effect makes the browser lay out the
 * page anew, once for each that has changed it before.
 */
export function onResize(element: Element, follow: () => void): () => void {
  observer ??= new ResizeObserver(entries =>
    flushSync(() => {
      for (const { target } of entries) followers.get(target)?.()
    }),
  )
  followers.set(element, follow)
  observer.observe(element)
  return () => {
    followers.delete(element)
    observer?.unobserve(element)
  }
}
