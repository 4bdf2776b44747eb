import { useEffect, useRef } from 'react'

let isFirstOfWindow = true

/**
 * The heading of a page that has just opened takes the focus, unless something in the page has it already: a screen reader
 * says where one is, and the keyboard goes on from there and not from the menu.
 */
export function useNewHeading(isHidden = false) {
  const heading = useRef<HTMLHeadingElement>(null)
  useEffect(() => {
    if (isHidden) return
    const focused = document.activeElement
    const isInPage = focused?.closest('main, [role="dialog"]') && !focused.closest('[hidden]')
    if (!isFirstOfWindow && !isInPage) heading.current?.focus({ preventScroll: true })
    isFirstOfWindow = false
  }, [isHidden])
  return { ref: heading, tabIndex: -1 }
}
