import { Tooltip } from '@mantine/core'
import { type ReactNode, useRef, useState } from 'react'
import styles from './Ellipsis.module.css'

/** One line of text that ends in "…" where it does not fit, with the whole text in a tooltip. */
export function Ellipsis({ children, className = '' }: { children: ReactNode; className?: string }) {
  const text = useRef<HTMLSpanElement>(null)
  const [isTold, setTold] = useState(false)
  return (
    <span
      ref={text}
      className={`${styles.line} ${className}`}
      onPointerEnter={({ currentTarget: { scrollWidth, clientWidth } }) => setTold(scrollWidth > clientWidth)}
      onPointerLeave={() => setTold(false)}
    >
      {children}
      {/* Lists show these by the hundred, so the tooltip is made only for the one under the pointer. */}
      {isTold && <Tooltip opened target={text} label={children} />}
    </span>
  )
}
