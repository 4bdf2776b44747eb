import { isSame } from 'live/merge'
import { Children, type ReactNode, useRef } from 'react'

/**
 * Draws each of its children anew only when something of that child's own is different. A form is drawn with every letter,
 * and most of its fields have nothing to do with it.
 */
export const SteadyFields = ({ children }: { children: ReactNode }) =>
  Children.map(children, field => <SteadyField>{field}</SteadyField>)

function SteadyField({ children }: { children: ReactNode }) {
  const drawn = useRef(children)
  if (!isSame(drawn.current, children)) drawn.current = children
  return drawn.current
}
