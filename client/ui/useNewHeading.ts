import { useEffect, useRef } from 'react'

let isFirstOfWindow = true

/**
 * The heading of a page that has just opened takes the focus, unless something in the page has it already: a screen reader
 * says where one is, and the keyboard goes on from there and not from the menu.
 */
export function useNewHeading() {
  const heading = useRef<HTMLHeadingElement>(null)
  useEffect(() => {
    const isInPage = document.activeElement?.closest('main, [role="dialog"]')
    if (!isFirstOfWindow && !isInPage) heading.current?.focus({ preventScroll: true })
    isFirstOfWindow = false
  }, [])
  return { ref: heading, tabIndex: -1 }
}
